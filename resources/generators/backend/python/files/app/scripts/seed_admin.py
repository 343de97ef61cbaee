from app.auth.accounts import find_by_email, users

ADMIN = {
    "email": "<%admin.email|python%>",
    "username": "<%admin.username|python%>",
    "password_hash": "<%admin.passwordHash%>",
    "role": "admin",
}


def seed_admin():
    """Makes the first account. Once there is an administrator, one that was deleted or renamed doesn't come back."""
    if not users.find_all("role", "admin") and not find_by_email(ADMIN["email"]):
        users.create(ADMIN)

