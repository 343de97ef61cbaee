// Formats values for the browser's locale
const DAY = { year: 'numeric', month: 'short', day: 'numeric' };
// Reuse the formatters, because creating one is slow.
const dayFormat = new Intl.DateTimeFormat(undefined, DAY);
const timeFormat = new Intl.DateTimeFormat(undefined, Object.assign({ hour: 'numeric', minute: '2-digit' }, DAY));
const numberFormat = new Intl.NumberFormat();
const yearFormat = new Intl.NumberFormat(undefined, { useGrouping: false });
const moneyFormat = new Intl.NumberFormat(undefined, { minimumFractionDigits: 2 });
const ENTITIES = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const isAbsent = (value) => value === null || value === undefined;

function formatWith(format, value) {
  const date = new Date(value);
  return !value || isNaN(date) ? '-' : format.format(date);
}

/** To prevent XSS, use this for every value that you insert into HTML, including quoted attributes. */
export const escapeHtml = (value) => (isAbsent(value) ? '' : String(value).replace(/[&<>"']/g, (mark) => ENTITIES[mark]));

export const formatDate = (date) => formatWith(dayFormat, date);
export const formatDateTime = (date) => formatWith(timeFormat, date);
export const formatBoolean = (value) => (isAbsent(value) ? '-' : value ? 'Yes' : 'No');
export const formatNumber = (num) => (isAbsent(num) || isNaN(num) ? '-' : (num < 10000 ? yearFormat : numberFormat).format(num));
export const formatMoney = (amount) => (isAbsent(amount) || isNaN(amount) ? '-' : moneyFormat.format(amount));

/** Formats any other value. A list becomes "1, 2, 3". */
export const formatValue = (value) => (isAbsent(value) ? '-' : Array.isArray(value) ? value.join(', ') || '-' : value);

export function formatCurrency(amount, currency = 'USD') {
  return isAbsent(amount) ? '-' : new Intl.NumberFormat(undefined, { style: 'currency', currency }).format(amount);
}

export function truncate(str, length = 50) {
  if (!str) return '';
  return str.length <= length ? str : `${str.slice(0, length).trim()}...`;
}

export const capitalize = (str) => (str ? str.charAt(0).toUpperCase() + str.slice(1) : '');
