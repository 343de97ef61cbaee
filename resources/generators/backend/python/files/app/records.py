"""Stores the records of a model. Names in the SQL come from the modules in app/models; values are always parameters."""
from contextlib import contextmanager
from datetime import datetime

from sqlalchemy import column, select, table
from sqlalchemy.exc import IntegrityError
from sqlalchemy.sql.elements import quoted_name

from app.answers import ensure
from app.database import get_engine
from app.storage import STAMPS, Field, format_date, is_id, now, references

READERS = {"boolean": bool, "date": lambda value: format_date(value) if isinstance(value, datetime) else value}


def table_of(name, *columns):
    return table(quoted_name(name, True), *(column(quoted_name(other, True)) for other in columns))


@contextmanager
def transaction(explain):
    """The database guards the references. When it refuses a write, `explain` raises why, if it finds that."""
    try:
        with get_engine().begin() as connection:
            yield connection
    except IntegrityError:
        with get_engine().connect() as connection:
            explain(connection)
        raise


class Records:
    def __init__(self, storage):
        self.storage = storage
        self.columns = [Field("id", "number", "id"), *(field for field in storage.fields if not field.table), *STAMPS]
        self.table = table_of(storage.table, *(field.column for field in self.columns))
        self.lists = {field.key: table_of(field.table, "owner_id", "position", "item_id") for field in storage.fields if field.table}
%% if database.postgres
        self.insert = self.table.insert().returning(self.table.c.id)
%% else
        self.insert = self.table.insert()
%% end

    def list(self):
        return self._read()

    def get(self, id):
        found = is_id(id) and self.find_all("id", id)
        ensure(found, f"{self.storage.name} {id} not found", 404)
        return found[0]

    def find_all(self, key, value):
        """The records whose field has this value."""
        name = next(field.column for field in self.columns if field.key == key)
        return self._read(self.table.c[name] == value)

    def create(self, values):
        values = {**values, **dict.fromkeys(("created_at", "updated_at"), now())}
        with transaction(lambda connection: self._explain_missing(connection, values)) as connection:
%% if database.postgres
            values["id"] = connection.execute(self.insert, self._row(values)).scalar()
%% else
            values["id"] = connection.execute(self.insert, self._row(values)).lastrowid
%% end
            self._add_items(connection, values["id"], values)
        return {field.key: values.get(field.key) for field in self.columns} | {key: values.get(key) or [] for key in self.lists}

    def update(self, id, values):
        """Changes only the fields that have a key in `values`."""
        self.get(id)
        with transaction(lambda connection: self._explain_missing(connection, values)) as connection:
            connection.execute(self.table.update().where(self.table.c.id == id).values(self._row({**values, "updated_at": now()})))
            for key, items in self.lists.items():
                if key in values:
                    connection.execute(items.delete().where(items.c.owner_id == id))
            self._add_items(connection, id, values)
        return self.get(id)

    def remove(self, id):
        """Refuses a record that another one refers to."""
        self.get(id)
        with transaction(lambda connection: self._explain_use(connection, id)) as connection:
            # MySQL would keep a record that refers to itself.
            for items in self.lists.values():
                connection.execute(items.delete().where(items.c.owner_id == id))
            if own := {field.column: None for field in self.columns if field.target == self.storage.table}:
                connection.execute(self.table.update().where(self.table.c.id == id).values(own))
            connection.execute(self.table.delete().where(self.table.c.id == id))

    def _read(self, *conditions):
        keys = [field.key for field in self.columns]
        with get_engine().connect() as connection:
            rows = connection.execute(select(self.table).where(*conditions).order_by(self.table.c.id)).all()
            records = {row[0]: dict(zip(keys, row)) for row in rows}
            for key, items in self.lists.items():
                for record in records.values():
                    record[key] = []
                query = select(items.c.owner_id, items.c.item_id).join_from(items, self.table, items.c.owner_id == self.table.c.id)
                for owner, item in connection.execute(query.where(*conditions).order_by(items.c.position)):
                    if owner in records:
                        records[owner][key].append(item)
        for key, read in [(field.key, READERS[field.type]) for field in self.columns if field.type in READERS]:
            for record in records.values():
                if record[key] is not None:
                    record[key] = read(record[key])
        return [*records.values()]

    def _row(self, values):
        return {field.column: values[field.key] for field in self.columns if field.key in values}

    def _add_items(self, connection, id, values):
        for key, items in self.lists.items():
            if values.get(key):
                connection.execute(items.insert(), [dict(owner_id=id, position=n, item_id=item) for n, item in enumerate(values[key])])

    def _explain_missing(self, connection, values):
        for field, id in references(self.storage.fields, values):
            target = table_of(field.target, "id")
            found = connection.execute(select(target).where(target.c.id == id)).first()
            ensure(found, f"{field.key} refers to record {id}, which doesn't exist")

    def _explain_use(self, connection, id):
        for use in self.storage.used_by:
            users = table_of(use.table, use.owner, use.column)
            for user in connection.execute(select(users.c[use.owner]).where(users.c[use.column] == id)).scalars().all():
                is_itself = (use.name, user) == (self.storage.name, id)
                ensure(is_itself, f"{self.storage.name} {id} can't be deleted: {use.name} {user} refers to it", 409)

