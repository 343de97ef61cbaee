const fs = require('fs');
const path = require('path');
const pg = require('pg');
const { databaseUrl } = require('./address');

const NO_SUCH_DATABASE = '3D000';
const DEADLOCK = '40P01';

pg.types.setTypeParser(pg.types.builtins.INT8, Number);
pg.types.setTypeParser(pg.types.builtins.TIMESTAMP, String); // not a Date, which would use the local time zone

let pool;

function connect(url) {
  return new pg.Pool({ connectionString: url.href, connectionTimeoutMillis: 10000 })
    // Without these listeners, a lost connection would crash the server. The pool opens a new one.
    .on('connect', (client) => client.on('error', () => {}))
    .on('error', (error) => console.error(`Lost a connection to the database: ${error.message}`));
}

/** Creates the database and its tables if they don't exist yet. */
async function initializeDatabase() {
  const url = new URL(databaseUrl());
  const schema = fs.readFileSync(path.join(__dirname, 'schema.sql'), 'utf8');
  pool = connect(url);
  await pool.query(schema).catch(async (error) => {
    if (error.code !== NO_SUCH_DATABASE) throw error;
    const server = connect(Object.assign(new URL(url), { pathname: '/postgres' }));
    await server.query(`CREATE DATABASE ${pg.escapeIdentifier(decodeURIComponent(url.pathname.slice(1)))}`);
    await server.end();
    await pool.query(schema);
  });
}

function getDb() {
  if (!pool) throw new Error('The database has not been initialized');
  return pool;
}

/** `query` returns the rows as arrays, and `insert` returns the new row's id. Use "?" for parameters. */
function statementsOf(connection) {
  async function query(sql, values = []) {
    let count = 0;
    return (await connection.query({ text: sql.replaceAll('?', () => `$${++count}`), values, rowMode: 'array' })).rows;
  }
  return { query, insert: async (sql, values) => (await query(`${sql} RETURNING "id"`, values))[0][0] };
}

/**
 * Runs `work({ query, insert })` in a transaction, which is rolled back if `work` fails. After a deadlock, retries
 * the transaction.
 */
async function transaction(work, attempts = 10) {
  const client = await getDb().connect();
  let failure;
  try {
    await client.query('BEGIN');
    const value = await work(statementsOf(client));
    await client.query('COMMIT');
    return value;
  } catch (error) {
    failure = await client.query('ROLLBACK').then(() => undefined, (broken) => broken);
    if (error.code !== DEADLOCK || attempts === 1) throw error;
  } finally {
    client.release(failure);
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

