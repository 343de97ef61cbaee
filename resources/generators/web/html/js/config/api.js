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
