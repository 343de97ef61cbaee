import AsyncStorage from '@react-native-async-storage/async-storage';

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

/** Parses items from JSON. Invalid dates become null. */
function decoded(text: string): Stored[] {
  return JSON.parse(text, (_, value) =>
    value !== null && typeof value === 'object' && '$date' in value ? value.$date && new Date(value.$date) : value,
  );
}

/** Leaves out empty fields, so that they get their default values. */
const withoutEmptyFields = (item: Stored) => Object.fromEntries(Object.entries(item).filter(([, value]) => value !== null));

/** All records of one type. They're kept in memory while the app runs, and every change is saved immediately. */
export class Records<T extends Stored> {
  private items: readonly T[] = [];
  private text = '[]';
  private zone = timeZone();

  /** `complete` fills in fields that are missing from records of an earlier version of the app. */
  constructor(
    private readonly name: string,
    private readonly complete: (stored?: Partial<T>) => T = stored => stored as T,
  ) {
    kinds.push(this as unknown as Records<Stored>);
  }

  /** Loads the stored records. Call this once, before showing the first screen. */
  static async load(): Promise<void> {
    for (const kind of kinds) {
      const items = decoded((await AsyncStorage.getItem(kind.name)) ?? '[]');
      // Save the defaults as well. Otherwise, a default date would change every day.
      kind.store(items.map(item => kind.complete(withoutEmptyFields(item))));
    }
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
    return this.current().find(item => item.id === id);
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
