const mongoose = require('mongoose');
const { databaseUrl } = require('./address');

async function initializeDatabase() {
  await mongoose.connect(databaseUrl(), { serverSelectionTimeoutMS: 3000 });
}

function getDb() {
  if (!mongoose.connection.db) throw new Error('The database has not been initialized');
  return mongoose.connection.db;
}

/** The next id of a collection. None is given twice. */
async function nextId(collection) {
  const counter = await getDb().collection('id.counters')
    .findOneAndUpdate({ _id: collection }, { $inc: { last: 1 } }, { upsert: true, returnDocument: 'after' });
  return counter.last;
}

module.exports = { initializeDatabase, getDb, nextId };

