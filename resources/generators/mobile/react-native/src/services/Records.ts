//
// Records.ts
// Keeps what the user enters on the device
//
import AsyncStorage from '@react-native-async-storage/async-storage';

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

/** The record without null, and without the fields in which an earlier version of the app kept another type. */
function fitting(stored: object, usual: object): object {
  const kindOf = (value: unknown) => Object.prototype.toString.call(value);
  const isFitting = ([key, value]: [string, unknown]) =>
    value !== null && (!(key in usual) || kindOf(value) === kindOf((usual as Record<string, unknown>)[key]));
  return Object.fromEntries(Object.entries(stored).filter(isFitting));
}

/** All records of one kind. They are in memory while the app runs, and each change is stored at once. */
export class Records<T extends Stored> {
  private items: readonly T[] = [];

  /** `complete` adds what a record lacks that an earlier version of the app has stored. */
  constructor(
    private readonly name: string,
    private readonly complete: (stored?: Partial<T>) => T = stored => stored as T,
  ) {
    kinds.push(this as unknown as Records<Stored>);
  }

  /** Reads what was stored earlier. The app does it once, before the first screen is shown. */
  static async load(): Promise<void> {
    for (const kind of kinds) {
      const stored = decoded((await AsyncStorage.getItem(kind.name)) ?? '[]');
      // What was filled in is stored, too: tomorrow it would be another day
      kind.store(stored.map(item => kind.complete(fitting(item, kind.complete({})))));
    }
  }

  /** A new array each time, so that a list shows what has changed. */
  getAll(): T[] {
    return [...this.items];
  }

  find(id?: string): T | undefined {
    return this.items.find(item => item.id === id);
  }

  /** Adds the item, or replaces the one with its id. */
  save(item: T): void {
    const isNew = this.find(item.id) === undefined;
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
