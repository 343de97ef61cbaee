const { ensure } = require('../auth/accounts');
const { verify } = require('../auth/sessions');

/** Lets only requests with a valid access token pass, and sets `req.user` and `req.sessionId`. */
async function authenticate(req, res, next) {
  const [, token] = /^Bearer (.+)$/i.exec(req.get('Authorization') ?? '') ?? [];
  ensure(token, 'An access token is required', 401);
  ({ user: req.user, session: req.sessionId } = await verify(token, 'access'));
  next();
}

/** Stands behind `authenticate`. */
function requireAdmin(req, res, next) {
  ensure(req.user.role === 'admin', 'Only an administrator may do this', 403);
  next();
}

module.exports = { authenticate, requireAdmin };

