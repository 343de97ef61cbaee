const fs = require('fs');
const path = require('path');
const mysql = require('mysql2/promise');
const { databaseUrl } = require('./address');

const AFTER_CHANGE = /(?<=^ALTER TABLE .*;)$/m; // it fails where its column is there

let pool;

async function runScript(url, sql) {
  const connection = await mysql.createConnection({ uri: url.href, multipleStatements: true });
  try {
    for (const part of sql.split(AFTER_CHANGE).filter((text) => text.trim())) {
      await connection.query(part).catch((error) => {
        if (error.code !== 'ER_DUP_FIELDNAME') throw error;
      });
    }
  } finally {
    await connection.end();
  }
}

/** Creates the database and its tables where they are missing. */
async function initializeDatabase() {
  const url = new URL(databaseUrl());
  const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');
  await runScript(url, schema).catch(async (error) => {
    if (error.code !== 'ER_BAD_DB_ERROR') throw error;
    const server = Object.assign(new URL(url), { pathname: '/' });
    await runScript(server, `CREATE DATABASE ${mysql.escapeId(decodeURIComponent(url.pathname.slice(1)), true)}`);
    await runScript(url, schema);
  });
  pool = mysql.createPool({ uri: url.href, dateStrings: true });
  pool.on('connection', (connection) => {
    for (const setting of [
      "sql_mode = CONCAT_WS(',', @@sql_mode, 'ANSI_QUOTES')", // names stand in double quotes, as in other databases
      'SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED', // else two requests that write lists lock each other out
    ]) connection.query(`SET ${setting}`, (error) => error && connection.destroy());
  });
}

function getDb() {
  if (!pool) throw new Error('The database has not been initialized');
  return pool;
}

/** `query` gives the rows of a statement as arrays, `insert` the id of the new row. A "?" stands for the next parameter. */
function statementsOf(connection) {
  const query = async (sql, parameters = []) => (await connection.execute({ sql, rowsAsArray: true }, parameters))[0];
  return { query, insert: async (sql, parameters) => (await query(sql, parameters)).insertId };
}

/**
 * Runs `work({ query, insert })`. Its changes are stored together, or not at all. Of two transactions that wait for each
 * other the server ends one, which is done again.
 */
async function transaction(work, attempts = 10) {
  const connection = await getDb().getConnection();
  try {
    await connection.beginTransaction();
    const value = await work(statementsOf(connection));
    await connection.commit();
    return value;
  } catch (error) {
    await connection.rollback().catch(() => connection.destroy());
    if (error.code !== 'ER_LOCK_DEADLOCK' || attempts === 1) throw error;
  } finally {
    connection.release();
  }
  return transaction(work, attempts - 1);
}

module.exports = {
  initializeDatabase,
  getDb,
  query: (sql, parameters) => statementsOf(getDb()).query(sql, parameters),
  insert: (sql, parameters) => statementsOf(getDb()).insert(sql, parameters),
  transaction,
};

