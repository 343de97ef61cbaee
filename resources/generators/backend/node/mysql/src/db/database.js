const fs = require('fs');
const path = require('path');
const mysql = require('mysql2/promise');
const { databaseUrl } = require('./address');

const AFTER_CHANGE = /(?<=^ALTER TABLE .*;)$/m; // these statements run separately, because they fail if the column already exists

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

/** Creates the database and its tables if they don't exist yet. */
async function initializeDatabase() {
  const url = new URL(databaseUrl());
  const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');
  await runScript(url, schema).catch(async (error) => {
    if (error.code !== 'ER_BAD_DB_ERROR') throw error;
    const server = Object.assign(new URL(url), { pathname: '/' });
    await runScript(server, `CREATE DATABASE ${mysql.escapeId(decodeURIComponent(url.pathname.slice(1)), true)}`);
    await runScript(url, schema);
  });
  pool = mysql.createPool({ uri: url.href, dateStrings: true, maxPreparedStatements: 500 }); // MySQL allows 16,382 on all connections together
  pool.on('connection', (connection) => {
    for (const setting of [
      "sql_mode = CONCAT_WS(',', @@sql_mode, 'ANSI_QUOTES')", // allows names in double quotes, as in other databases
      'SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED', // keeps requests that save lists from blocking each other
    ]) connection.query(`SET ${setting}`, (error) => error && connection.destroy());
  });
}

function getDb() {
  if (!pool) throw new Error('The database has not been initialized');
  return pool;
}

/** `query` returns the rows as arrays, and `insert` returns the new row's id. Use "?" for parameters. */
function statementsOf(connection) {
  const query = async (sql, parameters = []) => (await connection.execute({ sql, rowsAsArray: true }, parameters))[0];
  return { query, insert: async (sql, parameters) => (await query(sql, parameters)).insertId };
}

/**
 * Runs `work({ query, insert })` in a transaction, which is rolled back if `work` fails. After a deadlock, retries
 * the transaction.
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

