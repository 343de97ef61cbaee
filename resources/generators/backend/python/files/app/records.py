"""Reads and writes the records of a model.

To prevent SQL injection, the names in SQL statements come from app/models, and values are always parameters.
"""
from contextlib import contextmanager
from functools import wraps

from sqlalchemy import column, func, select, table
from sqlalchemy.exc import IntegrityError, OperationalError
from sqlalchemy.sql.elements import quoted_name

from app.database import get_engine
from app.responses import ensure
from app.storage import STAMPS, Field, from_store, is_id, now, references, utc_dates, with_current_lists, without_zone

MYSQL_DEADLOCK, POSTGRES_DEADLOCK = 1213, "40P01"


def table_of(name, *columns):
    return table(quoted_name(name, True), *(column(quoted_name(other, True)) for other in dict.fromkeys(columns)))


@contextmanager
def transaction(explain):
    """If the database rejects a change, `explain` can raise a clearer error."""
    try:
        with get_engine().begin() as connection:
            yield connection
    except IntegrityError:
        with get_engine().connect() as connection:
            explain(connection)
        raise


def repeated(change):
    """After a deadlock, retries the transaction."""

    @wraps(change)
    def attempt(*arguments):
        for _ in range(9):
            try:
                return change(*arguments)
            except OperationalError as error:
                if error.orig.args[0] != MYSQL_DEADLOCK and getattr(error.orig, "pgcode", None) != POSTGRES_DEADLOCK:
                    raise
        return change(*arguments)

    return attempt


class Items:
    """Reads and writes a list, which is stored in a table of its own or as references in its items."""

    def __init__(self, field):
        self.is_shared, self.keeps_items = bool(field.other_side), field.keeps_items
        self.owner, self.item, self.order = (field.other_side, "id", "id") if self.is_shared else ("owner_id", "item_id", "position")
        self.table = table_of(field.target if self.is_shared else field.table, self.owner, self.item, self.order)

    def select(self, owners, conditions):
        items = self.table.alias()  # an alias, because the owners may be in the same table
        query = select(items.c[self.owner], items.c[self.item]).join_from(items, owners, items.c[self.owner] == owners.c.id)
        return query.where(*conditions).order_by(items.c[self.order])

    def write(self, connection, owner, ids, before):
        """`before` contains the stored ids. For a new record, it's None."""
        if self.is_shared:
            return self._share(connection, owner, set(ids), set(before or []))
        if before is not None:
            connection.execute(self.table.delete().where(self.table.c.owner_id == owner))
        if ids:
            connection.execute(self.table.insert(), [dict(owner_id=owner, position=n, item_id=id) for n, id in enumerate(ids)])

    def _share(self, connection, owner, ids, before):
        column = self.table.c[self.owner]
        for id in sorted(ids ^ before):  # all requests use the same order, which prevents deadlocks
            item = self.table.update().where(self.table.c.id == id)
            if id in ids:
                connection.execute(item.values({self.owner: owner}))
            elif not self.keeps_items:
                connection.execute(item.where(column == owner).values({self.owner: None}))


class Records:
    def __init__(self, storage):
        self.storage = storage
        self.columns = [Field("id", "reference", "id"), *(field for field in storage.fields if field.type != "list"), *STAMPS]
        self.table = table_of(storage.table, *(field.column for field in self.columns), "utc_dates")
        self.lists = {field.key: Items(field) for field in storage.fields if field.type == "list"}
%% if database.postgres
        self.insert = self.table.insert().returning(self.table.c.id)
%% else
        self.insert = self.table.insert()
%% end

    def list(self, selection):
        """Returns the `data` for a request. A page has the newest records first, and the `total` number of records."""
        id = self.table.c.id
        if not selection.limit:
            return {"data": self._read(*([id.in_(selection.ids)] if selection.ids else []))}
        with get_engine().connect() as connection:
            total = connection.execute(select(func.count()).select_from(self.table)).scalar()
            ids = connection.execute(select(id).order_by(id.desc()).limit(selection.limit).offset(selection.skip)).scalars().all()
        return {"data": self._read(id.in_(ids))[::-1], "total": total}

    def get(self, id):
        found = is_id(id) and self.find_all("id", id)
        ensure(found, f"{self.storage.name} {id} not found", 404)
        return found[0]

    def find_all(self, key, value):
        """Returns all records that have this value in the field."""
        name = next(field.column for field in self.columns if field.key == key)
        return self._read(self.table.c[name] == value)

    @repeated
    def create(self, values):
        # Columns of fields that used to be required have a default, which None overrides.
        blanks = dict.fromkeys(field.key for field in self.storage.fields)
        values = {**blanks, **values, **dict.fromkeys(("created_at", "updated_at"), now())}
        with transaction(lambda connection: self._explain_missing(connection, values)) as connection:
            is_shared = self._check_shared(connection, values)
%% if database.postgres
            values["id"] = connection.execute(self.insert, self._row(values)).scalar()
%% else
            values["id"] = connection.execute(self.insert, self._row(values)).lastrowid
%% end
            self._write_lists(connection, values["id"], values)
        if is_shared:
            return self.get(values["id"])
        return {field.key: values.get(field.key) for field in self.columns} | {key: values.get(key) or [] for key in self.lists}

    @repeated
    def update(self, id, values):
        """Changes only the fields that are in `values`."""
        before = self.get(id)

        def explain(connection):
            self.get(id)  # another request may have deleted the record
            self._explain_missing(connection, values)

        with transaction(explain) as connection:
            self._check_shared(connection, values)
            connection.execute(self.table.update().where(self.table.c.id == id).values(self._row({**values, "updated_at": now()}, before)))
            if values.get("$previous"):
                # No other request can change the lists now, because the record is locked.
                for key, items in self.lists.items():
                    before[key] = [item for _, item in connection.execute(items.select(self.table, [self.table.c.id == id]))]
            self._write_lists(connection, id, with_current_lists(values, before), before)
        return self.get(id)

    @repeated
    def remove(self, id):
        """Raises an error if another record refers to this one."""
        self.get(id)
        try:
            self._delete(id)
        except IntegrityError:
            try:
                self._delete(id)  # the referring record may have been deleted in the meantime
            except IntegrityError:
                # The reference is in a column that is no longer part of the model.
                ensure(False, f"{self.storage.name} {id} can't be deleted: a record refers to it in a field that has been removed", 409)

    def _delete(self, id):
        with transaction(lambda connection: self._explain_use(connection, id)) as connection:
            # MySQL can't delete a record that refers to itself.
            for use in self.storage.used_by:
                if use.name == self.storage.name:
                    users = table_of(use.table, use.owner, use.column)
                    release = users.update().values({use.column: None}) if use.owner == "id" else users.delete()
                    connection.execute(release.where(users.c[use.owner] == id))
            connection.execute(self.table.delete().where(self.table.c.id == id))

    def _read(self, *conditions):
        with get_engine().connect() as connection:
            rows = connection.execute(select(self.table).where(*conditions).order_by(self.table.c.id)).all()
            records = {}
            for row in rows:
                in_utc = (row[-1] or "").split(",")
                records[row[0]] = {field.key: from_store(field, value, in_utc) for field, value in zip(self.columns, row)}
            for key, items in self.lists.items():
                for record in records.values():
                    record[key] = []
                for owner, item in connection.execute(items.select(self.table, conditions)):
                    if owner in records:
                        records[owner][key].append(item)
        return [*records.values()]

    def _row(self, values, before=None):
        row = {field.column: without_zone(field, values[field.key]) for field in self.columns if field.key in values}
        return row | {"utc_dates": utc_dates(self.storage.fields, {**(before or {}), **values})}

    def _write_lists(self, connection, id, values, before=None):
        for key, items in self.lists.items():
            if key in values:
                items.write(connection, id, values[key] or [], before and before[key])

    def _check_shared(self, connection, values):
        """Checks the ids in lists that are stored in other records, because the database doesn't.

        Returns whether `values` contains such a list.
        """
        is_shared = any(items.is_shared and values.get(key) for key, items in self.lists.items())
        if is_shared:
            self._explain_missing(connection, values)
        return is_shared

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

