// Creates the index for the accounts. Their fields are in User.js.
const { getDb } = require('../db/database');
const { storage } = require('./User');

/** Creates a unique index, which speeds up logins and limits each email address to one account. */
async function indexAccounts() {
  await getDb().collection(storage.table).createIndex({ email: 1 }, { unique: true });
}

module.exports = { indexAccounts };

