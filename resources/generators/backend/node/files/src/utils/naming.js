/** The naming convention for database columns: 'snake_case', or 'camelCase' as in the API. */
const DATABASE_NAMING_CONVENTION = '<%database.naming%>';

function toDbName(name) {
  if (DATABASE_NAMING_CONVENTION !== 'snake_case') return name;
  return name.replace(/([a-z0-9])([A-Z])/g, '$1_$2').replace(/[A-Z]/g, (letter) => letter.toLowerCase());
}

function fromDbName(name) {
  if (DATABASE_NAMING_CONVENTION !== 'snake_case') return name;
  return name.replace(/(?<=[a-z0-9])_([a-z])/g, (match, letter) => letter.toUpperCase());
}

function renameKeys(object, rename) {
  return Object.fromEntries(Object.entries(object).map(([key, value]) => [rename(key), value]));
}

/** Converts { unitPrice: 5 } to { unit_price: 5 }, for your own queries. */
const toDbKeys = (record) => renameKeys(record, toDbName);
const fromDbKeys = (row) => renameKeys(row, fromDbName);

module.exports = { DATABASE_NAMING_CONVENTION, toDbName, fromDbName, toDbKeys, fromDbKeys };

