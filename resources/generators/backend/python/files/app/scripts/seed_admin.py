from app.auth.accounts import find_by_email, users

ADMIN = {
    "email": "<%admin.email|python%>",
    "username": "<%admin.username|python%>",
    "password_hash": "<%admin.passwordHash%>",
    "role": "admin",
}


def seed_admin():
    """Makes the first account. Once there is an administrator, one that was deleted or renamed doesn't come back."""
    admins = users.find_all("role", "admin")
%% for hash in admin.replacedHashes
    # The password of an earlier order, which nobody has changed since, gives way to the new one.
    for admin in admins:
        if admin["password_hash"] == "<%hash%>":
            users.update(admin["id"], {"password_hash": ADMIN["password_hash"], "refresh_token": None})
%% end
    if not admins and not find_by_email(ADMIN["email"]):
        users.create(ADMIN)

