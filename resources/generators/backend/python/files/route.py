from fastapi import APIRouter, Depends

from app.models.<%entity.modelFile%> import storage
from app.records import Records
from app.responses import EmptyResponse, success
from app.schemas.<%entity.payloadFile%> import <%entity.name%>Response, <%entity.name%>Create, <%entity.name%>ListResponse, <%entity.name%>Update
from app.validation import Selection, values_of

router = APIRouter()
records = Records(storage)


@router.get("", response_model=<%entity.name%>ListResponse)
def list_records(selection: Selection = Depends()):
    return success(**records.list(selection))


@router.get("/{id}", response_model=<%entity.name%>Response)
def get_record(id: int):
    return success(records.get(id))


@router.post("", status_code=201, response_model=<%entity.name%>Response)
def create_record(body: <%entity.name%>Create):
    return success(records.create(values_of(body, storage)), 201)


@router.put("/{id}", response_model=<%entity.name%>Response)
def update_record(id: int, body: <%entity.name%>Update):
    return success(records.update(id, values_of(body, storage)))


@router.delete("/{id}", response_model=EmptyResponse)
def delete_record(id: int):
    records.remove(id)
    return success()

