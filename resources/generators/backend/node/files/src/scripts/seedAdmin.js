const { users, findByEmail } = require('../auth/accounts');

const ADMIN = {
  email: '<%admin.email|js%>',
  username: '<%admin.username|js%>',
  passwordHash: '<%admin.passwordHash%>',
  role: 'admin',
};

/** Makes the first account. Once there is an administrator, one that was deleted or renamed doesn't come back. */
async function seedAdmin() {
  const admins = await users.findAll('role', 'admin');
%% for hash in admin.replacedHashes
  // The password of an earlier order, which nobody has changed since, gives way to the new one.
  for (const { id, passwordHash } of admins) {
    if (passwordHash === '<%hash%>') await users.update(id, { passwordHash: ADMIN.passwordHash, refreshToken: null });
  }
%% end
  if (admins.length > 0 || (await findByEmail(ADMIN.email))) return;
  await users.create(ADMIN);
}

module.exports = { seedAdmin };

