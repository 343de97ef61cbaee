// Reads and writes the records of a model. To prevent SQL injection, the names in SQL statements come from the models,
// and values are always parameters.
const database = require('./database');
const { HttpError } = require('../middleware/errorHandler');
const { toDbName } = require('../utils/naming');
const { formatDate, fromStore, readSelection, withCurrentLists } = require('../utils/validation');

const quoted = (name) => `"${name}"`;
const STAMPS = [{ key: 'createdAt', type: 'date', isUtc: true }, { key: 'updatedAt', type: 'date', isUtc: true }];
const stamp = () => `${formatDate(new Date())}Z`;

%% if database.sqlite
const isReferenceGuard = (error) => error.message === 'FOREIGN KEY constraint failed';
%% elif database.mysql
const isReferenceGuard = (error) => error.code === 'ER_ROW_IS_REFERENCED_2';
%% else
const isReferenceGuard = (error) => error.code === '23503';
%% end

/** Returns where a list is stored: in a table of its own, or as references in its items. */
const placeOf = ({ table, target, otherSide }) => (otherSide
  ? { table: quoted(target), owner: quoted(otherSide), item: '"id"', order: '"id"' }
  : { table: quoted(table), owner: '"owner_id"', item: '"item_id"', order: '"position"' });

class Records {
  /** Takes the `storage` that each file in models/ exports. */
  constructor({ name, table, fields, usedBy, stamps = STAMPS, hasUtcDates = true }) {
    const all = Object.entries(fields).map(([key, field]) => ({ ...field, key }));
    this.name = name;
    this.table = quoted(table);
    this.usedBy = usedBy;
    this.lists = all.filter((field) => field.type === 'list').map((field) => ({ ...field, ...placeOf(field) }));
    this.sharedLists = this.lists.filter((field) => field.otherSide);
    this.references = all.filter((field) => field.target);
    this.columns = [{ key: 'id' }, ...all.filter((field) => field.type !== 'list'), ...stamps]
      .map((field) => ({ ...field, sql: quoted(field.column ?? toDbName(field.key)) }));
    // Databases don't store time zones, so this column lists the dates that have one.
    this.utcDates = hasUtcDates ? '"utc_dates"' : null;
    const selected = [...this.columns.map((column) => column.sql), this.utcDates ?? 'NULL'];
    this.select = `SELECT ${selected.join(', ')} FROM ${this.table}`;
  }

  /** Returns the `data` for the query of a request. A page has the newest records first, and the `total` number of records. */
  async list(query) {
    const { ids, page } = readSelection(query);
    if (!page) return { data: await this.#read(database, ids) };
    // As text, because MySQL doesn't accept the driver's floating-point numbers here.
    const range = [String(page.limit), String(page.skip)];
    const rows = await database.query(`SELECT "id" FROM ${this.table} ORDER BY "id" DESC LIMIT ? OFFSET ?`, range);
    const [[total]] = await database.query(`SELECT COUNT(*) FROM ${this.table}`);
    return { data: (await this.#read(database, rows.map(([id]) => id))).reverse(), total };
  }

  async get(id, connection = database) {
    const [record] = await this.#read(connection, [id]);
    if (!record) throw new HttpError(404, `${this.name} ${id} not found`);
    return record;
  }

  /** Returns all records that have this value in the field, without their lists. */
  findAll(key, value) {
    const column = this.columns.find((other) => other.key === key);
    return this.#readRows(database, `WHERE ${column.sql} = ?`, [value]);
  }

  async create(values) {
    await this.#checkReferences(this.sharedLists, values);
    const now = stamp();
    const given = { ...values, createdAt: now, updatedAt: now };
    const { names, parameters } = this.#row(given);
    const sql = `INSERT INTO ${this.table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`;
    const insertWithLists = async (connection) => {
      const id = await connection.insert(sql, parameters);
      await this.#writeLists(connection, id, values);
      return id;
    };
    const hasItems = this.lists.some(({ key }) => values[key]?.length > 0);
    given.id = await (hasItems ? database.transaction(insertWithLists) : database.insert(sql, parameters))
      .catch((error) => this.#explainMissing(error, values));
    if (this.sharedLists.some(({ key }) => values[key]?.length > 0)) return this.get(given.id);
    const valueOf = (key) => (Object.hasOwn(given, key) ? given[key] : null);
    return Object.fromEntries([
      ...this.columns.map(({ key }) => [key, valueOf(key)]),
      ...this.lists.map(({ key }) => [key, valueOf(key) ?? []]),
    ]);
  }

  /** Changes only the fields that are in `values`. */
  async update(id, values) {
    const before = await this.get(id);
    await this.#checkReferences(this.sharedLists, values);
    const { names, parameters } = this.#row({ ...values, updatedAt: stamp() }, before);
    const changes = names.map((name) => `${name} = ?`).join(', ');
    return database.transaction(async (connection) => {
      if (changes) await connection.query(`UPDATE ${this.table} SET ${changes} WHERE "id" = ?`, [...parameters, id]);
      // No other request can change the lists now, because the record is locked.
      const current = values.$previous ? await this.get(id, connection) : before;
      await this.#writeLists(connection, id, withCurrentLists(values, current), current);
      return this.get(id, connection);
    }).catch(async (error) => {
      await this.get(id); // another request may have deleted the record
      return this.#explainMissing(error, values);
    });
  }

  /** Throws an error if another record refers to this one. */
  async remove(id) {
    await this.get(id);
    await this.#delete(id).catch(async () => {
      await this.#explainUse(id);
      // Try again, because the referring record may have been deleted in the meantime. If that fails, too, the
      // reference is in a column that is no longer part of the model.
      await this.#delete(id).catch((error) => {
        throw isReferenceGuard(error) ? new HttpError(409, `${this.name} ${id} can't be deleted: a record refers to it in a field that has been removed`) : error;
      });
    });
  }

  #delete(id) {
    return database.transaction(async ({ query }) => {
      // MySQL can't delete a record that refers to itself.
      for (const { table, column, owner } of this.usedBy.filter((use) => use.name === this.name)) {
        const release = owner === 'id' ? `UPDATE ${this.table} SET ${quoted(column)} = NULL` : `DELETE FROM ${quoted(table)}`;
        await query(`${release} WHERE ${quoted(owner)} = ?`, [id]);
      }
      await query(`DELETE FROM ${this.table} WHERE "id" = ?`, [id]);
    });
  }

  async #readRows({ query }, where, parameters) {
    return (await query(`${this.select} ${where} ORDER BY "id"`, parameters)).map((row) => {
      const record = {};
      const inUtc = row.at(-1)?.split(',') ?? [];
      this.columns.forEach((field, index) => {
        const value = fromStore(field, row[index]);
        record[field.key] = value && (field.isUtc || inUtc.includes(field.key)) ? `${value}Z` : value;
      });
      return record;
    });
  }

  /** Returns all records, or only those with these ids. */
  async #read({ query }, ids) {
    if (ids?.length === 0) return [];
    const where = (column) => (ids ? `WHERE ${column} IN (${ids.map(() => '?').join(', ')})` : '');
    const records = await this.#readRows({ query }, where('"id"'), ids);
    for (const { key, table, owner, item, order } of this.lists) {
      const lists = new Map(records.map((record) => [record.id, (record[key] = [])]));
      const sql = `SELECT ${owner}, ${item} FROM ${table} ${where(owner)} ORDER BY ${owner}, ${order}`;
      for (const [ownerId, itemId] of await query(sql, ids)) lists.get(ownerId)?.push(itemId);
    }
    return records;
  }

  #row(values, before) {
    const given = this.columns.filter(({ key }) => Object.hasOwn(values, key));
    const names = given.map(({ sql }) => sql);
    const parameters = given.map(({ key, type }) => (type === 'date' && values[key] ? values[key].replace('Z', '') : values[key]));
    if (this.utcDates) {
      const all = { ...before, ...values };
      const inUtc = this.columns.filter(({ key, type, isUtc }) => type === 'date' && !isUtc && all[key]?.endsWith('Z'));
      names.push(this.utcDates);
      parameters.push(inUtc.map(({ key }) => key).join());
    }
    return { names, parameters };
  }

  async #checkReferences(fields, values) {
    for (const { key, target } of fields.filter((field) => Object.hasOwn(values, field.key))) {
      for (const id of new Set([values[key] ?? []].flat())) {
        const found = await database.query(`SELECT 1 FROM ${quoted(target)} WHERE "id" = ?`, [id]);
        if (found.length === 0) throw new HttpError(400, `${key} refers to record ${id}, which doesn't exist`);
      }
    }
  }

  /** Throws a clearer error if the database rejected a reference to a missing record. */
  async #explainMissing(error, values) {
    await this.#checkReferences(this.references, values);
    throw error;
  }

  /** Throws an error that names the record preventing a deletion, if any. */
  async #explainUse(id) {
    for (const { name, table, column, owner } of this.usedBy) {
      const sql = `SELECT ${quoted(owner)} FROM ${quoted(table)} WHERE ${quoted(column)} = ?`;
      const user = (await database.query(sql, [id])).find(([other]) => name !== this.name || other !== id);
      if (user) throw new HttpError(409, `${this.name} ${id} can't be deleted: ${name} ${user[0]} refers to it`);
    }
  }

  /** For a new record, `before` is undefined. */
  async #writeLists({ query }, id, values, before) {
    for (const { key, table, owner, otherSide, keepsItems } of this.lists.filter((field) => Object.hasOwn(values, field.key))) {
      const items = values[key] ?? [];
      if (otherSide) {
        const known = before?.[key] ?? [];
        // All requests update the items in the same order, which prevents deadlocks.
        for (const item of [...new Set([...known, ...items])].sort((one, other) => one - other)) {
          if (!known.includes(item)) await query(`UPDATE ${table} SET ${owner} = ? WHERE "id" = ?`, [id, item]);
          else if (!items.includes(item) && !keepsItems) await query(`UPDATE ${table} SET ${owner} = NULL WHERE "id" = ? AND ${owner} = ?`, [item, id]);
        }
        continue;
      }
      if (before) await query(`DELETE FROM ${table} WHERE ${owner} = ?`, [id]);
      for (const [position, item] of items.entries()) {
        await query(`INSERT INTO ${table} ("owner_id", "position", "item_id") VALUES (?, ?, ?)`, [id, position, item]);
      }
    }
  }
}

module.exports = { Records };

