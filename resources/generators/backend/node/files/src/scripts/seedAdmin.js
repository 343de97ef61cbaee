const { users, findByEmail } = require('../auth/accounts');

const ADMIN = {
  email: '<%admin.email|js%>',
  username: '<%admin.username|js%>',
  // Before you publish this code, change the password in the app, because anyone who has this hash can try to crack it.
  passwordHash: '<%admin.passwordHash%>',
  role: 'admin',
};

/** Creates the first administrator unless one already exists. */
async function seedAdmin() {
  const admins = await users.findAll('role', 'admin');
%% for hash in admin.replacedHashes
  // If an administrator still has the password from an earlier version of this code, replace it.
  for (const { id, passwordHash } of admins) {
    if (passwordHash === '<%hash%>') await users.update(id, { passwordHash: ADMIN.passwordHash, refreshToken: null });
  }
%% end
  if (admins.length > 0 || (await findByEmail(ADMIN.email))) return;
  await users.create(ADMIN);
}

module.exports = { seedAdmin };

