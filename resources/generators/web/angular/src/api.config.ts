/**
 * The naming convention for fields in the API:
 * - snake_case (Python): order_number
 * - camelCase (Go, Java, Node.js): orderNumber
 * - lowercase: ordernumber
 */
export type NamingConvention = 'snake_case' | 'camelCase' | 'lowercase';

export const BACKEND_NAMING_CONVENTION: NamingConvention = '<%backend.naming%>';

function camelToSnake(key: string): string {
%% for irregular in backend.irregularNames
  if (key === '<%irregular.name%>') return '<%irregular.key%>';
%% end
  return key.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`).replace(/^_/, '');
}

function camelToLower(key: string): string {
  return key.toLowerCase();
}

function snakeToCamel(key: string): string {
%% for irregular in backend.irregularNames
  if (key === '<%irregular.key%>') return '<%irregular.name%>';
%% end
  return key.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());
}

/** Lowercase keys can't be converted back, because they don't show where words begin. */
function lowerToCamel(key: string): string {
  return key;
}

function renameKeys(obj: object, rename: (key: string) => string): object {
  const isNested = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date);
  return Object.fromEntries(Object.entries(obj).map(([key, value]) => [rename(key), isNested(value) ? renameKeys(value, rename) : value]));
}

/** Converts keys to the format of the API. Blank text becomes null. */
export function toBackendKeys(obj: object): object {
  const isBlank = (value: unknown) => typeof value === 'string' && !value.trim();
  const values = Object.fromEntries(Object.entries(obj).map(([key, value]) => [key, isBlank(value) ? null : value]));
  if (BACKEND_NAMING_CONVENTION === 'camelCase') return values;
  return renameKeys(values, BACKEND_NAMING_CONVENTION === 'snake_case' ? camelToSnake : camelToLower);
}

export function toFrontendKeys<T>(obj: object): T {
  if (BACKEND_NAMING_CONVENTION === 'camelCase') return obj as T;
  return renameKeys(obj, BACKEND_NAMING_CONVENTION === 'snake_case' ? snakeToCamel : lowerToCamel) as T;
}

export function toFrontendArray<T>(arr: object[]): T[] {
  return arr.map((item) => toFrontendKeys<T>(item));
}

export function toBackendArray(arr: object[]): object[] {
  return arr.map(toBackendKeys);
}

%% include shared/config/records.inc
