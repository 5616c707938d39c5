/** Jest runs no `import()`, so in tests the module is required a moment later instead. */
module.exports = ({ template }) => ({
  visitor: {
    Import({ parentPath: call }) {
      const [module] = call.node.arguments;
      call.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${module}))`);
    },
  },
});
