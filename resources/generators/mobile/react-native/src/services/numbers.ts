//
// numbers.ts
// Numbers in text fields, in the user's own notation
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
