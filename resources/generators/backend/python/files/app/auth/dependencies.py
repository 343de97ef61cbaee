from typing import NamedTuple

from fastapi import Depends
from fastapi.security import HTTPBearer

from app.answers import ensure
from app.auth.sessions import verify


class Caller(NamedTuple):
    user: dict
    session: str


def authenticate(bearer=Depends(HTTPBearer(auto_error=False))):
    """Lets only requests with a valid access token pass."""
    ensure(bearer, "An access token is required", 401)
    return Caller(*verify(bearer.credentials, "access"))


async def require_admin(caller=Depends(authenticate)):
    ensure(caller.user["role"] == "admin", "Only an administrator may do this", 403)

