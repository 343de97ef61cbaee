"""How a module in app/models describes its records."""
import re
from datetime import datetime, timezone
from typing import NamedTuple, Optional

from app.config import DATABASE_NAMING_CONVENTION


class Field(NamedTuple):
    key: str  # in JSON
    type: str  # string, number, boolean, date, reference or list
    column: str
    required: bool = False
    target: Optional[str] = None  # the table that a reference or a list refers to
    table: Optional[str] = None  # of a list's items
    # A list without a table shows the records of `target` that refer to this one, here in the column `other_side`.
    # When they must refer to one, a list that leaves them out changes nothing.
    other_side: Optional[str] = None
    keeps_items: bool = False


class Use(NamedTuple):
    """A place where records of the entity `name` refer to these; `owner` is the column with their id."""

    name: str
    table: str
    column: str
    owner: str


class Storage(NamedTuple):
    name: str
    table: str
    fields: list[Field]
    used_by: list[Use]


STAMPS = [
    Field(f"{event}_at", "date", f"{event}At" if DATABASE_NAMING_CONVENTION == "camelCase" else f"{event}_at")
    for event in ("created", "updated")
]


def is_id(number):
    return 0 < number < 2**53


def format_date(moment):
    """2024-12-12T00:00:00, in UTC."""
    if moment.tzinfo:
        moment = moment.astimezone(timezone.utc).replace(tzinfo=None)
    return moment.isoformat(timespec="seconds")


STAMP = re.compile(r"\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d")


def stored_date(value):
    if isinstance(value, str) and STAMP.fullmatch(value):
        return value
    return format_date(value if isinstance(value, datetime) else datetime.fromisoformat(value))


def plain_number(value):
    """A whole number is answered as 12, not as 12.0."""
    number = float(value)
    return int(number) if number.is_integer() and abs(number) < 2**53 else number


# What a column holds as a value of each type.
STORED = {
    "string": lambda value: value if isinstance(value, str) else str(value).removesuffix(".0"),
    "number": plain_number,
    "boolean": lambda value: value not in (0, "0", "false", ""),
    "date": stored_date,
    "reference": lambda value: int(value[0] if isinstance(value, list) else value),
    "list": lambda value: value if isinstance(value, list) else [value],
}
# Of a list, and of a required field that is newer than the record. No date or reference is empty: they stay null.
EMPTY = {"string": "", "number": 0, "boolean": False, "list": []}


def from_store(field, value):
    """The column may be older than the field's type, so what doesn't fit counts as nothing."""
    if value is not None:
        try:
            return STORED[field.type](value)
        except (IndexError, TypeError, ValueError):
            pass
    return EMPTY.get(field.type) if field.required or field.type == "list" else None


def now():
    return format_date(datetime.now(timezone.utc))


def references(fields, values):
    """Each field of `values` that refers to records, with each of their ids."""
    for field in fields:
        if field.target and (value := values.get(field.key)):
            yield from ((field, id) for id in set(value if field.type == "list" else [value]))

