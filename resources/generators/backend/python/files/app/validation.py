"""What the schemas are made of. It works with Pydantic 1 and 2."""
import math
import re
from datetime import datetime
from typing import Union

from pydantic import BaseModel, StrictFloat, StrictInt, StrictStr

from app.answers import ensure
from app.storage import format_date, is_id, plain_number

# Pydantic 2 takes a whole number for a StrictFloat, and then generators of clients know that it is one number.
Number = StrictFloat if hasattr(BaseModel, "model_dump") else Union[StrictFloat, StrictInt]
Date = StrictStr  # Pydantic's own would take a number, and refuse a day without a time
Ids = list[StrictInt]

DATE = re.compile(r"(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d)?)(?:\.\d+)?(?:Z|([+-]\d\d):?(\d\d))?)?")
UNSTORABLE = re.compile("[\0\ud800-\udfff]")


class Body(BaseModel):
    @classmethod
    def validate(cls, value):
        ensure(isinstance(value, dict), "The body must be a JSON object")  # Pydantic 1 would take [] for {}
        return super().validate(value)


def read_date(text):
    match = DATE.fullmatch(text)
    if not match:
        return None
    day, time, hours, minutes = match.groups()
    return format_date(datetime.fromisoformat(f"{day}T{time or '00:00'}{hours or '+00'}:{minutes or '00'}"))


# What Pydantic's types leave open. Each gives the value to store, or None for one that doesn't fit.
READERS = {
    "date": ("a date such as 2024-12-12", read_date),
    "number": ("a number", lambda number: plain_number(number) if math.isfinite(number) else None),
    "reference": ("the id of a record", lambda id: id if is_id(id) else None),
    "list": ("an array of ids", lambda ids: ids if all(map(is_id, ids)) else None),
}


def given(body):
    """The values that the request carries, by their keys in JSON."""
    dump = body.model_dump if hasattr(BaseModel, "model_dump") else body.dict
    values = dump(by_alias=True, exclude_unset=True)
    for key, value in values.items():
        ensure(not (isinstance(value, str) and UNSTORABLE.search(value)), f"{key} must be a text")
    return values


def values_of(body, storage):
    """The values to store from a body. Raises what is wrong with it."""
    values = given(body)
    for field in storage.fields:
        if values.get(field.key) is None:
            ensure(not (field.required and field.key in values), f"{field.key} is required")
        elif field.type in READERS:
            wanted, read = READERS[field.type]
            try:
                values[field.key] = read(values[field.key])
            except (ValueError, OverflowError):
                values[field.key] = None
            ensure(values[field.key] is not None, f"{field.key} must be {wanted}")
    return values

