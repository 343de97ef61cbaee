// Creates the index for the accounts. Their fields are in User.js.
const { getDb } = require('../db/database');
const { storage } = require('./User');

/** Makes logins fast, and ensures that each email address has only one account. */
async function indexAccounts() {
  await getDb().collection(storage.table).createIndex({ email: 1 }, { unique: true });
}

module.exports = { indexAccounts };

