// What MongoDB must know of the accounts beyond their fields, which are in User.js.
const { getDb } = require('../db/database');
const { storage } = require('./User');

/** A login finds its account without reading all of them, and no two accounts have one address. */
async function indexAccounts() {
  await getDb().collection(storage.table).createIndex({ email: 1 }, { unique: true });
}

module.exports = { indexAccounts };

