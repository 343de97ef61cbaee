/**
 * API Configuration
 *
 * The frontend's field names must follow the backend's JSON naming:
 * - "lowercase": ordernumber, customerid
 * - "camelCase" (Go, Java, Node.js): orderNumber, customerId
 * - "snake_case" (Python): order_number, customer_id
 *
 * Update `jsonNamingConvention` after a change of backend.
 */
export type JSONNamingConvention = 'lowercase' | 'camelCase' | 'snake_case';

// Current backend naming convention - change this if you swap backends
export const jsonNamingConvention: JSONNamingConvention = '<%backend.naming%>';

/** Convert a camelCase field name to the backend's expected format */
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

/** Convert an API response field name to camelCase for frontend use */
export function fromApiFieldName(fieldName: string): string {
  switch (jsonNamingConvention) {
    case 'snake_case':
%% for irregular in backend.irregularNames
      if (fieldName === '<%irregular.key%>') return '<%irregular.name%>';
%% end
      return fieldName.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());
    default:
      // Lower-case names can't be converted back: the frontend uses the same lower-case names.
      return fieldName;
  }
}

/** Transform an object's keys to API format. A text of blanks alone is none. */
export function toApiObject(obj: object): Record<string, unknown> {
  const isBlank = (value: unknown) => typeof value === 'string' && !value.trim();
  return Object.fromEntries(Object.entries(obj).map(([key, value]) => [toApiFieldName(key), isBlank(value) ? null : value]));
}

/** Transform an API response object's keys to frontend format */
export function fromApiObject<T>(obj: object): T {
  return Object.fromEntries(Object.entries(obj).map(([key, value]) => [fromApiFieldName(key), value])) as T;
}
