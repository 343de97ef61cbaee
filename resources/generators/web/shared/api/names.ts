%% if family.isSvelte
import { fromApiObject } from './config';
%% elif family.isVue
import { fromApiObject } from '@/config/api';
%% else
import { fromApiObject } from '../config/api';
%% end
import client, { reasonOf } from './client';

/** What people call the records of an entity, by their ids. */
export type Names = Map<number, string>;

/** A record is called by this field, else by its number. */
export function namesOf(records: object[], field: string): Names {
  const nameOfRecord = (record: object) => (field !== 'id' && Reflect.get(record, field)) || `#${Reflect.get(record, 'id')}`;
  return new Map(records.map((record) => [Reflect.get(record, 'id'), String(nameOfRecord(record))]));
}

/** The ids that a reference or a list of them holds. */
export const idsOf = (reference: unknown) => [reference ?? []].flat() as number[];

/** A reference in words. What it leads to may be gone, or not here yet: then its number is known. */
export const nameOf = (names: Names | undefined, reference: unknown) =>
  idsOf(reference).map((id) => names?.get(id) ?? `#${id}`).join(', ') || '-';

const { compare } = new Intl.Collator(undefined, { numeric: true });

/** What can be chosen, in alphabetical order: the records whose names hold the text, and those that are chosen already. */
export function choicesOf(names: Names | undefined, text: string, chosen: number[]): [id: number, name: string][] {
  const found = [...(names ?? [])].filter(([id, name]) => !chosen.includes(id) && name.toLowerCase().includes(text.trim().toLowerCase()));
  return [...chosen.map((id): [number, string] => [id, nameOf(names, id)]), ...found].sort((a, b) => compare(a[1], b[1]));
}

// Of each entity, its words, the address and the field with the names.
const entities = new Map<string, string[]>([
%% for entity in entities
  ['<%entity.name%>', ['<%entity.label%>', '<%entity.endpoint%>', '<%entity.namingField%>']],
%% end
]);

/** "Failed to delete tool. Tool Drill can't be deleted: Loan #2 refers to it". The backend's words have only numbers. */
export async function explain(failure: string, error: unknown): Promise<string> {
  let reason = reasonOf(error);
  if (!reason) return failure;
  try {
    for (const [words, entity, id] of reason.matchAll(/([\p{L}\p{N}_]+) (\d+)/gu)) {
      const [label, endpoint, field] = entities.get(entity) ?? [];
      if (!endpoint) continue;
      const record = fromApiObject<object>((await client.get(`${endpoint}/${id}`)).data.data);
      reason = reason.replace(words, () => `${label} ${namesOf([record], field).get(Number(id))}`);
    }
  } catch {
    // The numbers have to do.
  }
  return `${failure}. ${reason}`;
}
