// What people call the records, in place of their ids
import { api } from './client.js';

// Of each entity, its words, the address and the field that names a record.
const ENTITIES = new Map([
%% for entity in entities
  ['<%entity.name%>', { label: '<%entity.label%>', path: '<%entity.endpoint%>', field: '<%entity.namingField%>' }],
%% end
]);
const ACCOUNTS = { path: '/users', field: 'username' };

const names = new Map();

const nameIn = (record, field) => String((field !== 'id' && record[field]) || `#${record.id}`);

/** Only administrators see all accounts. */
const getAccounts = () => api.get(ACCOUNTS.path).catch(() => api.get('/auth/me').then((me) => [me]));

/** A page that shows references waits for this once. Without an answer it shows the ids. */
export async function loadNames(entities) {
  await Promise.all(
    entities.map(async (entity) => {
      const { path, field } = ENTITIES.get(entity) || ACCOUNTS;
      const records = await (path === ACCOUNTS.path ? getAccounts() : api.get(path)).catch(() => []);
      names.set(entity, new Map(records.map((record) => [record.id, nameIn(record, field)])));
    }),
  );
}

/** The ids that a reference or a list of them holds. */
export const idsOf = (reference) => [].concat(reference === null || reference === undefined ? [] : reference);

/** A reference in words. The record may be gone: then its number is known. */
export const nameOf = (entity, reference) =>
  idsOf(reference).map((id) => names.get(entity).get(id) || `#${id}`).join(', ') || '-';

const { compare } = new Intl.Collator(undefined, { numeric: true });

/** What can be chosen, in alphabetical order: the records whose names hold the text, and those that are chosen already. */
export function choicesOf(entity, text, chosen) {
  const sought = text.trim().toLowerCase();
  const found = Array.from(names.get(entity)).filter(([id, name]) => !chosen.includes(id) && name.toLowerCase().includes(sought));
  return chosen.map((id) => [id, nameOf(entity, id)]).concat(found).sort((a, b) => compare(a[1], b[1]));
}

/** "Loan Drill refers to it": the backend's words have only ids. */
export async function withNames(message) {
  const words = message.split(' ');
  for (let i = 1; i < words.length; i += 1) {
    const entity = /^\d+\W*$/.test(words[i]) && ENTITIES.get(words[i - 1]);
    const record = entity && (await api.get(`${entity.path}/${parseInt(words[i], 10)}`).catch(() => null));
    if (!record) continue;
    words[i - 1] = entity.label;
    words[i] = words[i].replace(/\d+/, () => nameIn(record, entity.field));
  }
  return words.join(' ');
}
