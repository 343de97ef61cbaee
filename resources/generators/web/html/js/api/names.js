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

/** Returns display names for these records. A record without text fields gets the name of the record it refers to: an order item is shown as its dish. */
async function namesIn({ groups, namesake }, records) {
  const lender = ENTITIES.get(namesake);
  if (!lender) return namesOf(records, groups);
  const lent = namesOf(await api.get(lender.path).catch(() => []), lender.groups);
  const field = groups[0][0];
  return namesOf(records.map((record) => ({ ...record, [field]: lent.get(record[field]) })), groups);
}

/** Returns all accounts, or only the user's own if the others are visible only to administrators. */
const getAccounts = () => api.get(ACCOUNTS.path).catch(() => api.get('/auth/me').then((me) => [me]));

/** Loads the names of these entities. If that fails, pages show ids instead. */
export async function loadNames(entities) {
  await Promise.all(
    entities.map(async (entity) => {
      const known = ENTITIES.get(entity) || ACCOUNTS;
      const records = await (known.path === ACCOUNTS.path ? getAccounts() : api.get(known.path)).catch(() => []);
      names.set(entity, await namesIn(known, records));
    }),
  );
}

/** Returns the ids in a reference or a list of references. */
export const idsOf = (reference) => [].concat(reference === null || reference === undefined ? [] : reference);

/** Returns the names of the records in a reference. A deleted record is shown as "#3". */
export const nameOf = (entity, reference) =>
  idsOf(reference).map((id) => names.get(entity).get(id) || `#${id}`).join(', ') || '-';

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
