// The bundler puts this in place of the package "re2js" (metro.config.js).
exports.RE2JS = {
  compile() {
    throw new Error(
      'Searching by a regular expression needs the package "re2js", which metro.config.js leaves out of the app.',
    );
  },
};
