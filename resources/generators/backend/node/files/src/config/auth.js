const crypto = require('crypto');
const fs = require('fs');
const path = require('path');

%% if database.sqlite
const DATA_FOLDER = path.dirname(path.resolve(__dirname, '..', '..', process.env.DATABASE_PATH || 'data/database.sqlite'));
%% else
const DATA_FOLDER = path.join(__dirname, '..', '..', 'data');
%% end
const SECRET_FILE = path.join(DATA_FOLDER, 'jwt-secret');

/**
 * Returns the secret that signs the tokens. It's stored in a file, so that people stay logged in when the server
 * restarts.
 */
function readSecret() {
  const secret = crypto.randomBytes(32).toString('hex');
  try {
    const stored = fs.existsSync(SECRET_FILE) && fs.readFileSync(SECRET_FILE, 'utf8');
    if (stored) return stored;
    fs.mkdirSync(DATA_FOLDER, { recursive: true });
    fs.writeFileSync(SECRET_FILE, secret, { mode: 0o600 });
  } catch (error) {
    console.warn(`Everyone will have to log in again after a restart, because the secret can't be stored: ${error.message}`);
  }
  return secret;
}

module.exports = {
  JWT_SECRET: crypto.createSecretKey(Buffer.from(process.env.JWT_SECRET || readSecret())),
  ACCESS_TOKEN_SECONDS: 60 * 60,
  REFRESH_TOKEN_SECONDS: 7 * 24 * 60 * 60,
  RESET_TOKEN_SECONDS: 60 * 60,
  SESSIONS_PER_USER: 20,
  BCRYPT_COST: 10,
};

