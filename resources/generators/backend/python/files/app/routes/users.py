from fastapi import APIRouter, Depends

from app.answers import Done, success
from app.auth import accounts, schemas
from app.auth.dependencies import require_admin
from app.validation import given

router = APIRouter(dependencies=[Depends(require_admin)])


@router.get("", response_model=schemas.AccountListAnswer)
def list_users():
    return success([accounts.public_user(user) for user in accounts.users.list()])


@router.put("/{id}", response_model=schemas.AccountAnswer)
def update_user(id: int, body: schemas.AccountChange):
    return success(accounts.public_user(accounts.change(id, given(body))))


@router.delete("/{id}", response_model=Done)
def delete_user(id: int):
    accounts.remove(id)
    return success()

