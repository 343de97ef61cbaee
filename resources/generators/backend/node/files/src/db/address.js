const ADDRESS = /^([\w+]+:\/\/)(?:([^:]*?)(:.*)?@)?([^@]+)$/;

const encode = (text) => text.replace(/%[0-9a-f]{2}|[^]/giu, (part) => (part.length === 3 ? part : encodeURIComponent(part)));

/** Returns the URL of the database. Its password can be percent-encoded, but it doesn't have to be. */
function databaseUrl() {
  const match = ADDRESS.exec(process.env.<%database.setting%> ?? '');
  if (!match) throw new Error('Set <%database.setting%> to the address of the database, as in .env.example');
  const [, scheme, user, password, place] = match;
  if (user === undefined) return scheme + place;
  return `${scheme}${encode(user)}${password ? `:${encode(password.slice(1))}` : ''}@${place}`;
}

module.exports = { databaseUrl };

