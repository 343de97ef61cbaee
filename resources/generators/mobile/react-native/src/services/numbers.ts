//
// numbers.ts
// Numbers and days in text fields: numbers in the user's own notation, days as 2026-12-31
//

function decimalSeparator(): string {
  return (1.5).toLocaleString().replace(/\d/g, '') || '.';
}

/** 1250.5, or 1250,5 where people write it so. */
export function toText(value?: number): string {
  return value === undefined || !Number.isFinite(value) ? '' : String(value).replace('.', decimalSeparator());
}

/** The number that was typed, perhaps as 1,250; undefined when it is none. */
export function toNumber(text: string): number | undefined {
  const separator = decimalSeparator();
  const betweenThousands = new RegExp(`(?<!^0)[${separator === ',' ? '.' : ','}\\s'](?=\\d{3}(\\D|$))`, 'g');
  const plain = text.trim().replace(betweenThousands, '').replace(separator, '.').replace(',', '.');
  const value = Number(plain);
  return plain === '' || Number.isNaN(value) ? undefined : value;
}

export function toDateText(date?: Date): string {
  if (!date || Number.isNaN(date.getTime())) return '';
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0')).join('-');
}

/** The day that was typed, where the user is; undefined when it is none. `new Date(text)` means midnight in London. */
export function toDate(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})-(\d\d?)-(\d\d?)$/.exec(text.trim())?.map(Number) ?? [];
  const date = new Date(year, month - 1, day);
  return date.getMonth() === month - 1 ? date : undefined;
}
