// node bench/generators/service-speed.js FOLDER: measures the generated service in FOLDER. It fills the database that
// the service's .env names.
//
// For a service from examples/backend-entities.json, it compares the requests per second with those of minimal handlers
// that use the same framework and database module. The two take turns, so that other load on the computer affects both
// equally.
//
// For a service from examples/backend-logins.json, it measures the slowest other response while ten logins are checked.
const { execFileSync, spawn } = require('child_process');
const fs = require('fs');
const http = require('http');
const path = require('path');

const folder = path.resolve(process.argv[2]);
const has = (file) => fs.existsSync(path.join(folder, file));
const [program, service, bare] = has('go.mod')
  ? ['env', compiled('./cmd/api', 'service'), compiled('./bin/bare.go', 'bare')]
  : has('main.py')
    ? ['venv/bin/python', 'main.py', path.join(__dirname, 'bare-service.py')]
    : ['node', 'src/server.js', path.join(__dirname, 'bare-service.js')];
const agent = new http.Agent({ keepAlive: true });
const servers = [];

/** Go finds a module's internal packages only from inside it, so the bare service is built in the project's `bin`. */
function compiled(source, name) {
  fs.cpSync(path.join(__dirname, 'bare-service.go'), path.join(folder, 'bin/bare.go'));
  execFileSync('go', ['build', '-o', `bin/${name}`, source], { cwd: folder, stdio: 'inherit' });
  return `bin/${name}`;
}

/** Gives its port when it has said that it runs. */
function start(file) {
  const PORT = 3101 + servers.length;
  const env = { ...process.env, PORT, GIN_MODE: 'release', DATABASE_PATH: `data/bench-${PORT}.sqlite` };
  servers.push(spawn(program, [file], { cwd: folder, env, stdio: ['ignore', 'pipe', 'inherit'] }));
  return new Promise((resolve) => servers.at(-1).stdout.once('data', () => resolve(PORT)));
}

function ask(port, method, route, body, token) {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  return new Promise((resolve, reject) => {
    http.request({ host: '127.0.0.1', port, method, path: `/api/${route}`, headers, agent }, (answer) => {
      const chunks = [];
      answer.on('data', (chunk) => chunks.push(chunk));
      answer.on('end', () => (answer.statusCode < 300 ? resolve(Buffer.concat(chunks)) : reject(new Error(chunks.join('')))));
    }).on('error', reject).end(body && JSON.stringify(body));
  });
}

async function timeOf(request) {
  const begin = performance.now();
  await request();
  return performance.now() - begin;
}

async function compareWithBare() {
  const ports = [await start(service)];
  await ask(ports[0], 'POST', 'author', { name: 'Ada' });
  const file = (port) => path.join(folder, `data/bench-${port}.sqlite`);
  if (fs.existsSync(file(ports[0]))) fs.copyFileSync(file(ports[0]), file(ports[0] + 1));
  ports.push(await start(bare));
  for (const [name, count, method, body] of [['insert', 1000, 'POST', { title: 'A book', author: 1 }], ['list', 200, 'GET']]) {
    const times = [0, 0];
    for (let turn = 0; turn < 2 * count; turn += 1) times[turn % 2] += await timeOf(() => ask(ports[turn % 2], method, 'book', body));
    const [own, other] = times.map((time) => (1000 * count) / time);
    console.log(`${name}: ${own.toFixed(0)} a second, bare ${other.toFixed(0)}, ratio ${(own / other).toFixed(2)}`);
  }
}

async function askDuringLogins() {
  const port = await start(service);
  const logIn = () => ask(port, 'POST', 'auth/login', { email: 'admin@example.com', password: 'choose your own' });
  const { accessToken } = JSON.parse(await logIn()).data;
  let duration;
  timeOf(() => Promise.all(Array.from({ length: 10 }, logIn))).then((time) => (duration = time));
  const times = [];
  while (!duration) times.push(await timeOf(() => ask(port, 'GET', 'book', undefined, accessToken)));
  console.log(`ten logins: ${duration.toFixed(0)} ms; slowest of ${times.length} other answers: ${Math.max(...times).toFixed(0)} ms`);
}

(has('src/auth') || has('internal/auth') || has('app/auth') ? askDuringLogins : compareWithBare)().finally(() => {
  servers.forEach((server) => server.kill());
  agent.destroy();
});
