const mongoose = require('mongoose');
const { databaseUrl } = require('./address');

async function initializeDatabase() {
  await mongoose.connect(databaseUrl(), { serverSelectionTimeoutMS: 3000 });
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide
  await prepareList('<%entity.table%>', '<%field.column%>', '<%field.targetTable%>', '<%field.otherSide.column%>');
%% end
%% end
%% end
}

function getDb() {
  if (!mongoose.connection.db) throw new Error('The database has not been initialized');
  return mongoose.connection.db;
}

/**
 * Makes it fast to find an owner's items, and converts older lists. Owners used to refer to their items, but now the items
 * refer to their owner.
 */
async function prepareList(owners, list, items, reference) {
  await getDb().collection(items).createIndex({ [reference]: 1 });
  for (const owner of await getDb().collection(owners).find({ [list]: { $ne: null } }).sort({ _id: 1 }).toArray()) {
    await getDb().collection(items).updateMany({ _id: { $in: owner[list] }, [reference]: { $exists: false } }, { $set: { [reference]: owner._id } });
  }
}

/** Returns an id that was never used in this collection. */
async function nextId(collection) {
  const counter = await getDb().collection('id.counters')
    .findOneAndUpdate({ _id: collection }, { $inc: { last: 1 } }, { upsert: true, returnDocument: 'after' });
  return counter.last;
}

module.exports = { initializeDatabase, getDb, nextId };

