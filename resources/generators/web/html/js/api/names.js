// Names to show instead of ids
import { api } from './client.js';
import { formatDate, isAbsent } from '../utils/formatters.js';

// For each entity: its label, its path in the API, the groups of fields that name a record, and the entity whose names it uses instead, if any.
const ENTITIES = new Map([
%% for entity in entities
  ['<%entity.name%>', { label: '<%entity.label%>', path: '<%entity.endpoint%>', groups: [<%entity.namingFields%>], namesake: '<%entity.namesake%>' }],
%% end
]);
const ACCOUNTS = { path: '/users', groups: [['username']] };

const names = new Map();

function textOf(record, field) {
  const value = isAbsent(record[field]) ? '' : record[field];
  if (field === 'id') return `#${value}`;
  if (typeof value === 'number') return value.toLocaleString(undefined, { useGrouping: false });
  return /^\d{4}-\d\d-\d\dT/.test(value) ? formatDate(value) : value;
}

/**
 * Names records after the first group of fields. If several records get the same name, the next groups are added, and
 * finally the id. If a group is empty, records may have the same name.
 */
function namesOf(records, groups) {
  const found = new Map();
  for (const fields of groups.concat([['id']])) {
    if (!fields.length) break;
    const namesakes = new Map();
    for (const record of records) {
      const name = found.get(record.id) || '';
      if (!namesakes.has(name)) namesakes.set(name, []);
      namesakes.get(name).push(record);
    }
    for (const [name, alike] of namesakes) {
      if (name && alike.length === 1) continue;
      const longer = alike.map((record) => {
        const text = fields.map((field) => textOf(record, field)).filter(Boolean).join(' ');
        return name ? `${name} ${text.replace(/^(.{30}).{2,}$/su, '$1…')}`.trim() : text;
      });
      if (name && new Set(longer).size === 1) continue;
      alike.forEach((record, i) => found.set(record.id, longer[i]));
    }
  }
  return found;
}

/** Returns the ids of the records that a field refers to, or only the first ones of each list. */
const idsIn = (records, field, limit) => Array.from(new Set([].concat(...records.map((record) => idsOf(record[field]).slice(0, limit)))));

/** Loads the records with these ids. Without ids, or if the address would be too long, loads all records. */
async function readRecords(path, ids) {
  if (ids && !ids.length) return [];
  return api.get(ids && ids.length <= 500 ? `${path}?ids=${ids}` : path);
}

/** Returns display names for these records. A record without text fields gets the name of the record it refers to: an order item is shown as its dish. */
async function namesIn({ groups, namesake }, records) {
  const lender = ENTITIES.get(namesake);
  if (!lender) return namesOf(records, groups);
  const field = groups[0][0];
  const lent = namesOf(await readRecords(lender.path, idsIn(records, field)).catch(() => []), lender.groups);
  return namesOf(records.map((record) => ({ ...record, [field]: lent.get(record[field]) })), groups);
}

/** Returns the names of the records with these ids, or of all records. If that fails, pages show ids instead. */
async function readNames(entity, ids) {
  const known = ENTITIES.get(entity) || ACCOUNTS;
  const records = readRecords(known.path, ids);
  // Accounts may be visible only to administrators. Other users see only their own name.
  const visible = known === ACCOUNTS ? records.catch(() => api.get('/auth/me').then((me) => [me])) : records;
  return namesIn(known, await visible.catch(() => []));
}

/** Loads the names of all records of these entities. */
export async function loadNames(entities) {
  await Promise.all(Array.from(new Set(entities), async (entity) => names.set(entity, await readNames(entity))));
}

/**
 * Loads the names of the records that these refer to. `references` contains the entity for each field. In a table, set the `limit` of
 * names from each list, and pass it to `nameOf`, too.
 */
export async function loadNamesFor(records, references, limit) {
  await Promise.all(
    Object.entries(references).map(async ([field, entity]) => {
      const found = await readNames(entity, idsIn(records, field, limit));
      names.set(entity, new Map([...(names.get(entity) || []), ...found]));
    }),
  );
}

/** Returns the ids in a reference or a list of references. */
export const idsOf = (reference) => [].concat(reference === null || reference === undefined ? [] : reference);

/** Returns the names of the records in a reference. A deleted record is shown as "#3". */
export function nameOf(entity, reference, limit = Infinity) {
  const ids = idsOf(reference);
  const shown = ids.slice(0, limit).map((id) => names.get(entity).get(id) || `#${id}`);
  if (ids.length > limit) shown.push(`and ${ids.length - limit} more`);
  return shown.join(', ') || '-';
}

const { compare } = new Intl.Collator(undefined, { numeric: true });
// In lowercase, "İzmir" contains a combining dot that nobody types.
const plain = (text) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().replace(/ı/g, 'i');

/** Returns the choices in alphabetical order: all selected records, and those whose names contain the text. Accents don't matter. */
export function choicesOf(entity, text, chosen) {
  const sought = plain(text.trim());
  const found = Array.from(names.get(entity)).filter(([id, name]) => !chosen.includes(id) && plain(name).includes(sought));
  return chosen.map((id) => [id, nameOf(entity, id)]).concat(found).sort((a, b) => compare(a[1], b[1]));
}

/** Replaces ids in the server's error messages with names: "Loan 2 refers to it" becomes "Loan Drill refers to it". */
export async function withNames(message) {
  const words = message.split(' ');
  for (let i = 1; i < words.length; i += 1) {
    const entity = /^\d+\W*$/.test(words[i]) && ENTITIES.get(words[i - 1]);
    const record = entity && (await api.get(`${entity.path}/${parseInt(words[i], 10)}`).catch(() => null));
    if (!record) continue;
    words[i - 1] = entity.label;
    const found = await namesIn(entity, [record]);
    words[i] = words[i].replace(/\d+/, (id) => found.get(record.id) || `#${id}`);
  }
  return words.join(' ');
}
