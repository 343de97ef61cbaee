const { users, findByEmail } = require('../auth/accounts');

const ADMIN = {
  email: '<%admin.email|js%>',
  username: '<%admin.username|js%>',
  passwordHash: '<%admin.passwordHash%>',
  role: 'admin',
};

/** Makes the first account. Once there is an administrator, one that was deleted or renamed doesn't come back. */
async function seedAdmin() {
  if ((await users.findAll('role', 'admin')).length > 0 || (await findByEmail(ADMIN.email))) return;
  await users.create(ADMIN);
}

module.exports = { seedAdmin };

