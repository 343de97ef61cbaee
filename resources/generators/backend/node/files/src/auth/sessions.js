// Manages sessions and password reset links. An account's `refreshToken` field contains a JSON object, which
// maps the id of each session to the hash of its refresh token.
const crypto = require('crypto');
const jwt = require('jsonwebtoken');
const config = require('../config/auth');
const { formatDate } = require('../utils/validation');
const { users, inTurn, ensure, publicUser, passwordValues, findByEmail, findByPassword } = require('./accounts');
const { sendResetLink } = require('./mail');

const INVALID_TOKEN = 'The token is invalid or has expired';

const randomText = (bytes) => crypto.randomBytes(bytes).toString('base64url');
const hashOf = (token) => crypto.createHash('sha256').update(token).digest('hex');
const sessionsOf = (user) => JSON.parse(user.refreshToken ?? '{}');

function sign(user, session, type, seconds) {
  return jwt.sign({ sub: String(user.id), sid: session, type, jti: randomText(12) }, config.JWT_SECRET, { expiresIn: seconds });
}

function claimsOf(token) {
  try {
    return jwt.verify(token, config.JWT_SECRET, { algorithms: ['HS256'] });
  } catch {
    return {};
  }
}

/** Returns the user and session that a token belongs to. The type is 'access' or 'refresh'. */
async function verify(token, type) {
  const claims = claimsOf(token);
  const [user] = claims.type === type ? await users.findAll('id', Number(claims.sub)) : [];
  ensure(user && Object.hasOwn(sessionsOf(user), claims.sid), INVALID_TOKEN, 401);
  return { user, session: claims.sid };
}

/** Stores the hash of the session's new refresh token. If there's no token, the session ends. */
function storeSession(user, session, refreshToken) {
  const sessions = Object.entries(sessionsOf(user)).filter(([other]) => other !== session);
  if (refreshToken) sessions.push([session, hashOf(refreshToken)]);
  return users.update(user.id, { refreshToken: JSON.stringify(Object.fromEntries(sessions.slice(-config.SESSIONS_PER_USER))) });
}

async function issueTokens(user, session) {
  const refreshToken = sign(user, session, 'refresh', config.REFRESH_TOKEN_SECONDS);
  await storeSession(user, session, refreshToken);
  return { accessToken: sign(user, session, 'access', config.ACCESS_TOKEN_SECONDS), refreshToken, user: publicUser(user) };
}

async function login(email, password) {
  const checked = await findByPassword(email, password);
  return inTurn(async () => {
    const user = checked && (await findByEmail(email)); // the password may have changed in the meantime
    ensure(user && user.passwordHash === checked.passwordHash, 'Invalid email or password', 401);
    return issueTokens(user, randomText(12));
  });
}

function refresh(refreshToken) {
  return inTurn(async () => {
    const { user, session } = await verify(refreshToken, 'refresh');
    ensure(sessionsOf(user)[session] === hashOf(refreshToken), INVALID_TOKEN, 401);
    return issueTokens(user, session);
  });
}

function logout(id, session) {
  return inTurn(async () => storeSession(await users.get(id), session));
}

async function offerReset(email) {
  const token = randomText(32);
  const resetTokenExpiry = formatDate(new Date(Date.now() + 1000 * config.RESET_TOKEN_SECONDS));
  const user = await inTurn(async () => {
    const found = await findByEmail(email);
    return found && users.update(found.id, { resetToken: hashOf(token), resetTokenExpiry });
  });
  if (user) await sendResetLink(user.email, token);
}

async function resetPassword(token, password) {
  const values = await passwordValues(password);
  await inTurn(async () => {
    const [user] = await users.findAll('resetToken', hashOf(token));
    ensure(user && user.resetTokenExpiry > formatDate(new Date()), INVALID_TOKEN);
    await users.update(user.id, values);
  });
}

module.exports = { verify, login, refresh, logout, offerReset, resetPassword };

