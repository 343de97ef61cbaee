// Converts numbers and dates to and from the text in a text field

function decimalSeparator(): string {
  return (1.5).toLocaleString().replace(/\d/g, '') || '.';
}

/** Formats a number with the user's decimal separator: 1250.5 or 1250,5. */
export function toText(value?: number): string {
  return value === undefined || !Number.isFinite(value) ? '' : String(value).replace('.', decimalSeparator());
}

/** Parses a number, with or without thousands separators. Returns undefined if the text isn't a number. */
export function toNumber(text: string): number | undefined {
  const separator = decimalSeparator();
  const betweenThousands = new RegExp(`(?<!^0)[${separator === ',' ? '.' : ','}\\s'](?=\\d{3}(\\D|$))`, 'g');
  const plain = text.trim().replace(betweenThousands, '').replace(separator, '.').replace(',', '.');
  const value = Number(plain);
  return plain === '' || Number.isNaN(value) ? undefined : value;
}

/** Formats a date as 2026-12-31. */
export function toDateText(date?: Date): string {
  if (!date || Number.isNaN(date.getTime())) return '';
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0')).join('-');
}

/** Parses a date like 2026-12-31 in the user's time zone, unlike `new Date(text)`, which uses UTC. Returns undefined if invalid. */
export function toDate(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})-(\d\d?)-(\d\d?)$/.exec(text.trim())?.map(Number) ?? [];
  const date = new Date(year, month - 1, day);
  return date.getMonth() === month - 1 ? date : undefined;
}
