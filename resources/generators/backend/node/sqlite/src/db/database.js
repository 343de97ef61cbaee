// SQLite through sql.js: the database is held in memory, and written to its file after every change.
const fs = require('fs');
const path = require('path');
const initSqlJs = require('sql.js');

const file = path.resolve(__dirname, '..', '..', process.env.DATABASE_PATH || 'data/database.sqlite');

const AFTER_CHANGE = /(?<=^ALTER TABLE .*;)$/m; // it fails where its column is there

let SQL;
let db;
let saved; // what was last written to the file
let lastTransaction = Promise.resolve();

function open(bytes) {
  db = new SQL.Database(Uint8Array.from(bytes)); // sql.js would change the bytes that it is given
  db.run('PRAGMA foreign_keys = ON');
}

function exportBytes() {
  const bytes = db.export();
  db.run('PRAGMA foreign_keys = ON'); // an export opens the database anew
  return bytes;
}

/** A column that held references, or should, is set aside and made anew. All other types fit into any column. */
function renewColumn(part) {
  const [addition, table, column] = /^ALTER TABLE "(.+?)" ADD COLUMN "(.+?)" .*/m.exec(part) ?? [];
  if (!addition) return;
  const [wasReference] = db.exec(`SELECT 1 FROM pragma_foreign_key_list('${table}') WHERE "from" = '${column}'`);
  if (Boolean(wasReference) === addition.includes(' REFERENCES ')) return;
  db.exec(`ALTER TABLE "${table}" RENAME COLUMN "${column}" TO "${column}_until_${Date.now()}"; ${addition}`);
}

async function initializeDatabase() {
  SQL = await initSqlJs();
  fs.mkdirSync(path.dirname(file), { recursive: true });
  open(fs.existsSync(file) ? fs.readFileSync(file) : []);
  const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');
  for (const part of schema.split(AFTER_CHANGE)) {
    try {
      db.exec(part);
    } catch (error) {
      if (!error.message.startsWith('duplicate column name')) throw error;
      renewColumn(part);
    }
  }
  saved = exportBytes();
}

function getDb() {
  if (!db) throw new Error('The database has not been initialized');
  return db;
}

/** Replaces the file in one step, so that a crash leaves the old one or the new. What can't be written is undone. */
function saveDatabase() {
  const bytes = exportBytes();
  const draft = `${file}.new`;
  try {
    const descriptor = fs.openSync(draft, 'w', 0o600);
    try {
      fs.writeFileSync(descriptor, bytes);
      fs.fsyncSync(descriptor);
    } finally {
      fs.closeSync(descriptor);
    }
    fs.renameSync(draft, file);
    saved = bytes;
  } catch (error) {
    db.close();
    open(saved);
    fs.rmSync(draft, { force: true });
    throw error;
  }
}

/** The rows of a statement, each as an array. A "?" stands for the next of the parameters. */
async function query(sql, parameters = []) {
  const statement = getDb().prepare(sql, parameters);
  try {
    const rows = [];
    while (statement.step()) rows.push(statement.get());
    return rows;
  } finally {
    statement.free();
  }
}

/** The id of the row that an INSERT makes. */
async function insert(sql, parameters) {
  const [[id]] = await query(`${sql} RETURNING "id"`, parameters);
  return id;
}

/** Runs `work({ query, insert })` after all earlier transactions. Its changes are stored together, or not at all. */
function transaction(work) {
  const result = lastTransaction.then(async () => {
    db.run('BEGIN');
    let value;
    try {
      value = await work({ query, insert });
      db.run('COMMIT');
    } catch (error) {
      db.run('ROLLBACK');
      throw error;
    }
    saveDatabase();
    return value;
  });
  lastTransaction = result.catch(() => {});
  return result;
}

module.exports = {
  initializeDatabase,
  getDb,
  saveDatabase,
  query,
  insert: (sql, parameters) => transaction(() => insert(sql, parameters)),
  transaction,
};

