"""Types and validators for requests. They work with Pydantic 1 and 2."""
import math
import re
from datetime import datetime
from typing import Annotated, Optional

import pydantic
from fastapi import Query
from pydantic import BaseModel, StrictFloat, StrictInt, StrictStr

from app.responses import ensure
from app.storage import format_date, is_id, plain_number


def to_float(value):
    return float(value) if type(value) is int and abs(value) < 1e300 else value


if hasattr(BaseModel, "model_dump"):
    Number = Annotated[StrictFloat, pydantic.BeforeValidator(to_float)]  # strict types reject whole numbers
else:

    class Number(StrictFloat):
        @classmethod
        def __get_validators__(cls):
            yield to_float
            yield from super().__get_validators__()


Text = StrictStr
Date = StrictStr  # Pydantic's date types accept numbers, and reject dates without a time
Ids = list[StrictInt]

DATE = re.compile(r"(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d)?)(?:\.\d+)?(Z|([+-]\d\d):?(\d\d))?)?")
UNSTORABLE = re.compile("[\0\ud800-\udfff]")


class Body(BaseModel):
    @classmethod
    def validate(cls, value):
        ensure(isinstance(value, dict), "The body must be a JSON object")  # Pydantic 1 accepts an empty list as an empty object
        return super().validate(value)


class ListUpdate(Body):
    """An update that can contain lists.

    With the lists as they were before the client changed them, changes that others have made in the meantime aren't lost.
    """

    previous_: Optional[dict[str, list[StrictInt]]] = pydantic.Field(None, alias="$previous")


class Selection:
    """Which records of a list a request asks for: those with certain ids, a page, or all."""

    def __init__(
        self,
        limit: Optional[int] = Query(None, ge=1, le=1000, description="Returns a page with up to this many records, newest first"),
        page: int = Query(1, ge=1, le=1_000_000, description="The number of the page"),
        ids: Optional[str] = Query(None, description="Returns only the records with these ids, such as 3,7,9"),
    ):
        chosen = [] if ids is None else ids.split(",")
        are_ids = all(re.fullmatch("[0-9]{1,15}", id) for id in chosen)
        ensure(are_ids and len(chosen) <= 1000, "ids must be up to 1000 numbers, such as 3,7,9")
        self.ids = [int(id) for id in chosen]
        self.limit = 0 if chosen else limit or 0
        self.skip = (page - 1) * self.limit


def read_date(text):
    match = DATE.fullmatch(text)
    if not match:
        return None
    day, time, zone, hours, minutes = match.groups()
    offset = f"{hours or '+00'}:{minutes or '00'}" if zone else ""
    return format_date(datetime.fromisoformat(f"{day}T{time or '00:00'}{offset}"))


# Validators for what Pydantic's types don't cover. They return the value to store, or None if it's invalid.
READERS = {
    "date": ("a date such as 2024-12-12", read_date),
    "number": ("a number", lambda number: plain_number(number) if math.isfinite(number) else None),
    "reference": ("the id of a record", lambda id: id if is_id(id) else None),
    "list": ("an array of ids", lambda ids: ids if all(map(is_id, ids)) else None),
}


def given(body):
    """Returns the values in the request, by their names in JSON."""
    dump = body.model_dump if hasattr(BaseModel, "model_dump") else body.dict
    values = dump(by_alias=True, exclude_unset=True)
    for key, value in values.items():
        ensure(not (isinstance(value, str) and UNSTORABLE.search(value)), f"{key} must be text")
    return values


def values_of(body, storage):
    """Returns the values to store. Raises an error if one is invalid."""
    values = given(body)
    for field in storage.fields:
        value = values.get(field.key)
        if value is None or (field.required and not str(value).strip()):
            ensure(not (field.required and field.key in values), f"{field.key} is required")
        elif field.type in READERS:
            wanted, read = READERS[field.type]
            try:
                values[field.key] = read(value)
            except (ValueError, OverflowError):
                values[field.key] = None
            ensure(values[field.key] is not None, f"{field.key} must be {wanted}")
    return values

