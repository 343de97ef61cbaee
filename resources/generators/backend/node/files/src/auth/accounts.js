// Manages the accounts. Responses must never contain more of an account than `publicUser` returns.
const bcrypt = require('bcrypt');
const { BCRYPT_COST } = require('../config/auth');
const { Records } = require('../db/records');
const { HttpError } = require('../middleware/errorHandler');
const { storage } = require('../models/User');
const { validate } = require('../utils/validation');

const TEXT = { type: 'string', required: true };
const ACCOUNT = { email: TEXT, username: TEXT, password: { type: 'string' }, role: { type: 'string' } };
const PASSWORD_BYTES = 72; // bcrypt ignores any further bytes
const UNKNOWN_USER_HASH = `${bcrypt.genSaltSync(BCRYPT_COST)}${'.'.repeat(31)}`;

const users = new Records(storage);
let lastChange = Promise.resolve();

/** Serializes account updates, so that each token works only once and there's always an administrator. */
function inTurn(change) {
  const result = lastChange.then(change);
  lastChange = result.catch(() => {});
  return result;
}

const publicUser = ({ id, email, username, role, createdAt }) => ({ id, email, username, role, createdAt });
const normalEmail = (email) => email.trim().toLowerCase();
const findByEmail = async (email) => (await users.findAll('email', normalEmail(email)))[0];

function ensure(condition, message, status = 400) {
  if (!condition) throw new HttpError(status, message);
}

/**
 * Returns the values that set a password. They also end all sessions and invalidate password reset links.
 */
async function passwordValues(password) {
  ensure(password, 'password is required');
  ensure(Buffer.byteLength(password) <= PASSWORD_BYTES, `password can't be longer than ${PASSWORD_BYTES} bytes`);
  return { passwordHash: await bcrypt.hash(password, BCRYPT_COST), refreshToken: null, resetToken: null, resetTokenExpiry: null };
}

/** Always takes the same amount of time, so that attackers can't tell which email addresses have an account. */
async function findByPassword(email, password) {
  const user = await findByEmail(email);
  const matches = await bcrypt.compare(password, user?.passwordHash ?? UNKNOWN_USER_HASH);
  return matches && Buffer.byteLength(password) <= PASSWORD_BYTES ? user : undefined;
}

async function readAccount(body, isUpdate) {
  const { password, role, ...values } = validate(ACCOUNT, body, isUpdate);
  if ('email' in values) {
    values.email = normalEmail(values.email);
    ensure(values.email.length <= <%app.maxLength.email%> && /^[^\s@]+@[^\s@]+$/.test(values.email), 'email must be an email address');
  }
  if ('username' in values) ensure(values.username.trim() && values.username.length <= <%app.maxLength.username%>, 'username must have 1 to <%app.maxLength.username%> characters');
  if (role) ensure(['admin', 'user'].includes(role), 'role must be "admin" or "user"');
  return { ...values, ...(role && { role }), ...((password || !isUpdate) && (await passwordValues(password))) };
}

async function ensureEmailIsFree(email, id) {
  const owner = email && (await findByEmail(email));
  ensure(!owner || owner.id === id, 'This email address is already taken', 409);
}

async function ensureAnotherAdmin(id) {
  const admins = await users.findAll('role', 'admin');
  ensure(admins.length !== 1 || admins[0].id !== id, "The last administrator can't be removed", 409);
}

async function register(body) {
  const values = await readAccount(body, false);
  return inTurn(async () => {
    await ensureEmailIsFree(values.email);
    return users.create({ role: 'user', ...values });
  });
}

async function change(id, body) {
  const values = await readAccount(body, true);
  return inTurn(async () => {
    const user = await users.get(id);
    await ensureEmailIsFree(values.email, id);
    if (values.role === 'user') await ensureAnotherAdmin(id);
    // Invalidate password reset links sent to the old address.
    if (values.email && values.email !== user.email) values.resetToken = null;
    return users.update(id, values);
  });
}

function remove(id) {
  return inTurn(async () => {
    await ensureAnotherAdmin(id);
    await users.remove(id);
  });
}

module.exports = { TEXT, users, inTurn, ensure, publicUser, passwordValues, findByEmail, findByPassword, register, change, remove };

