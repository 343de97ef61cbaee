/**
 * The naming convention for fields in the API:
 * - "lowercase": ordernumber
 * - "camelCase" (Go, Java, Node.js): orderNumber
 * - "snake_case" (Python): order_number
 *
 * If you use another server, change `jsonNamingConvention` below.
 */
export type JSONNamingConvention = 'lowercase' | 'camelCase' | 'snake_case';

export const jsonNamingConvention: JSONNamingConvention = '<%backend.naming%>';

/** Converts a field name to the format of the API. */
export function toApiFieldName(fieldName: string): string {
  switch (jsonNamingConvention) {
    case 'lowercase':
      return fieldName.toLowerCase();
    case 'snake_case':
%% for irregular in backend.irregularNames
      if (fieldName === '<%irregular.name%>') return '<%irregular.key%>';
%% end
      return fieldName.replace(/([A-Z])/g, '_$1').toLowerCase().replace(/^_/, '');
    default:
      return fieldName;
  }
}

/** Converts a field name from the API to camelCase. */
export function fromApiFieldName(fieldName: string): string {
  switch (jsonNamingConvention) {
    case 'snake_case':
%% for irregular in backend.irregularNames
      if (fieldName === '<%irregular.key%>') return '<%irregular.name%>';
%% end
      return fieldName.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());
    default:
      // camelCase needs no conversion, and lowercase names don't show where words begin.
      return fieldName;
  }
}

/** Converts an object's keys to the format of the API. Blank text becomes null. */
export function toApiObject(obj: object): Record<string, unknown> {
  const isBlank = (value: unknown) => typeof value === 'string' && !value.trim();
  return Object.fromEntries(Object.entries(obj).map(([key, value]) => [toApiFieldName(key), isBlank(value) ? null : value]));
}

/** Converts the keys of an object from the API to camelCase. */
export function fromApiObject<T>(obj: object): T {
  return Object.fromEntries(Object.entries(obj).map(([key, value]) => [fromApiFieldName(key), value])) as T;
}

%% include records.inc
