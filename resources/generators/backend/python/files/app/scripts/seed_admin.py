from app.auth.accounts import find_by_email, users

ADMIN = {
    "email": "<%admin.email|python%>",
    "username": "<%admin.username|python%>",
    # Before you publish this code, change the password in the app, because anyone who has this hash can try to crack it.
    "password_hash": "<%admin.passwordHash%>",
    "role": "admin",
}


def seed_admin():
    """Creates the first administrator unless one already exists."""
    admins = users.find_all("role", "admin")
%% for hash in admin.replacedHashes
    # If an administrator still has the password from an earlier version of this code, replace it.
    for admin in admins:
        if admin["password_hash"] == "<%hash%>":
            users.update(admin["id"], {"password_hash": ADMIN["password_hash"], "refresh_token": None})
%% end
    if not admins and not find_by_email(ADMIN["email"]):
        users.create(ADMIN)

