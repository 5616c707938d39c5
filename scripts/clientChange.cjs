const { readdirSync, readFileSync } = require('node:fs');
const { join } = require('node:path');

/** A name that only the change has which `babelTransformer.cjs` makes to the database's client. */
const MARK = 'lastSeenByView';

/** The changed file may have another name in the client's next version, and the build would go on without it. */
function expectClientChange(folder) {
  const scripts = readdirSync(folder, { recursive: true }).filter((name) => /\.(js|hbc)$/.test(name));
  const lacking = ['web', 'android', 'ios']
    .map((platform) => scripts.filter((name) => name.split(/[\\/]/).includes(platform)))
    .filter(
      (built) => built.length > 0 && !built.some((name) => readFileSync(join(folder, name)).includes(MARK)),
    );
  if (scripts.length === 0 || lacking.length > 0) {
    throw new Error(`${folder} lacks the change of scripts/babelTransformer.cjs to the database's client.`);
  }
}

module.exports = { MARK, expectClientChange };
