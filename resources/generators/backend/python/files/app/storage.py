"""Describes how records are stored. The modules in app/models use these types."""
import re
from datetime import datetime, timezone
from typing import NamedTuple, Optional

from app.config import DATABASE_NAMING_CONVENTION


class Field(NamedTuple):
    key: str  # the name in JSON
    type: str  # string, number, boolean, date, reference, or list
    column: str
    required: bool = False
    target: Optional[str] = None  # the table that a reference or a list refers to
    table: Optional[str] = None  # the table with the items of a list
    # Some lists aren't stored. They contain all records in `target` whose column `other_side` refers to this record. If
    # `keeps_items` is true, that column is required, so updates can't remove items from the list.
    other_side: Optional[str] = None
    keeps_items: bool = False


class Use(NamedTuple):
    """A column that refers to records of a model.

    `name` is the referring entity, and `owner` is the column with the id of the referring record.
    """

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


def utc_dates(fields, values):
    """Returns the keys of the dates with a time zone. They're stored, too, because databases don't store time zones."""
    return ",".join(field.key for field in fields if field.type == "date" and (values.get(field.key) or "").endswith("Z"))


def without_zone(field, value):
    return value.removesuffix("Z") if field.type == "date" and value else value


def is_id(number):
    return 0 < number < 2**53


def format_date(moment):
    """Formats a date as 2024-12-12T00:00:00. If it has a time zone, converts it to UTC and appends a "Z"."""
    if moment.tzinfo:
        return moment.astimezone(timezone.utc).replace(tzinfo=None).isoformat(timespec="seconds") + "Z"
    return moment.isoformat(timespec="seconds")


STAMP = re.compile(r"\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d")


def stored_date(value):
    if isinstance(value, str) and STAMP.fullmatch(value):
        return value
    return format_date(value if isinstance(value, datetime) else datetime.fromisoformat(value))


def plain_number(value):
    """Converts whole numbers, so that the JSON contains 12 instead of 12.0."""
    number = float(value)
    return int(number) if number.is_integer() and abs(number) < 2**53 else number


# Functions that convert what the database returns for a type.
STORED = {"number": plain_number, "boolean": bool, "date": stored_date}
# The values of lists, and of required fields in records from before the field was added. Dates and references have no
# empty value, so they stay None.
EMPTY = {"string": "", "number": 0, "boolean": False, "list": []}


def from_store(field, value, utc_dates):
    """Converts a value from the database to the field's type."""
    if value is None:
        return EMPTY.get(field.type) if field.required or field.type == "list" else None
    known = STORED[field.type](value) if field.type in STORED else value
    return f"{known}Z" if field.type == "date" and (field.key in utc_dates or field in STAMPS) else known


def with_current_lists(values, current):
    """Merges changed lists with the current ones, because someone else may have changed them, too.

    `$previous` contains the lists as they were before the client's changes. Lists that aren't in it are replaced.
    """
    merged = {**values}
    for key, before in (values.get("$previous") or {}).items():
        chosen, now = values.get(key), current.get(key)
        if isinstance(chosen, list) and isinstance(now, list):
            kept = [id for id in now if id in chosen or id not in before]
            merged[key] = kept + [id for id in chosen if id not in before and id not in now]
    return merged


def now():
    return format_date(datetime.now(timezone.utc))


def references(fields, values):
    """Yields a (field, id) pair for each record that `values` refers to."""
    for field in fields:
        if field.target and (value := values.get(field.key)):
            yield from ((field, id) for id in set(value if field.type == "list" else [value]))

