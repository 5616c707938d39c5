const expo = require('@expo/metro-config/babel-transformer');
const { MARK } = require('./clientChange.cjs');

// At each word from the server, the database's client goes through all records that any page follows and looks whether the
// server knows them. After years those are tens of thousands, and the page in front stands still meanwhile. But where
// neither the records have changed, nor the lists of those that the server knows and of those in doubt, the outcome is the
// same as last time. The client replaces all three with each change and never alters them, so it is enough to see that they
// are the same objects.

const CLIENT = /@firebase[\\/]firestore[\\/]dist[\\/]common-[^\\/]+$/;
/** Names the two. */
const LOOK = /return !this\.(\w+)\.has\(e\) && \([^!]*!!this\.(\w+)\.has\(e\)/;
/** Begins the way through all records, and nothing else. */
const START = 'if (!this.current) return [];';
/** Ends it, and names the list of those in doubt. */
const END =
  /return (?=e\.forEach\(\(?e => \{\s*this\.(\w+)\.has\(e\) \|\| t\.push\(new __PRIVATE_RemovedLimbo)/;

/** What Expo does with each file of the app, with that change to the client. */
module.exports = {
  ...expo,
  transform: (file) =>
    expo.transform(CLIENT.test(file.filename) ? { ...file, src: passOverUnchanged(file.src) } : file),
};

function passOverUnchanged(src) {
  const [, known, records] = LOOK.exec(src) ?? [];
  const [, doubted] = END.exec(src) ?? [];
  if (!known || !doubted || src.split(START).length !== 2) {
    throw new Error("scripts/babelTransformer.cjs doesn't fit this version of the database's client.");
  }
  const all = `[this.${records}, this.${known}, this.${doubted}]`;
  return src
    .replace(START, `${START}\n if (this.${MARK}?.every((one, place) => one === ${all}[place])) return [];`)
    .replace(END, `this.${MARK} = ${all};\n return `);
}
