"""Manages the accounts. Responses must never contain more of an account than `public_user` returns."""
import re
import threading

from app.auth.utils import hash_password
from app.models.user import storage
from app.records import Records
from app.responses import ensure

users = Records(storage)

# Serializes account updates, so that each token works only once and there's always an administrator.
turn = threading.Lock()


def public_user(user):
    return {key: user[key] for key in ("id", "email", "username", "role")} | {"createdAt": user["created_at"]}

%% if app.refersToAccounts

def name_of_user(user):
    return {key: user[key] for key in ("id", "username")}

%% end

def find_by_email(email):
    return next(iter(users.find_all("email", email.strip().lower())), None)


def password_values(password):
    """Returns the values that set a password. They also end all sessions and invalidate password reset links."""
    return {"password_hash": hash_password(password), "refresh_token": None, "reset_token": None, "reset_token_expiry": None}


def read_account(given):
    values = {}
    if "email" in given:
        email = values["email"] = (given["email"] or "").strip().lower()
        ensure(len(email) <= <%app.maxLength.email%> and re.fullmatch(r"[^\s@]+@[^\s@]+", email), "email must be an email address")
    if "username" in given:
        username = values["username"] = given["username"] or ""
        ensure(username.strip() and len(username) <= <%app.maxLength.username%>, "username must have 1 to <%app.maxLength.username%> characters")
    if given.get("role"):
        values["role"] = given["role"]
    return values


def ensure_another_admin(id):
    ensure([admin["id"] for admin in users.find_all("role", "admin")] != [id], "The last administrator can't be removed", 409)


def register(given):
    values = {"role": "user"} | read_account(given) | password_values(given["password"])
    with turn:
        ensure(not find_by_email(values["email"]), "This email address is already taken", 409)
        return users.create(values)


def change(id, given):
    values = read_account(given) | (password_values(given["password"]) if given.get("password") else {})
    with turn:
        user = users.get(id)
        if values.get("email", user["email"]) != user["email"]:
            ensure(not find_by_email(values["email"]), "This email address is already taken", 409)
            values["reset_token"] = None  # invalidates password reset links sent to the old address
        if values.get("role") == "user":
            ensure_another_admin(id)
        return users.update(id, values)


def remove(id):
    with turn:
        ensure_another_admin(id)
        users.remove(id)

