// SQLite through sql.js: the database is held in memory, and written to its file after every change. What another program
// or a second instance has written there is read first.
const fs = require('fs');
const path = require('path');
const { setTimeout } = require('timers/promises');
const initSqlJs = require('sql.js');

const file = path.resolve(__dirname, '..', '..', process.env.DATABASE_PATH || 'data/database.sqlite');

const AFTER_CHANGE = /(?<=^ALTER TABLE .*;)$/m; // it fails where its column is there

class ChangedByOthers extends Error {
  constructor() {
    super('Another program is writing into the database file');
  }
}

const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');

let SQL;
let db;
let saved; // the database as it was last read or written
let version; // of the file then
let isInTransaction = false;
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

/** Empty where there is no file. */
function versionOfFile() {
  const { ino, size, mtimeNs } = fs.statSync(file, { bigint: true, throwIfNoEntry: false }) ?? {};
  return ino ? `${ino} ${size} ${mtimeNs}` : '';
}

/** Nothing where there is no such file. */
function contentsOf(other) {
  try {
    return fs.readFileSync(other);
  } catch {
    return Buffer.alloc(0);
  }
}

/** What another program has begun to write is in the file only when its journal is gone, or begins with zeros. */
const isBeingWritten = () => contentsOf(`${file}-journal`)[0] > 0;

/** A column that held references, or should, is set aside and made anew. All other types fit into any column. */
function renewColumn(part) {
  const [addition, table, column] = /^ALTER TABLE "(.+?)" ADD COLUMN "(.+?)" .*/m.exec(part) ?? [];
  if (!addition) return;
  const [reference] = db.exec(`SELECT "table" FROM pragma_foreign_key_list('${table}') WHERE "from" = '${column}'`);
  if (Boolean(reference) === addition.includes(' REFERENCES ')) return;
  const older = `${column}_until_${Date.now()}`;
  db.exec(`ALTER TABLE "${table}" RENAME COLUMN "${column}" TO "${older}"; ${addition}`);
  if (reference) fillWithNames(table, column, older, reference.values[0][0]);
}

/** In place of a reference, a text begins with the name of the record that it led to. */
function fillWithNames(table, column, older, target) {
  const [names] = db.exec(`SELECT name FROM pragma_table_info('${target}') WHERE type = 'TEXT' AND name NOT IN ('created_at', 'updated_at')
    ORDER BY name = 'username' DESC, cid LIMIT 1`);
  if (!names) return;
  db.exec(`UPDATE "${table}" SET "${column}" = (SELECT t."${names.values[0][0]}" FROM "${target}" t WHERE t."id" = "${table}"."${older}")
    WHERE "${older}" IS NOT NULL`);
}

/** Whoever has written the file, it may lack tables and columns. */
function readFile() {
  version = versionOfFile();
  db?.close();
  open(version ? fs.readFileSync(file) : []);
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

async function initializeDatabase() {
  SQL = await initSqlJs();
  fs.mkdirSync(path.dirname(file), { recursive: true });
  readFile();
}

function getDb() {
  if (!db) throw new Error('The database has not been initialized');
  return db;
}

/** Reads what another program has written. Every change of this service is in the file already, so none is lost. */
function refresh() {
  if (!isInTransaction && versionOfFile() !== version && fs.existsSync(file) && !isBeingWritten()) readFile();
}

/** An instance that has ended can't hold a lock, nor can an earlier one with this one's number. */
function isRunning(pid) {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

/** Calls `write` while no other instance writes. */
function alone(write) {
  const lock = `${file}.lock`;
  const owner = Number(contentsOf(lock));
  if (owner && !isRunning(owner)) fs.rmSync(lock, { force: true });
  try {
    fs.writeFileSync(lock, `${process.pid}`, { flag: 'wx' });
  } catch (error) {
    throw error.code === 'EEXIST' ? new ChangedByOthers() : error;
  }
  try {
    write();
  } finally {
    fs.rmSync(lock, { force: true });
  }
}

/**
 * Replaces the file in one step, so that a crash leaves the old one or the new. What can't be written is undone, also
 * because another program has changed the file since it was read.
 */
function saveDatabase() {
  const bytes = exportBytes();
  const draft = `${file}.new`;
  try {
    alone(() => {
      const descriptor = fs.openSync(draft, 'w', 0o600);
      try {
        fs.writeFileSync(descriptor, bytes);
        fs.fsyncSync(descriptor);
      } finally {
        fs.closeSync(descriptor);
      }
      if (fs.existsSync(file) && (versionOfFile() !== version || isBeingWritten())) throw new ChangedByOthers();
      fs.renameSync(draft, file);
      version = versionOfFile();
      saved = bytes;
    });
  } catch (error) {
    db.close();
    open(saved);
    if (!(error instanceof ChangedByOthers)) fs.rmSync(draft, { force: true });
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

async function attempt(work) {
  refresh();
  db.run('BEGIN');
  isInTransaction = true;
  let value;
  try {
    value = await work({ query, insert });
    db.run('COMMIT');
  } catch (error) {
    db.run('ROLLBACK');
    throw error;
  } finally {
    isInTransaction = false;
  }
  saveDatabase();
  return value;
}

/**
 * Runs `work({ query, insert })` after all earlier transactions. Its changes are stored together, or not at all. When
 * another program has written at the same time, the work is done again with what it wrote.
 */
function transaction(work, attempts = 50) {
  const result = lastTransaction.then(async () => {
    for (let left = attempts - 1; ; left -= 1) {
      try {
        return await attempt(work);
      } catch (error) {
        if (!(error instanceof ChangedByOthers) || left === 0) throw error;
        await setTimeout(100 * Math.random());
      }
    }
  });
  lastTransaction = result.catch(() => {});
  return result;
}

module.exports = {
  initializeDatabase,
  getDb,
  saveDatabase,
  query: (sql, parameters) => {
    refresh();
    return query(sql, parameters);
  },
  insert: (sql, parameters) => transaction(() => insert(sql, parameters)),
  transaction,
};

