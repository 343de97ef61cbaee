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

function decoded(text: string): Stored[] {
  return JSON.parse(text, (_, value) =>
    value !== null && typeof value === 'object' && '$date' in value ? new Date(value.$date ?? NaN) : value,
  );
}

/** All records of one kind. They are in memory while the app runs, and each change is stored at once. */
export class Records<T extends Stored> {
  private items: readonly T[] = [];

  constructor(private readonly name: string) {
    kinds.push(this as unknown as Records<Stored>);
  }

  /** Reads what was stored earlier. The app does it once, before the first screen is shown. */
  static async load(): Promise<void> {
    for (const kind of kinds) {
      kind.items = decoded((await AsyncStorage.getItem(kind.name)) ?? '[]');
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
