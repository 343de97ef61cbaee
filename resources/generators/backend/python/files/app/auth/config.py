import logging
import os
import secrets

%% if database.setting
from app.config import ROOT

SECRET_FILE = ROOT / "data/jwt-secret"
%% else
from app.config import DATABASE_PATH

SECRET_FILE = DATABASE_PATH.with_name("jwt-secret")
%% end


def read_secret():
    """Returns the secret that signs the tokens.

    It's stored in a file, so that people stay logged in when the server restarts.
    """
    secret = secrets.token_hex(32)
    try:
        if SECRET_FILE.exists() and (stored := SECRET_FILE.read_text()):
            return stored
        SECRET_FILE.parent.mkdir(parents=True, exist_ok=True)
        SECRET_FILE.touch(mode=0o600)
        SECRET_FILE.write_text(secret)
    except OSError as error:
        logging.warning("Everyone will have to log in again after a restart, because the secret can't be stored: %s", error)
    return secret


JWT_SECRET = os.getenv("JWT_SECRET") or read_secret()
ACCESS_TOKEN_SECONDS = 60 * 60
REFRESH_TOKEN_SECONDS = 7 * 24 * 60 * 60
RESET_TOKEN_SECONDS = 60 * 60
SESSIONS_PER_USER = 20
BCRYPT_COST = 10

