// Checks the files that are named as arguments without running any of them. Each error is a line of three parts
// between tabs: the word "error", the file, the message.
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

function syntaxError(file, code) {
  try {
    vm.compileFunction(code.replace(/^#!/, '//'), ['exports', 'require', 'module', '__filename', '__dirname'], { filename: file });
    return null;
  } catch (error) {
    return error;
  }
}

/** A package above the project doesn't count: it would be missing anywhere else. */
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
    if (exists(file, wanted) || (declared.includes(packageOf(wanted)) && !isInstalled(packageOf(wanted)))) continue;
    // A stray sign does no harm in a comment or a string, so the parser tells whether this is code.
    if (!syntaxError(file, `${code.slice(0, index)}@${code.slice(index)}`)) continue;
    const line = code.slice(0, index).split('\n').length;
    const hint = wanted.startsWith('.') ? '' : `. The project's packages are ${declared.join(', ')}`;
    report(file, `${file}:${line}`, `Error: Cannot find module '${wanted}'${hint}`);
  }
  // The service doesn't start without its schema, which the model may have failed to write.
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
