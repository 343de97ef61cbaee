// Checks files without running them. Prints each error as a line with three tab-separated parts: "error", the file, and
// the message.
const fs = require('fs');
const path = require('path');
const vm = require('vm');
const { builtinModules, createRequire } = require('module');

const REQUIRE = /(?<![\w$.])require\s*\(\s*(['"`])([^'"`$\n]+)\1\s*\)/g;
const SQL_BESIDE = /readFileSync\(path\.join\(__dirname, '([\w.-]+\.sql)'\)/g;

function report(file, place, message) {
  console.log(`error\t${file}\t${place}: ${message.replace(/\s+/g, ' ')}`);
  process.exitCode = 1;
}

/** Returns the code from the first export on, or null if it might not contain the names of all exports. */
function exportsOf(code) {
  const mentions = [...code.matchAll(/(?<![\w$])exports\b(\.[\w$]+\s*=(?!=)|\s*=\s*\{)?/g)];
  const behind = mentions.length ? code.slice(mentions[0].index) : '';
  return mentions.every(([, names]) => names) && !behind.includes('...') ? behind : null;
}

/** Returns the names that are imported here but not exported by the other file. */
function missingExports(file, wanted, before) {
  const [, taken] = /\{([^{}]*)\}\s*=\s*$/.exec(before) ?? [];
  if (!taken || !wanted.startsWith('.')) return [];
  const source = createRequire(path.resolve(file)).resolve(wanted);
  const exported = source.endsWith('.js') ? exportsOf(fs.readFileSync(source, 'utf8')) : null;
  if (exported === null) return [];
  const names = taken.replace(/\/\/.*/g, '').split(',').map((name) => name.trim().split(/\s*:/)[0]);
  return names.filter((name) => /^[\w$]+$/.test(name) && !exported.split(/[^\w$]+/).includes(name));
}

function syntaxError(file, code) {
  try {
    vm.compileFunction(code.replace(/^#!/, '//'), ['exports', 'require', 'module', '__filename', '__dirname'], { filename: file });
    return null;
  } catch (error) {
    return error;
  }
}

/** Ignores packages in parent folders, because they don't exist on other computers. */
const isInstalled = (name) => fs.existsSync(path.join('node_modules', name));
const packageOf = (wanted) => wanted.split('/', wanted.startsWith('@') ? 2 : 1).join('/');

function exists(file, wanted) {
  if (builtinModules.includes(wanted.replace(/^node:/, ''))) return true;
  try {
    createRequire(path.resolve(file)).resolve(wanted);
    return wanted.startsWith('.') || isInstalled(packageOf(wanted));
  } catch {
    return false;
  }
}

function checkCode(file, code, declared) {
  const error = syntaxError(file, code);
  if (error) return report(file, error.stack.split('\n', 1)[0], String(error));
  for (const { 2: wanted, index } of code.matchAll(REQUIRE)) {
    const isThere = exists(file, wanted);
    if (!isThere && declared.includes(packageOf(wanted)) && !isInstalled(packageOf(wanted))) continue;
    const missing = isThere ? missingExports(file, wanted, code.slice(0, index)) : [];
    if (isThere && !missing.length) continue;
    // If an extra character here causes no syntax error, this require() is in a comment or a string.
    if (!syntaxError(file, `${code.slice(0, index)}@${code.slice(index)}`)) continue;
    const place = `${file}:${code.slice(0, index).split('\n').length}`;
    const hint = wanted.startsWith('.') ? '' : `. The project's packages are ${declared.join(', ')}`;
    if (!isThere) report(file, place, `Error: Cannot find module '${wanted}'${hint}`);
    for (const name of missing) report(file, place, `Error: '${wanted}' doesn't export '${name}'`);
  }
  // The server can't start without its schema, and the model may have failed to write it.
  for (const [, name] of code.matchAll(SQL_BESIDE)) {
    const wanted = path.join(path.dirname(file), name);
    if (!fs.existsSync(wanted)) report(file, file, `Error: Cannot find the file '${wanted}'`);
  }
}

function attempt(file, check) {
  try {
    return check(fs.readFileSync(file, 'utf8'));
  } catch (error) {
    return report(file, file, String(error));
  }
}

const declared = attempt('package.json', (text) => Object.keys(JSON.parse(text).dependencies ?? {})) ?? [];
for (const name of declared.filter((name) => !isInstalled(name))) {
  report('package.json', 'package.json', `Error: The package '${name}' is not installed`);
}
for (const file of process.argv.slice(1)) {
  if (file.endsWith('.js')) attempt(file, (code) => checkCode(file, code, declared));
  else if (file.endsWith('.json') && file !== 'package.json') attempt(file, JSON.parse);
}
