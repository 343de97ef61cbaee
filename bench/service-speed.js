// node bench/service-speed.js FOLDER: requests a second of the service that examples/backend-entities.json has made in FOLDER,
// against the barest Express handlers over the same database module. The two take turns, so that load hits both alike.
const { fork } = require('child_process');
const fs = require('fs');
const http = require('http');
const os = require('os');
const path = require('path');

const folder = path.resolve(process.argv[2]);

async function serveBare() {
  const express = require(path.join(folder, 'node_modules/express'));
  const { initializeDatabase, getDb, saveDatabase } = require(path.join(folder, 'src/db/database'));
  await initializeDatabase();
  getDb().run("INSERT INTO author (name, created_at, updated_at) VALUES ('Ada', '', '')");
  const app = express().use(express.json());
  app.get('/api/book', (req, res) => {
    const statement = getDb().prepare('SELECT * FROM book');
    const data = [];
    while (statement.step()) data.push(statement.getAsObject());
    statement.free();
    res.json({ success: true, data });
  });
  app.post('/api/book', (req, res) => {
    const now = new Date().toISOString().slice(0, 19);
    getDb().run('INSERT INTO book (title, author, created_at, updated_at) VALUES (?, ?, ?, ?)', [req.body.title, req.body.author, now, now]);
    saveDatabase();
    res.json({ success: true, data: req.body });
  });
  app.listen(process.env.PORT, '127.0.0.1', () => console.log('running'));
}

function ask(port, method, entity, body) {
  return new Promise((resolve, reject) => {
    const options = { host: '127.0.0.1', port, method, path: `/api/${entity}`, headers: { 'Content-Type': 'application/json' } };
    http.request(options, (answer) => answer.resume().on('end', answer.statusCode < 300 ? resolve : reject))
      .on('error', reject).end(body && JSON.stringify(body));
  });
}

async function measure() {
  const data = fs.mkdtempSync(path.join(os.tmpdir(), 'service-speed-'));
  const ports = [3101, 3102];
  const servers = [[path.join(folder, 'src/server.js')], [__filename, folder, 'bare']].map(([file, ...args], index) =>
    fork(file, args, { silent: true, env: { ...process.env, PORT: ports[index], DATABASE_PATH: path.join(data, `${index}`) } }));
  try {
    await Promise.all(servers.map((server) => new Promise((resolve) => server.stdout.once('data', resolve))));
    await ask(ports[0], 'POST', 'author', { name: 'Ada' });
    for (const [name, count, method, body] of [['insert', 1000, 'POST', { title: 'A book', author: 1 }], ['list', 300, 'GET']]) {
      const times = [0, 0];
      for (let turn = 0; turn < 2 * count; turn += 1) {
        const start = performance.now();
        await ask(ports[turn % 2], method, 'book', body);
        times[turn % 2] += performance.now() - start;
      }
      const [own, bare] = times.map((time) => (1000 * count) / time);
      console.log(`${name}: ${own.toFixed(0)} a second, bare ${bare.toFixed(0)}, ratio ${(own / bare).toFixed(2)}`);
    }
  } finally {
    servers.forEach((server) => server.kill());
    fs.rmSync(data, { recursive: true });
  }
}

(process.argv[3] === 'bare' ? serveBare : measure)();
