from fastapi import APIRouter, Depends

from app.answers import success
from app.auth import accounts, schemas
from app.auth.dependencies import require_admin
from app.validation import given

router = APIRouter(dependencies=[Depends(require_admin)])


@router.get("")
def list_users():
    return success([accounts.public_user(user) for user in accounts.users.list()])


@router.put("/{id}")
def update_user(id: int, body: schemas.AccountChange):
    return success(accounts.public_user(accounts.change(id, given(body))))


@router.delete("/{id}")
def delete_user(id: int):
    accounts.remove(id)
    return success()

