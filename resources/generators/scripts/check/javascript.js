// Usage: FILE. Checks the script's syntax with Node and finds missing imports, without running the script.
const { spawnSync } = require('child_process');
const { existsSync, readFileSync } = require('fs');
const { createRequire } = require('module');
const { dirname, join, resolve } = require('path');

const [, file] = process.argv;
const fail = (node, message) => {
    console.log(`File ${file}:${node.loc.start.line}: ${message}`);
    process.exit(1);
};

const { status } = spawnSync(process.execPath, ['--check', file], { stdio: 'inherit' });
if (status) process.exit(status);

const isInModule = (folder) => {
    const path = join(folder, 'package.json');
    if (existsSync(path)) return JSON.parse(readFileSync(path)).type === 'module';
    return folder !== dirname(folder) && isInModule(dirname(folder));
};

/** Yields a node and its descendants, but skips those whose type matches `without`, with everything in them. */
function* nodesIn(value, without = /^$/) {
    if (value?.type && without.test(value.type)) return;
    if (value?.type) yield value;
    for (const part of Object.values(value ?? {})) if (typeof part === 'object') yield* nodesIn(part, without);
}

/** Uses Node's own parser. Returns undefined if this version of Node doesn't have it, or if the parser fails. */
const parse = (sourceType) => {
    const options = { allowHashBang: true, allowReturnOutsideFunction: true, locations: true };
    try {
        const { parse } = require('internal/deps/acorn/acorn/dist/acorn');
        return parse(readFileSync(file, 'utf8'), { ...options, ecmaVersion: 'latest', sourceType });
    } catch {}
};
const script = isInModule(process.cwd()) ? undefined : parse('script');
const program = script ?? parse('module');
if (!program) process.exit(0);

// The code that always runs, outside of conditions, functions, and exception handlers.
const always = [...nodesIn(program.body, /Function|^(Class|Conditional|Do|For|If|Logical|Switch|Try|While)/)];
const isRequire = ({ type, callee }) => type === 'CallExpression' && callee.name === 'require';
const requires = always.filter(isRequire);

const declaresRequire = always.some(({ type, id }) => type === 'VariableDeclarator' && id.name === 'require');
if (!script && !declaresRequire && requires.length)
    fail(requires[0], 'ReferenceError: require is not defined in ES module scope, you can use import instead');

const find = createRequire(resolve(file)).resolve;
for (const node of [...requires, ...always.filter(({ type }) => type === 'ImportDeclaration')]) {
    const name = (node.source ?? node.arguments[0])?.value;
    try {
        if (typeof name === 'string') find(name);
    } catch ({ code }) {
        if (code !== 'MODULE_NOT_FOUND') continue; // some packages support import, but not require()
        if (/^[./]/.test(name)) fail(node, `Error: Cannot find module '${name}'`);
        fail(node, `install the ${name.match(/^(@[^/]+\/)?[^/]+/)[0]} module`);
    }
}
