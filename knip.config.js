// Finds files, exports and packages that nothing uses. With --production it looks only at what is marked with "!",
// the product itself, and so finds what nothing but a test uses.
module.exports = ({ production }) => ({
  entry: [
    'routes/**/*.tsx!',
    // The bundler takes these in place of the file beside them.
    '**/*.{web,android,ios}.{ts,tsx}!',
    'backend/main.ts!',
    'scripts/*.{mjs,cjs}',
    'e2e/{run.mjs,walk.ts}',
    'e2e/notices/takeSteps.ts',
    'e2e/{walks,measures}/*.ts',
    'tests/{setup.ts,dynamicImports.js,openBackend.ts,xmlHttpRequest.ts}',
    '**/*.test.{ts,tsx}',
  ],
  project: ['**/*.{ts,tsx,js,mjs,cjs}!', '!{e2e,tests,scripts}/**!'],
  // What its own file uses may be exported for a test.
  ignoreExportsUsedInFile: Boolean(production),
  ignoreDependencies: [
    // Started by their paths, in scripts/.
    'oxlint',
    'oxlint-tsgolint',
    // Loaded by the bundler, or as a plugin of app.json.
    'babel-plugin-react-compiler',
    'babel-preset-expo',
    'expo-build-properties!',
    'expo-splash-screen!',
    // Named in the settings of Jest and Expo, which bring them along or do without them.
    'babel-jest',
    '@expo/metro-config',
    '@firebase/util',
    'expo-updates',
  ],
});
