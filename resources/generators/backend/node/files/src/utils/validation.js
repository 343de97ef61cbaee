const { HttpError } = require('../middleware/errorHandler');

const DATE = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d)(:\d\d)?(?:\.\d+)?(Z|[+-]\d\d:?\d\d)?)?$/;

/** Returns a date in UTC, such as 2024-12-12T00:00:00. */
function formatDate(date) {
  return date.toISOString().slice(0, 19);
}

/** Returns the date as it's sent in responses. If it has a time zone, converts it to UTC and appends a "Z". */
function readDate(value) {
  const match = typeof value === 'string' && DATE.exec(value);
  if (!match) return undefined;
  const [, day, time = '00:00', seconds = ':00', zone] = match;
  const date = new Date(`${day}T${time}${seconds}${zone ?? 'Z'}`);
  const year = date.getUTCFullYear();
  // JavaScript turns February 30 into a day in March.
  return !(year >= 1 && year <= 9999) || !formatDate(new Date(day)).startsWith(day) ? undefined : `${formatDate(date)}${zone ? 'Z' : ''}`;
}

const MAX_LIMIT = 1000;
const MAX_PAGE = 1_000_000;

const isId = (value) => Number.isSafeInteger(value) && value > 0;
const only = (fits) => (value) => (fits(value) ? value : undefined);

/** `read` returns the value to store, or undefined if it's invalid. */
const TYPES = {
  string: { wanted: 'text', read: only((value) => typeof value === 'string' && !value.includes('\0')) },
  number: { wanted: 'a number', read: only(Number.isFinite) },
  boolean: { wanted: 'true or false', read: only((value) => typeof value === 'boolean') },
  date: { wanted: 'a date such as 2024-12-12', read: readDate },
  reference: { wanted: 'the id of a record', read: only(isId) },
  list: { wanted: 'an array of ids', read: only((value) => Array.isArray(value) && value.every(isId)) },
};

const EMPTY = { string: '', number: 0, boolean: false, list: [] };

/**
 * Returns whether the field can be null in a record. If a required field is added later, older records get an empty
 * value. Dates and references have no empty value, so they're null.
 */
const mayBeNull = ({ type, required }) => type !== 'list' && !(required && type in EMPTY);

const isBlank = (value) => typeof value === 'string' && !value.trim();

/** Some databases return 0 and 1 for booleans, and dates in a format of their own. */
const STORED = {
  boolean: Boolean,
  date: (value) => (value instanceof Date ? formatDate(value) : value.replace(' ', 'T')),
};

/** Converts a value from the database to the field's type. */
function fromStore(field, value) {
  if (value === null) return mayBeNull(field) ? null : EMPTY[field.type];
  return STORED[field.type]?.(value) ?? value;
}

/**
 * Returns the values of these fields from the request body, and ignores other keys. Throws an error if a value is
 * invalid.
 */
function validate(fields, body, isUpdate) {
  if (typeof body !== 'object' || body === null || Array.isArray(body)) {
    throw new HttpError(400, 'The body must be a JSON object');
  }
  const values = new Map();
  const problems = [];
  for (const [name, field] of Object.entries(fields)) {
    const isGiven = Object.hasOwn(body, name);
    if (isUpdate && !isGiven) continue;
    const isEmpty = !isGiven || body[name] === null || (field.required && isBlank(body[name]));
    const value = isEmpty ? null : TYPES[field.type].read(body[name]);
    if (isEmpty && field.required) problems.push(`${name} is required`);
    if (value === undefined) problems.push(`${name} must be ${TYPES[field.type].wanted}`);
    values.set(name, value);
  }
  if (problems.length > 0) throw new HttpError(400, problems.join('; '));
  if (isUpdate && body.$previous) values.set('$previous', body.$previous);
  return Object.fromEntries(values);
}

/**
 * Merges changed lists with the current ones, because someone else may have changed them, too. `$previous` contains the
 * lists as they were before the client's changes. Lists that aren't in it are replaced.
 */
function withCurrentLists({ $previous, ...values }, current) {
  for (const [key, before] of Object.entries($previous ?? {})) {
    const [chosen, now] = [values[key], current[key]];
    if (![before, chosen, now].every(Array.isArray)) continue;
    const isRemoved = (id) => before.includes(id) && !chosen.includes(id);
    values[key] = [...now.filter((id) => !isRemoved(id)), ...chosen.filter((id) => !before.includes(id) && !now.includes(id))];
  }
  return values;
}

/** Returns the id in the request's path. */
function readId(text) {
  if (!/^\d{1,15}$/.test(text)) throw new HttpError(400, 'The id must be a number');
  return Number(text);
}

function readCount(name, text, maximum) {
  const count = /^\d{1,9}$/.test(text) ? Number(text) : 0;
  if (count < 1 || count > maximum) throw new HttpError(400, `${name} must be a number from 1 to ${maximum}`);
  return count;
}

/**
 * Returns which records of a list the request's query asks for: those with certain ids, or a page. Both are undefined if
 * it asks for all records.
 */
function readSelection({ ids, limit, page = '1' }) {
  if (ids !== undefined) {
    const chosen = String(ids).split(',');
    if (chosen.length > MAX_LIMIT || !chosen.every((id) => /^\d{1,15}$/.test(id))) {
      throw new HttpError(400, `ids must be up to ${MAX_LIMIT} numbers, such as 3,7,9`);
    }
    return { ids: chosen.map(Number) };
  }
  if (limit === undefined) return {};
  const size = readCount('limit', limit, MAX_LIMIT);
  return { page: { limit: size, skip: (readCount('page', page, MAX_PAGE) - 1) * size } };
}

module.exports = { formatDate, fromStore, mayBeNull, readId, readSelection, validate, withCurrentLists };

