from fastapi import APIRouter, Depends

from app.auth import accounts, schemas
from app.responses import EmptyResponse, success
%% if app.refersToAccounts
from app.auth.dependencies import authenticate, is_admin, require_admin
%% else
from app.auth.dependencies import require_admin
%% end
from app.validation import Selection, given

router = APIRouter()
for_admin = [Depends(require_admin)]


def listed(selection, shown):
    users = accounts.users.list(selection)
    return success(**{**users, "data": [shown(user) for user in users["data"]]})


%% if app.refersToAccounts
@router.get("", response_model=schemas.AccountListResponse)
def list_users(caller=Depends(authenticate), selection: Selection = Depends()):
    """Everyone needs the names to choose a person, but only administrators can see the other fields."""
    return listed(selection, accounts.public_user if is_admin(caller) else accounts.name_of_user)
%% else
@router.get("", response_model=schemas.AccountListResponse, dependencies=for_admin)
def list_users(selection: Selection = Depends()):
    return listed(selection, accounts.public_user)
%% end


@router.put("/{id}", response_model=schemas.AccountResponse, dependencies=for_admin)
def update_user(id: int, body: schemas.AccountChange):
    return success(accounts.public_user(accounts.change(id, given(body))))


@router.delete("/{id}", response_model=EmptyResponse, dependencies=for_admin)
def delete_user(id: int):
    accounts.remove(id)
    return success()

