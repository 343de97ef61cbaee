/**
 * The naming convention for fields in the API:
 * - 'camelCase' for Go/Java/Node.js (orderNumber)
 * - 'snake_case' for Python (order_number)
 * - 'lowercase' (ordernumber)
 */
export const jsonNamingConvention = '<%backend.naming%>';

export function toApiFieldName(fieldName) {
  if (jsonNamingConvention !== 'snake_case') return jsonNamingConvention === 'lowercase' ? fieldName.toLowerCase() : fieldName;
%% for irregular in backend.irregularNames
  if (fieldName === '<%irregular.name%>') return '<%irregular.key%>';
%% end
  return fieldName.replace(/([A-Z])/g, '_$1').toLowerCase().replace(/^_/, '');
}

/** Lowercase names can't be converted back, because they don't show where words begin. */
export function fromApiFieldName(fieldName) {
  if (jsonNamingConvention !== 'snake_case') return fieldName;
%% for irregular in backend.irregularNames
  if (fieldName === '<%irregular.key%>') return '<%irregular.name%>';
%% end
  return fieldName.replace(/_([a-z])/g, (_, letter) => letter.toUpperCase());
}

function renameKeys(value, rename) {
  if (value === null || typeof value !== 'object') return value;
  if (Array.isArray(value)) return value.map((item) => renameKeys(item, rename));
  const renamed = {};
  for (const key of Object.keys(value)) renamed[rename(key)] = renameKeys(value[key], rename);
  return renamed;
}

export const toApiObject = (obj) => renameKeys(obj, toApiFieldName);
export const fromApiObject = (obj) => renameKeys(obj, fromApiFieldName);

/** Returns false if all the values are empty, like those of an input that nobody has filled in. */
export const isAnyFilled = (...values) => [].concat(...values).some((value) => value || value === 0);

/** Returns the record in the response to a request that saved `data`. Throws an error if the server ignored some fields. */
export function savedRecord(data, record, labels) {
%% if backend.need
  if (!record || Object.keys(record).length < 2) return record; // some servers return only the id
%% end
  // The response contains every field that the server knows, even if it's empty.
  const isUnsaved = (name) => {
    const key = fromApiFieldName(toApiFieldName(name));
    // If the field was a number when the server was started, "007" has become 7.
    if (typeof data[name] === 'string' && typeof record[key] === 'number') return data[name] !== String(record[key]);
    return isAnyFilled(data[name]) && !Object.keys(record).includes(key);
  };
  const unsaved = Object.keys(data).filter((name) => name !== '$previous' && isUnsaved(name)).map((name) => labels[name]);
  if (!unsaved.length) return record;
%% if backend.need
  const error = new Error(`Everything is saved except ${unsaved.join(', ')}. The server doesn't store that yet.`);
%% else
  const error = new Error(`Everything is saved except ${unsaved.join(', ')}. Restart the server, then save again.`);
%% end
  throw Object.assign(error, { record });
}

/** Applies the user's changes in lists to the current lists, because someone else may have changed them, too. */
export function withCurrentLists(changes, shown, current) {
  const merged = Object.assign({}, changes);
%% if backend.need
%% else
  merged.$previous = {}; // lets the server merge the lists again, because they may change before they're saved
%% end
  for (const name of Object.keys(changes).filter((key) => Array.isArray(changes[key]))) {
    const [chosen, before, now] = [changes, shown, current].map((record) => record[name] || []);
    const isRemoved = (id) => before.includes(id) && !chosen.includes(id);
    merged[name] = now.filter((id) => !isRemoved(id)).concat(chosen.filter((id) => !before.includes(id) && !now.includes(id)));
%% if backend.need
%% else
    merged.$previous[name] = now;
%% end
  }
  return merged;
}
