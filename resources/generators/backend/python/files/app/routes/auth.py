import os

from fastapi import APIRouter, BackgroundTasks, Depends

from app.auth import accounts, schemas, sessions
from app.auth.dependencies import authenticate, require_admin
from app.responses import EmptyResponse, ensure, success
from app.validation import given

router = APIRouter()


@router.post("/login", response_model=schemas.SessionResponse)
def login(body: schemas.Login):
    return success(sessions.login(**given(body)))


@router.post("/refresh", response_model=schemas.SessionResponse)
def refresh(body: schemas.Refresh):
    return success(sessions.refresh(given(body)["refreshToken"]))


@router.post("/logout", response_model=EmptyResponse)
def logout(caller=Depends(authenticate)):
    sessions.logout(caller.user["id"], caller.session)
    return success()


@router.get("/me", response_model=schemas.AccountResponse)
def me(caller=Depends(authenticate)):
    return success(accounts.public_user(caller.user))


@router.post("/register", status_code=201, response_model=schemas.AccountResponse, dependencies=[Depends(require_admin)])
def register(body: schemas.Registration):
    return success(accounts.public_user(accounts.register(given(body))), 201)


@router.post("/forgot-password", response_model=EmptyResponse)
def forgot_password(body: schemas.ForgotPassword, afterwards: BackgroundTasks):
    ensure(os.getenv("SMTP_HOST"), "This server can't send email. Ask an administrator for a new password", 409)
    # Responds before looking up the account, so that attackers can't tell which email addresses have one.
    afterwards.add_task(sessions.offer_reset, **given(body))
    return success()


@router.post("/reset-password", response_model=EmptyResponse)
def reset_password(body: schemas.ResetPassword):
    sessions.reset_password(**given(body))
    return success()

