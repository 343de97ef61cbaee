// What people call the records, in place of their ids
import { api } from './client.js';
import { formatDate, isAbsent } from '../utils/formatters.js';

// Of each entity, its words, the address, the groups of fields that name a record, and the entity that lends it its names.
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

/** Records are called by the first group of fields. To those of the same name the next ones add what tells them apart, and at last their numbers, unless an empty group ends this. */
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

/** What these records are called. Without a text of its own, one is called like what it refers to: an order's item like its dish. */
async function namesIn({ groups, namesake }, records) {
  const lender = ENTITIES.get(namesake);
  if (!lender) return namesOf(records, groups);
  const lent = namesOf(await api.get(lender.path).catch(() => []), lender.groups);
  const field = groups[0][0];
  return namesOf(records.map((record) => ({ ...record, [field]: lent.get(record[field]) })), groups);
}

/** All, unless the service shows them to administrators only. */
const getAccounts = () => api.get(ACCOUNTS.path).catch(() => api.get('/auth/me').then((me) => [me]));

/** A page that shows references waits for this once. Without an answer it shows the ids. */
export async function loadNames(entities) {
  await Promise.all(
    entities.map(async (entity) => {
      const known = ENTITIES.get(entity) || ACCOUNTS;
      const records = await (known.path === ACCOUNTS.path ? getAccounts() : api.get(known.path)).catch(() => []);
      names.set(entity, await namesIn(known, records));
    }),
  );
}

/** The ids that a reference or a list of them holds. */
export const idsOf = (reference) => [].concat(reference === null || reference === undefined ? [] : reference);

/** A reference in words. The record may be gone: then its number is known. */
export const nameOf = (entity, reference) =>
  idsOf(reference).map((id) => names.get(entity).get(id) || `#${id}`).join(', ') || '-';

const { compare } = new Intl.Collator(undefined, { numeric: true });
// In lower case, "İzmir" holds a mark that nobody types.
const plain = (text) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().replace(/ı/g, 'i');

/** What can be chosen, in alphabetical order: the records whose names hold the text, with or without its accents, and those that are chosen already. */
export function choicesOf(entity, text, chosen) {
  const sought = plain(text.trim());
  const found = Array.from(names.get(entity)).filter(([id, name]) => !chosen.includes(id) && plain(name).includes(sought));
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
    const found = await namesIn(entity, [record]);
    words[i] = words[i].replace(/\d+/, (id) => found.get(record.id) || `#${id}`);
  }
  return words.join(' ');
}
