// parse.js LANGUAGE: reads a JSON list of sources, and prints those with syntax errors.
const { Parser, Language } = require('web-tree-sitter');

function firstError(node) {
  const child = node.children.find(other => other.hasError || other.isMissing);
  return child ? firstError(child) : node;
}

(async () => {
  await Parser.init();
  const parser = new Parser();
  parser.setLanguage(await Language.load(require.resolve(`tree-sitter-wasms/out/tree-sitter-${process.argv[2]}.wasm`)));
  for (const source of JSON.parse(require('fs').readFileSync(0, 'utf8'))) {
    const root = parser.parse(source + '\n').rootNode;
    if (root.hasError) console.log(`Line ${firstError(root).startPosition.row + 1} of:\n${source}\n`);
  }
})();
