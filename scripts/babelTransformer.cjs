const expo = require('@expo/metro-config/babel-transformer');

// At each word from the server, the database's client goes through all records that any page follows and looks whether the
// server knows them. After years those are tens of thousands, and the page in front stands still meanwhile. But where
// neither the records nor the list of those that the server knows have changed, the outcome is the same as last time. The
// client replaces both with each change and never alters them, so it is enough to see that they are the same objects.

const CLIENT = /@firebase[\\/]firestore[\\/]dist[\\/]common-[^\\/]+$/;
/** Names the two. */
const LOOK = /return !this\.(\w+)\.has\(e\) && \([^!]*!!this\.(\w+)\.has\(e\)/;
/** Begins the way through all records, and nothing else. */
const START = 'if (!this.current) return [];';

/** What Expo does with each file of the app, with that change to the client. */
module.exports = {
  ...expo,
  transform: (file) =>
    expo.transform(CLIENT.test(file.filename) ? { ...file, src: passOverUnchanged(file.src) } : file),
};

function passOverUnchanged(src) {
  const [, known, records] = LOOK.exec(src) ?? [];
  if (!known || src.split(START).length !== 2) {
    throw new Error("scripts/babelTransformer.cjs doesn't fit this version of the database's client.");
  }
  return src.replace(
    START,
    `${START}
    if (this.seenRecords === this.${records} && this.seenKnown === this.${known}) return [];
    this.seenRecords = this.${records};
    this.seenKnown = this.${known};`,
  );
}
