import logging
import os
import secrets

import app.config  # noqa: F401 (reads .env)

if not os.getenv("JWT_SECRET"):
    logging.warning("JWT_SECRET is not set. A random one is used, so everybody has to log in again after a restart.")

JWT_SECRET = os.getenv("JWT_SECRET") or secrets.token_hex(32)
ACCESS_TOKEN_SECONDS = 60 * 60
REFRESH_TOKEN_SECONDS = 7 * 24 * 60 * 60
RESET_TOKEN_SECONDS = 60 * 60
SESSIONS_PER_USER = 20
BCRYPT_COST = 10

