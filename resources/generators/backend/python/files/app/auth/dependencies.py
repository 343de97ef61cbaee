from typing import NamedTuple

from fastapi import Depends
from fastapi.security import HTTPBearer

from app.auth.sessions import verify
from app.responses import ensure


class Caller(NamedTuple):
    user: dict
    session: str


def authenticate(bearer=Depends(HTTPBearer(auto_error=False))):
    """Rejects requests without a valid access token."""
    ensure(bearer, "An access token is required", 401)
    return Caller(*verify(bearer.credentials, "access"))


def is_admin(caller):
    return caller.user["role"] == "admin"


async def require_admin(caller=Depends(authenticate)):
    ensure(is_admin(caller), "Only administrators can do this", 403)

