"""Passwords and tokens."""
import hashlib
import secrets
import time

import bcrypt
import jwt

from app.auth.config import BCRYPT_COST, JWT_SECRET
from app.responses import ensure

PASSWORD_BYTES = 72  # bcrypt ignores any further bytes
UNKNOWN_USER_HASH = bcrypt.gensalt(BCRYPT_COST).decode() + "." * 31


def hash_password(password):
    ensure(password, "password is required")
    ensure(len(password.encode()) <= PASSWORD_BYTES, f"password can't be longer than {PASSWORD_BYTES} bytes")
    return bcrypt.hashpw(password.encode(), bcrypt.gensalt(BCRYPT_COST)).decode()


def verify_password(password, password_hash):
    """Always takes the same amount of time, so that attackers can't tell which email addresses have an account."""
    fits = len(password.encode()) <= PASSWORD_BYTES
    return fits and bcrypt.checkpw(password.encode(), (password_hash or UNKNOWN_USER_HASH).encode())


def hash_token(token):
    return hashlib.sha256(token.encode()).hexdigest()


def sign(user, session, type, seconds):
    claims = {"sub": str(user["id"]), "sid": session, "type": type, "jti": secrets.token_urlsafe(12)}
    return jwt.encode({**claims, "exp": int(time.time()) + seconds}, JWT_SECRET, algorithm="HS256")


def claims_of(token):
    """Returns the contents of a token, or an empty dictionary if it's invalid or has expired."""
    try:
        return jwt.decode(token, JWT_SECRET, algorithms=["HS256"])
    except jwt.InvalidTokenError:
        return {}

