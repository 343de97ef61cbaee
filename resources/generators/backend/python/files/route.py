from fastapi import APIRouter

from app.answers import success
from app.models.<%entity.modelFile%> import storage
from app.records import Records
from app.schemas.<%entity.payloadFile%> import <%entity.name%>Create, <%entity.name%>Update
from app.validation import values_of

router = APIRouter()
records = Records(storage)


@router.get("")
def list_records():
    return success(records.list())


@router.get("/{id}")
def get_record(id: int):
    return success(records.get(id))


@router.post("", status_code=201)
def create_record(body: <%entity.name%>Create):
    return success(records.create(values_of(body, storage)), 201)


@router.put("/{id}")
def update_record(id: int, body: <%entity.name%>Update):
    return success(records.update(id, values_of(body, storage)))


@router.delete("/{id}")
def delete_record(id: int):
    records.remove(id)
    return success()

