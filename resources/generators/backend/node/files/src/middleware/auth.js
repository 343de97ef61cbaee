const { ensure } = require('../auth/accounts');
const { verify } = require('../auth/sessions');

/** Rejects requests without a valid access token. Sets `req.user` and `req.sessionId`. */
async function authenticate(req, res, next) {
  const [, token] = /^Bearer (.+)$/i.exec(req.get('Authorization') ?? '') ?? [];
  ensure(token, 'An access token is required', 401);
  ({ user: req.user, session: req.sessionId } = await verify(token, 'access'));
  next();
}

/** Use this middleware after `authenticate`. */
function requireAdmin(req, res, next) {
  ensure(req.user.role === 'admin', 'Only administrators can do this', 403);
  next();
}

module.exports = { authenticate, requireAdmin };

