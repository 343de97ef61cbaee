import AsyncStorage from '@react-native-async-storage/async-storage';
import { toDate, toDateText } from './numbers';

type Stored = { id: string };

const kinds: Records<Stored>[] = [];

/** Changes if the phone moves to another time zone. Some zones differ only in winter or only in summer. */
const timeZone = () => [0, 6].map(month => new Date(2026, month).getTimezoneOffset()).join();

/** Formats a date without its time zone. Otherwise, December 31 would be December 30 in another country. */
function withoutTimeZone(date: Date): string | null {
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return Number.isNaN(local.getTime()) ? null : local.toISOString().slice(0, -1);
}

/** Serializes items to JSON. Dates are marked, because they would otherwise become strings. */
function encoded(items: readonly Stored[]): string {
  return JSON.stringify(items, function (this: Record<string, unknown>, key, value) {
    const original = this[key];
    return original instanceof Date ? { $date: withoutTimeZone(original) } : value;
  });
}

/** Parses items from JSON. Invalid dates become null. Earlier versions of the app stored dates in UTC, with a "Z". */
function decoded(text: string): Stored[] {
  return JSON.parse(text, (_, value) =>
    value !== null && typeof value === 'object' && '$date' in value ? value.$date && new Date(value.$date) : value,
  );
}

const kindOf = (value: unknown) => Object.prototype.toString.call(value);

/** Returns an item's first text field, which is usually its name. */
const nameOf = (item: object) => Object.entries(item).find(([key, value]) => key !== 'id' && typeof value === 'string')?.[1];

/** Converts a value from an earlier version of the app to the field's current type. Returns undefined if that's impossible. */
function fitting(value: unknown, example: unknown, names: Map<unknown, string>): unknown {
  if (typeof example === 'string' && names.has(value)) return names.get(value) || undefined; // the id of another item
  if (example === null || kindOf(value) === kindOf(example)) return value;
  if (typeof example === 'string') return value instanceof Date ? toDateText(value) : typeof value === 'object' ? undefined : String(value);
  const text = typeof value === 'string' ? value.trim() : '';
  if (typeof example === 'number') return /^-?\d+([.,]\d+)?$/.test(text) ? Number(text.replace(',', '.')) : undefined;
  if (example instanceof Date) return toDate(text) ?? (isNaN(Date.parse(text)) ? undefined : new Date(text));
  return undefined;
}

type Completion<T> = ((stored?: Partial<T>) => T) & { examples?: object };

/** All records of one type. They're kept in memory while the app runs, and every change is saved immediately. */
export class Records<T extends Stored> {
  private items: readonly T[] = [];
  private text = '[]';
  private zone = timeZone();

  /** `complete` fills in fields that are missing from records of an earlier version of the app. */
  constructor(
    private readonly name: string,
    private readonly complete: Completion<T> = stored => stored as T,
  ) {
    kinds.push(this as unknown as Records<Stored>);
  }

  /** Loads the stored records. Call this once, before showing the first screen. */
  static async load(): Promise<void> {
    const texts: string[] = [];
    for (const kind of kinds) texts.push((await AsyncStorage.getItem(kind.name)) ?? '[]');
    const stored = texts.map(decoded);
    const names = new Map(stored.flat().map(item => [item.id as unknown, nameOf(item) ?? '']));
    for (const [index, kind] of kinds.entries()) {
      const items = stored[index].map(item => kind.completed(item, names));
      // Back up data that no longer fits, because the next change would overwrite it.
      const isWhole = stored[index].every((item, at) => Object.entries(item).every(([key, value]) => value === null || key in items[at]));
      if (!isWhole) await AsyncStorage.setItem(`${kind.name} until ${new Date().toISOString()}`, texts[index]);
      // Save the defaults as well. Otherwise, a default date would change every day.
      kind.store(items.map(item => kind.complete(item)));
    }
  }

  /** Converts each field to its current type, and leaves out empty ones. */
  private completed(stored: T, names: Map<unknown, string>): Partial<T> {
    const examples = (this.complete.examples ?? {}) as Record<string, unknown>;
    const fields = Object.entries(stored)
      .map(([key, value]) => [key, value !== null && key in examples ? fitting(value, examples[key], names) : value])
      .filter(([, value]) => value !== null && value !== undefined);
    return Object.fromEntries(fields);
  }

  /** In another time zone, the same day starts at another time, so dates are parsed again. */
  private current(): readonly T[] {
    if (this.zone !== timeZone()) {
      this.zone = timeZone();
      this.items = decoded(this.text) as unknown as T[];
    }
    return this.items;
  }

  /** Returns a new array each time, so that React notices changes. */
  getAll(): T[] {
    return [...this.current()];
  }

  find(id?: string): T | undefined {
    return this.current().find(item => item.id === id) ?? this.named(id);
  }

  /** In an earlier version of the app, a reference may have been plain text. It's shown as an item with that name. */
  private named(text?: string): T | undefined {
    const name = Object.entries(this.complete.examples ?? {}).find(([, example]) => example === '')?.[0];
    const isId = !text || /^\d{13}-/.test(text);
    return isId || !name ? undefined : this.complete({ id: text, [name]: text } as unknown as Partial<T>);
  }

  /** Adds an item, or replaces the one with the same id. */
  save(item: T): void {
    const items = this.current();
    const isNew = !items.some(other => other.id === item.id);
    this.store(isNew ? [...items, item] : items.map(other => (other.id === item.id ? item : other)));
  }

  delete(id: string): void {
    this.store(this.current().filter(item => item.id !== id));
  }

  private store(items: readonly T[]): void {
    this.items = items;
    this.text = encoded(items);
    AsyncStorage.setItem(this.name, this.text).catch(error => console.error(`Can't save ${this.name}`, error));
  }
}
