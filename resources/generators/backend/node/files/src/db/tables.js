%% if database.isSql
// Reads and writes any table of the database. Column names never come from a request.
const database = require('./database');
%% else
// Reads and writes any collection with a file in models/. Field names never come from a request.
%% end
const { Records } = require('./records');
const models = require('../models');
%% if database.isSql
const { fromDbName } = require('../utils/naming');
%% end
const { readId, validate } = require('../utils/validation');

const plain = (name) => name.toLowerCase().replaceAll('_', '');
const isStamp = (name) => ['createdat', 'updatedat'].includes(plain(name));
const isOwnField = (name) => !isStamp(name) && !['id', 'utcdates'].includes(plain(name));

/** Returns the fields from the table's file in models/, if there is one. */
function declaredFields(table) {
  const name = Object.keys(models).find((model) => [plain(model), `${plain(model)}s`].includes(plain(table)));
  return models[name]?.[`${name}Fields`] ?? {};
}

%% if database.isSql
// For each column: the table, its name and type, whether new rows need a value, and the table that it refers to.
%% if database.sqlite
const COLUMNS = `SELECT t.name, c.name, c.type, c."notnull" AND c.dflt_value IS NULL, k."table"
  FROM sqlite_master t JOIN pragma_table_info(t.name) c LEFT JOIN pragma_foreign_key_list(t.name) k ON k."from" = c.name
  WHERE t.type = 'table' ORDER BY c.cid`;
%% elif database.mysql
const COLUMNS = `SELECT c.table_name, c.column_name, c.column_type, c.is_nullable = 'NO' AND c.column_default IS NULL, k.referenced_table_name
  FROM information_schema.columns c LEFT JOIN information_schema.key_column_usage k ON k.table_schema = DATABASE()
    AND k.table_name = c.table_name AND k.column_name = c.column_name AND k.referenced_table_name IS NOT NULL
  WHERE c.table_schema = DATABASE() ORDER BY c.ordinal_position`;
%% else
const COLUMNS = `SELECT t.relname, c.attname, format_type(c.atttypid, NULL), c.attnotnull AND NOT c.atthasdef, target.relname
  FROM pg_class t JOIN pg_attribute c ON c.attrelid = t.oid AND c.attnum > 0 AND NOT c.attisdropped
  LEFT JOIN pg_constraint k ON k.contype = 'f' AND k.conrelid = t.oid AND k.conkey = ARRAY[c.attnum]
  LEFT JOIN pg_class target ON target.oid = k.confrelid
  WHERE t.relkind = 'r' AND t.relnamespace = current_schema()::text::regnamespace ORDER BY c.attnum`;
%% end

const TYPES = [
  [/^(bool|tinyint\(1\))/i, 'boolean'],
  [/^(date|timestamp)/i, 'date'],
  [/^((tiny|small|medium|big)?int(eger)?\b|real|float|double|numeric|decimal)/i, 'number'],
];
const titleOf = (table) => fromDbName(table).replace(/^./, (letter) => letter.toUpperCase());

function fieldOf({ name, type, required, target }, declared) {
  // SQLite stores booleans as numbers and dates as text, so their types are only in models/.
  const kind = ['boolean', 'date'].includes(declared?.type) ? declared.type : TYPES.find(([words]) => words.test(type))?.[1];
  return { type: target ? 'reference' : kind ?? 'string', required: Boolean(required), target, column: name };
}

/**
 * Returns the same description as `storage` in models/. Lists are in tables named OWNER_FIELD, with the columns
 * owner_id, position, and item_id.
 */
async function storageOf(wanted) {
  const columns = (await database.query(COLUMNS))
    .map(([table, name, type, required, target]) => ({ table, name, type: String(type), required, target }));
  const own = columns.filter(({ table }) => table.toLowerCase() === wanted);
  if (own.length === 0) throw new Error(`The database has no table ${wanted}`);
  const [{ table }] = own;
  const columnOf = (other, name) => columns.find((column) => column.table === other && column.name === name);
  const ownerOf = (other) => columnOf(other, 'position') && columnOf(other, 'item_id') && columnOf(other, 'owner_id')?.target;

  const declared = declaredFields(table);
  const fields = own.filter(({ name }) => isOwnField(name))
    .map((column) => [fromDbName(column.name), fieldOf(column, declared[fromDbName(column.name)])]);
  const lists = columns.filter((column) => column.name === 'item_id' && ownerOf(column.table) === table)
    .map((items) => [fromDbName(items.table.replace(`${table}_`, '')), { type: 'list', target: items.target, table: items.table }]);
  const usedBy = columns.filter((column) => column.target === table && !(column.name === 'owner_id' && ownerOf(column.table)))
    .map(({ table: other, name }) => ({ name: titleOf(ownerOf(other) || other), table: other, column: name, owner: ownerOf(other) ? 'owner_id' : 'id' }));
  const stamps = own.filter(({ name }) => isStamp(name))
    .map(({ name }) => ({ key: fromDbName(name), column: name, type: 'date', isUtc: true }));
  const hasUtcDates = Boolean(columnOf(table, 'utc_dates'));
  return { name: titleOf(table), table, fields: Object.fromEntries([...fields, ...lists]), usedBy, stamps, hasUtcDates };
}
%% else
const TYPES = ['string', 'number', 'boolean', 'date', 'reference', 'list'];

function fieldsOf(table) {
  return Object.entries(declaredFields(table)).filter(([key]) => isOwnField(key)).map(([key, { type, required, target }]) => [
    key,
    { type: TYPES.find((known) => known === String(type).toLowerCase()) ?? 'string', required: required && type !== 'list', target: target?.toLowerCase() },
  ]);
}

/** Returns the same description as `storage` in models/. */
async function storageOf(table) {
  const names = Object.keys(models);
  const usedBy = names.flatMap((name) => fieldsOf(name).filter(([, { target }]) => target === table)
    .map(([column]) => ({ name, table: name.toLowerCase(), column })));
  return { name: names.find((name) => name.toLowerCase() === table), table, fields: Object.fromEntries(fieldsOf(table)), usedBy };
}
%% end

const opened = new Map();

async function open(table) {
  if (!opened.has(table)) {
    const storage = await storageOf(table);
    opened.set(table, { records: new Records(storage), fields: storage.fields });
  }
  return opened.get(table);
}

/** Validates the ids and bodies of requests, and throws an error if they're invalid. */
function tableOf(table) {
  return {
    list: async (query) => (await open(table)).records.list(query),
    get: async (id) => (await open(table)).records.get(readId(id)),
    remove: async (id) => (await open(table)).records.remove(readId(id)),
    async create(body) {
      const { records, fields } = await open(table);
      // Leaves out missing values, because the database may have defaults for them.
      const values = Object.entries(validate(fields, body, false)).filter(([, value]) => value !== null);
      return records.get((await records.create(Object.fromEntries(values))).id);
    },
    async update(id, body) {
      const { records, fields } = await open(table);
      return records.update(readId(id), validate(fields, body, true));
    },
  };
}

module.exports = { tableOf };

