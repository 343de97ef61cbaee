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

/** Returns the record in the response to a request that saved `data`. Tells the user if the server ignored some fields. */
export function savedRecord(data, record, labels) {
%% if backend.need
  if (!record || Object.keys(record).length < 2) return record; // some servers return only the id
%% end
  // The response contains every field that the server knows, even if it's empty.
  const known = Object.keys(record);
  const ignored = Object.keys(data).filter((name) => isAnyFilled(data[name]) && !known.includes(fromApiFieldName(toApiFieldName(name))));
  const unsaved = ignored.map((name) => labels[name]).join(', ');
%% if backend.need
  if (unsaved) alert(`Everything is saved except ${unsaved}. The server doesn't store that yet.`);
%% else
  if (unsaved) alert(`Everything is saved except ${unsaved}. Restart the server, then enter the rest again.`);
%% end
  return record;
}

/** Whether the server keeps what others have changed in a list. For that, it needs the list as the user saw it. */
%% if backend.need
const mergesLists = false;
%% else
const mergesLists = true;
%% end

/** Adds the changed lists as they were in the record that the user saw. */
export function withShownLists(changes, shown) {
  const lists = Object.fromEntries(Object.entries(shown).filter(([name]) => Array.isArray(changes[name])));
  return mergesLists ? Object.assign({ $previous: lists }, changes) : changes;
}
