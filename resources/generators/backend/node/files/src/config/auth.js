const crypto = require('crypto');

if (!process.env.JWT_SECRET) console.warn('JWT_SECRET is not set. A random one is used, so everybody has to log in again after a restart.');

module.exports = {
  JWT_SECRET: crypto.createSecretKey(process.env.JWT_SECRET ? Buffer.from(process.env.JWT_SECRET) : crypto.randomBytes(32)),
  ACCESS_TOKEN_SECONDS: 60 * 60,
  REFRESH_TOKEN_SECONDS: 7 * 24 * 60 * 60,
  RESET_TOKEN_SECONDS: 60 * 60,
  SESSIONS_PER_USER: 20,
  BCRYPT_COST: 10,
};

