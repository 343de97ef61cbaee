from typing import Literal, Optional

from pydantic import StrictStr

from app.validation import Body


class Login(Body):
    email: StrictStr
    password: StrictStr


class Refresh(Body):
    refreshToken: StrictStr


class ForgotPassword(Body):
    email: StrictStr


class ResetPassword(Body):
    token: StrictStr
    password: StrictStr


class Registration(Body):
    email: StrictStr
    username: StrictStr
    password: StrictStr
    role: Optional[Literal["admin", "user"]] = None


class AccountChange(Body):
    email: Optional[StrictStr] = None
    username: Optional[StrictStr] = None
    password: Optional[StrictStr] = None
    role: Optional[Literal["admin", "user"]] = None

