// Uses sql.js, which keeps the database in memory. Every change is saved to the file immediately. If another program
// has changed the file, it's reloaded first.
const fs = require('fs');
const path = require('path');
const { setTimeout } = require('timers/promises');
const initSqlJs = require('sql.js');

const file = path.resolve(__dirname, '..', '..', process.env.DATABASE_PATH || 'data/database.sqlite');

const AFTER_CHANGE = /(?<=^ALTER TABLE .*;)$/m; // these statements run separately, because they fail if the column already exists

class ChangedByOthers extends Error {
  constructor() {
    super('Another program is changing the database file');
  }
}

const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');

let SQL;
let db;
let saved; // the database as it was last read or saved
let version; // identifies the file's contents at that time
let isInTransaction = false;
let lastTransaction = Promise.resolve();

function open(bytes) {
  db = new SQL.Database(Uint8Array.from(bytes)); // a copy, because sql.js changes the bytes
  db.run('PRAGMA foreign_keys = ON');
}

function exportBytes() {
  const bytes = db.export();
  db.run('PRAGMA foreign_keys = ON'); // exporting the database resets this
  return bytes;
}

/** Returns an empty string if the file doesn't exist. */
function versionOfFile() {
  const { ino, size, mtimeNs } = fs.statSync(file, { bigint: true, throwIfNoEntry: false }) ?? {};
  return ino ? `${ino} ${size} ${mtimeNs}` : '';
}

/** Returns an empty buffer if the file doesn't exist. */
function contentsOf(other) {
  try {
    return fs.readFileSync(other);
  } catch {
    return Buffer.alloc(0);
  }
}

/** While another program is changing the file, there's a journal that doesn't start with zeros. */
const isBeingWritten = () => contentsOf(`${file}-journal`)[0] > 0;

/** Reads the database from the file, and adds missing tables and columns. */
function readFile() {
  version = versionOfFile();
  db?.close();
  open(version ? fs.readFileSync(file) : []);
  for (const part of schema.split(AFTER_CHANGE)) {
    try {
      db.exec(part);
    } catch (error) {
      if (!error.message.startsWith('duplicate column name')) throw error;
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

/** Reads what other programs have changed. Nothing is lost, because this server has already saved its own changes. */
function refresh() {
  if (!isInTransaction && versionOfFile() !== version && fs.existsSync(file) && !isBeingWritten()) readFile();
}

/**
 * Returns whether the process that created a lock is still running. If it has the same id as this one, the lock is left
 * over from an earlier start.
 */
function isRunning(pid) {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

/**
 * Returns whether a lock is older than any save takes. In that case, its server was killed while saving, and another
 * program may have the same process id by now.
 */
function isAbandoned(lock) {
  const { mtimeMs = Date.now() } = fs.statSync(lock, { throwIfNoEntry: false }) ?? {};
  return Math.abs(Date.now() - mtimeMs) > 60_000;
}

/** Runs `write` with a lock, so that no other instance of this server writes at the same time. */
function alone(write) {
  const lock = `${file}.lock`;
  const owner = Number(contentsOf(lock));
  if ((owner && !isRunning(owner)) || isAbandoned(lock)) fs.rmSync(lock, { force: true });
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
 * Replaces the file atomically, so that a crash can't corrupt it. If that fails, or if another program has changed the
 * file, rolls back the changes in memory.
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

/** Returns the rows as arrays. Use "?" for parameters. */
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

/** Returns the new row's id. */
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
 * Runs `work({ query, insert })` in a transaction after all earlier ones, and rolls it back if `work` fails. If another
 * program has changed the file in the meantime, retries the transaction.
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

