"""Manages sessions and password reset links.

An account's `refresh_token` field contains a JSON object. It maps the id of each session to the hash of its refresh
token.
"""
import json
import logging
import secrets
from datetime import datetime, timedelta, timezone

from app.auth import config
from app.auth.accounts import find_by_email, password_values, public_user, turn, users
from app.auth.mail import send_reset_link
from app.auth.utils import claims_of, hash_token, sign, verify_password
from app.responses import ensure
from app.storage import format_date, now

INVALID_TOKEN = "The token is invalid or has expired"


def sessions_of(user):
    return json.loads(user["refresh_token"] or "{}")


def verify(token, type):
    """Returns the user and session that a token belongs to. The type is "access" or "refresh"."""
    claims = claims_of(token)
    found = claims.get("type") == type and users.find_all("id", int(claims["sub"]))
    ensure(found and claims["sid"] in sessions_of(found[0]), INVALID_TOKEN, 401)
    return found[0], claims["sid"]


def store_session(user, session, refresh_token):
    """Stores the hash of the session's new refresh token. If there's no token, the session ends."""
    sessions = [entry for entry in sessions_of(user).items() if entry[0] != session]
    if refresh_token:
        sessions.append((session, hash_token(refresh_token)))
    users.update(user["id"], {"refresh_token": json.dumps(dict(sessions[-config.SESSIONS_PER_USER :]))})


def issue_tokens(user, session):
    refresh_token = sign(user, session, "refresh", config.REFRESH_TOKEN_SECONDS)
    store_session(user, session, refresh_token)
    access_token = sign(user, session, "access", config.ACCESS_TOKEN_SECONDS)
    return {"accessToken": access_token, "refreshToken": refresh_token, "user": public_user(user)}


def login(email, password):
    checked_hash = (find_by_email(email) or {}).get("password_hash")
    matches = verify_password(password, checked_hash)
    with turn:
        user = matches and find_by_email(email)  # the password may have changed in the meantime
        ensure(user and user["password_hash"] == checked_hash, "Invalid email or password", 401)
        return issue_tokens(user, secrets.token_urlsafe(12))


def refresh(refresh_token):
    with turn:
        user, session = verify(refresh_token, "refresh")
        ensure(sessions_of(user)[session] == hash_token(refresh_token), INVALID_TOKEN, 401)
        return issue_tokens(user, session)


def logout(id, session):
    with turn:
        store_session(users.get(id), session, None)


def offer_reset(email):
    """Runs after the response has been sent, so errors are only logged."""
    token = secrets.token_urlsafe(32)
    expiry = format_date(datetime.now(timezone.utc) + timedelta(seconds=config.RESET_TOKEN_SECONDS))
    try:
        with turn:
            user = find_by_email(email)
            if not user:
                return
            users.update(user["id"], {"reset_token": hash_token(token), "reset_token_expiry": expiry})
        send_reset_link(user["email"], token)
    except Exception as error:
        logging.error("Couldn't send a password reset link: %s", error)


def reset_password(token, password):
    values = password_values(password)
    with turn:
        found = users.find_all("reset_token", hash_token(token))
        ensure(found and found[0]["reset_token_expiry"] > now(), INVALID_TOKEN)
        users.update(found[0]["id"], values)

