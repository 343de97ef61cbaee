//
// Records.ts
// Keeps what the user enters on the device
//
import AsyncStorage from '@react-native-async-storage/async-storage';
import { toDate, toDateText } from './numbers';

type Stored = { id: string };

const kinds: Records<Stored>[] = [];

/** Plain JSON would turn a date into a string. */
function encoded(items: readonly Stored[]): string {
  return JSON.stringify(items, function (this: Record<string, unknown>, key, value) {
    return this[key] instanceof Date ? { $date: value } : value;
  });
}

/** Where something was stored that was no date, there is null. */
function decoded(text: string): Stored[] {
  return JSON.parse(text, (_, value) =>
    value !== null && typeof value === 'object' && '$date' in value ? value.$date && new Date(value.$date) : value,
  );
}

const kindOf = (value: unknown) => Object.prototype.toString.call(value);

/** The text by which people tell an item apart. */
const nameOf = (item: object) => Object.entries(item).find(([key, value]) => key !== 'id' && typeof value === 'string')?.[1];

/** What an earlier version of the app has kept, as the field takes it now; undefined when it doesn't. */
function fitting(value: unknown, example: unknown, names: Map<unknown, string>): unknown {
  if (typeof example === 'string' && names.has(value)) return names.get(value) || undefined; // it referred to that item
  if (example === null || kindOf(value) === kindOf(example)) return value;
  if (typeof example === 'string') return value instanceof Date ? toDateText(value) : typeof value === 'object' ? undefined : String(value);
  const text = typeof value === 'string' ? value.trim() : '';
  if (typeof example === 'number') return /^-?\d+([.,]\d+)?$/.test(text) ? Number(text.replace(',', '.')) : undefined;
  if (example instanceof Date) return toDate(text) ?? (isNaN(Date.parse(text)) ? undefined : new Date(text));
  return undefined;
}

type Completion<T> = ((stored?: Partial<T>) => T) & { examples?: object };

/** All records of one kind. They are in memory while the app runs, and each change is stored at once. */
export class Records<T extends Stored> {
  private items: readonly T[] = [];

  /** `complete` adds what a record lacks that an earlier version of the app has stored. */
  constructor(
    private readonly name: string,
    private readonly complete: Completion<T> = stored => stored as T,
  ) {
    kinds.push(this as unknown as Records<Stored>);
  }

  /** Reads what was stored earlier. The app does it once, before the first screen is shown. */
  static async load(): Promise<void> {
    const texts: string[] = [];
    for (const kind of kinds) texts.push((await AsyncStorage.getItem(kind.name)) ?? '[]');
    const stored = texts.map(decoded);
    const names = new Map(stored.flat().map(item => [item.id as unknown, nameOf(item) ?? '']));
    for (const [index, kind] of kinds.entries()) {
      const items = stored[index].map(item => kind.completed(item, names));
      // What no longer fits is kept aside, since the next change writes over it
      const isWhole = stored[index].every((item, at) => Object.entries(item).every(([key, value]) => value === null || key in items[at]));
      if (!isWhole) await AsyncStorage.setItem(`${kind.name} until ${new Date().toISOString()}`, texts[index]);
      // What was filled in is stored, too: tomorrow it would be another day
      kind.store(items.map(item => kind.complete(item)));
    }
  }

  /** The record without null, and with what an earlier version has kept in each field as that takes it now. */
  private completed(stored: T, names: Map<unknown, string>): Partial<T> {
    const examples = (this.complete.examples ?? {}) as Record<string, unknown>;
    const fields = Object.entries(stored)
      .map(([key, value]) => [key, value !== null && key in examples ? fitting(value, examples[key], names) : value])
      .filter(([, value]) => value !== null && value !== undefined);
    return Object.fromEntries(fields);
  }

  /** A new array each time, so that a list shows what has changed. */
  getAll(): T[] {
    return [...this.items];
  }

  find(id?: string): T | undefined {
    return this.items.find(item => item.id === id) ?? this.named(id);
  }

  /** Where a text stood before it was the id of an item, it is shown as that item's name until another is chosen. */
  private named(text?: string): T | undefined {
    const name = Object.entries(this.complete.examples ?? {}).find(([, example]) => example === '')?.[0];
    const isId = !text || /^\d{13}-/.test(text);
    return isId || !name ? undefined : this.complete({ id: text, [name]: text } as unknown as Partial<T>);
  }

  /** Adds the item, or replaces the one with its id. */
  save(item: T): void {
    const isNew = !this.items.some(other => other.id === item.id);
    this.store(isNew ? [...this.items, item] : this.items.map(other => (other.id === item.id ? item : other)));
  }

  delete(id: string): void {
    this.store(this.items.filter(item => item.id !== id));
  }

  private store(items: readonly T[]): void {
    this.items = items;
    AsyncStorage.setItem(this.name, encoded(items)).catch(error => console.error(`${this.name} wasn't stored`, error));
  }
}
