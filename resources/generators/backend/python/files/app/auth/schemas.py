from typing import Literal, Optional

from pydantic import BaseModel, StrictStr

from app.responses import ApiListResponse, ApiResponse
from app.validation import Body


class Account(BaseModel):
    """An account in a response."""

    id: int
    email: str
    username: str
    role: Literal["admin", "user"]
    createdAt: str


class Session(BaseModel):
    accessToken: str
    refreshToken: str
    user: Account


class AccountResponse(ApiResponse):
    data: Account


%% if app.refersToAccounts
class ListedAccount(BaseModel):
    """People who aren't administrators get only the id and the username."""

    id: int
    username: str
    email: Optional[str] = None
    role: Optional[Literal["admin", "user"]] = None
    createdAt: Optional[str] = None


class AccountListResponse(ApiListResponse):
    data: list[ListedAccount]
%% else
class AccountListResponse(ApiListResponse):
    data: list[Account]
%% end


class SessionResponse(ApiResponse):
    data: Session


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

