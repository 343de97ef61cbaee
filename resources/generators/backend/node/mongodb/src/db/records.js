// Reads and writes the records of a model. They're documents whose `_id` is a number.
const { getDb, nextId } = require('./database');
const { HttpError } = require('../middleware/errorHandler');
const { toDbName } = require('../utils/naming');
const { formatDate, fromStore, readSelection, withCurrentLists } = require('../utils/validation');

const ONLY_ID = { projection: { _id: 1 } };

let lastListChange = Promise.resolve();

class Records {
  /** Takes the `storage` that each file in models/ exports. */
  constructor({ name, table, fields, usedBy }) {
    this.name = name;
    this.table = table;
    this.usedBy = usedBy;
    const stamp = { type: 'date', isUtc: true };
    const all = Object.entries({ id: { column: '_id' }, ...fields, createdAt: stamp, updatedAt: stamp })
      .map(([key, field]) => ({ column: toDbName(key), ...field, key }));
    this.references = all.filter((field) => field.target);
    this.fields = all.filter((field) => !field.otherSide);
    this.sharedLists = all.filter((field) => field.otherSide); // stored in their items instead
  }

  /** Returns the `data` for the query of a request. A page has the newest records first, and the `total` number of records. */
  async list(query) {
    const { ids, page } = readSelection(query);
    const data = await this.#read(ids ? { _id: { $in: ids } } : {}, page);
    return page ? { data, total: await this.#collection().countDocuments() } : { data };
  }

  async get(id) {
    const [record] = await this.#read({ _id: id });
    if (!record) throw new HttpError(404, `${this.name} ${id} not found`);
    return record;
  }

  /** Returns all records that have this value in the field. */
  findAll(key, value) {
    return this.#read({ [this.fields.find((field) => field.key === key).column]: { $eq: value } });
  }

  async create(values) {
    const now = `${formatDate(new Date())}Z`;
    await this.#checkReferences(values);
    const document = this.#document({ ...values, id: await nextId(this.table), createdAt: now, updatedAt: now });
    await this.#collection().insertOne(document);
    await this.#shareItems(document._id, values);
    return this.sharedLists.length > 0 ? this.get(document._id) : this.#record(document);
  }

  /** Changes only the fields that are in `values`. */
  update(id, values) {
    if (!values.$previous) return this.#change(id, values);
    // One after the other, because nothing locks the record between reading and saving its lists.
    const result = lastListChange.then(async () => this.#change(id, withCurrentLists(values, await this.get(id))));
    lastListChange = result.catch(() => {});
    return result;
  }

  async #change(id, values) {
    const before = await this.get(id);
    await this.#checkReferences(values);
    await this.#collection().updateOne({ _id: id }, { $set: this.#document({ ...values, updatedAt: `${formatDate(new Date())}Z` }, before) });
    await this.#shareItems(id, values);
    return this.get(id);
  }

  /** Throws an error if another record refers to this one. */
  async remove(id) {
    await this.get(id);
    for (const { name, table, column } of this.usedBy) {
      const user = await this.#collection(table).findOne({ [column]: id, ...(table === this.table && { _id: { $ne: id } }) }, ONLY_ID);
      if (user) throw new HttpError(409, `${this.name} ${id} can't be deleted: ${name} ${user._id} refers to it`);
    }
    await this.#collection().deleteOne({ _id: id });
  }

  #collection(name = this.table) {
    return getDb().collection(name);
  }

  async #read(filter, page) {
    const records = (await this.#collection().find(filter, page).sort({ _id: page ? -1 : 1 }).toArray()).map((document) => this.#record(document));
    for (const { key, target, otherSide } of this.sharedLists) {
      const lists = new Map(records.map((record) => [record.id, (record[key] = [])]));
      const items = this.#collection(target).find({ [otherSide]: { $in: [...lists.keys()] } }, { projection: { [otherSide]: 1 } });
      for (const item of await items.sort({ _id: 1 }).toArray()) lists.get(item[otherSide]).push(item._id);
    }
    return records;
  }

  async #shareItems(id, values) {
    for (const { key, target, otherSide, keepsItems } of this.sharedLists.filter((field) => Object.hasOwn(values, field.key))) {
      if (!keepsItems) await this.#collection(target).updateMany({ [otherSide]: id }, { $set: { [otherSide]: null } });
      await this.#collection(target).updateMany({ _id: { $in: values[key] ?? [] } }, { $set: { [otherSide]: id } });
    }
  }

  #record(document) {
    const record = {};
    for (const field of this.fields) {
      const value = fromStore(field, Object.hasOwn(document, field.column) ? document[field.column] : null);
      record[field.key] = value && (field.isUtc || document.utcDates?.split(',').includes(field.key)) ? `${value}Z` : value;
    }
    return record;
  }

  /** MongoDB doesn't store time zones, so `utcDates` lists the dates that have one. */
  #document(values, before) {
    const given = this.fields.filter(({ key }) => Object.hasOwn(values, key));
    const document = Object.fromEntries(given.map(({ key, column, type }) => [
      column,
      type === 'date' && values[key] ? new Date(values[key].replace(/Z?$/, 'Z')) : values[key],
    ]));
    const all = { ...before, ...values };
    const utcDates = this.fields.filter(({ key, type, isUtc }) => type === 'date' && !isUtc && all[key]?.endsWith('Z'));
    return { ...document, utcDates: utcDates.map(({ key }) => key).join() };
  }

  async #checkReferences(values) {
    for (const { key, target } of this.references.filter((field) => Object.hasOwn(values, field.key))) {
      for (const id of new Set([values[key] ?? []].flat())) {
        const found = await this.#collection(target).findOne({ _id: id }, ONLY_ID);
        if (!found) throw new HttpError(400, `${key} refers to record ${id}, which doesn't exist`);
      }
    }
  }
}

module.exports = { Records };

