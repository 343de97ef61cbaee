"""Reads and writes the records of a model. They're documents whose `_id` is a number."""
from contextlib import nullcontext
from datetime import datetime
from threading import Lock

from pymongo import ASCENDING, DESCENDING

from app.database import get_db, next_id
from app.responses import ensure
from app.storage import STAMPS, Field, from_store, is_id, now, references, utc_dates, with_current_lists, without_zone

list_changes = Lock()


class Records:
    def __init__(self, storage):
        self.storage = storage
        self.fields = [Field("id", "reference", "_id"), *(field for field in storage.fields if not field.other_side), *STAMPS]
        self.shared_lists = [field for field in storage.fields if field.other_side]  # stored in their items instead

    def list(self, selection):
        """Returns the `data` for a request. A page has the newest records first, and the `total` number of records."""
        if not selection.limit:
            return {"data": self._read({"_id": {"$in": selection.ids}} if selection.ids else {})}
        data = self._read({}, DESCENDING, skip=selection.skip, limit=selection.limit)
        return {"data": data, "total": self._collection().count_documents({})}

    def get(self, id):
        found = is_id(id) and self._read({"_id": id})
        ensure(found, f"{self.storage.name} {id} not found", 404)
        return found[0]

    def find_all(self, key, value):
        """Returns all records that have this value in the field."""
        name = next(field.column for field in self.fields if field.key == key)
        return self._read({name: {"$eq": value}})

    def create(self, values):
        self._check_references(values)
        stamps = dict.fromkeys(("created_at", "updated_at"), now())
        document = self._document({**values, **stamps, "id": next_id(self.storage.table)})
        self._collection().insert_one(document)
        self._share_items(document["_id"], values)
        return self.get(document["_id"]) if self.shared_lists else self._record(document)

    def update(self, id, values):
        """Changes only the fields that are in `values`."""
        # Change lists one at a time, because nothing locks the record between reading and saving its lists.
        with list_changes if values.get("$previous") else nullcontext():
            before = self.get(id)
            values = with_current_lists(values, before)
            self._check_references(values)
            self._collection().update_one({"_id": id}, {"$set": self._document({**values, "updated_at": now()}, before)})
            self._share_items(id, values)
            return self.get(id)

    def remove(self, id):
        """Raises an error if another record refers to this one."""
        self.get(id)
        for use in self.storage.used_by:
            others = {"_id": {"$ne": id}} if use.table == self.storage.table else {}
            user = get_db()[use.table].find_one({use.column: id, **others}, ["_id"])
            ensure(not user, user and f"{self.storage.name} {id} can't be deleted: {use.name} {user['_id']} refers to it", 409)
        self._collection().delete_one({"_id": id})

    def _collection(self):
        return get_db()[self.storage.table]

    def _read(self, conditions, order=ASCENDING, **page):
        records = [self._record(document) for document in self._collection().find(conditions, **page).sort("_id", order)]
        for field in self.shared_lists:
            lists = {record["id"]: record.setdefault(field.key, []) for record in records}
            for item in get_db()[field.target].find({field.other_side: {"$in": [*lists]}}, [field.other_side]).sort("_id"):
                lists[item[field.other_side]].append(item["_id"])
        return records

    def _share_items(self, id, values):
        for field in self.shared_lists:
            if field.key in values:
                items, column = get_db()[field.target], field.other_side
                if not field.keeps_items:
                    items.update_many({column: id}, {"$set": {column: None}})
                items.update_many({"_id": {"$in": values[field.key] or []}}, {"$set": {column: id}})

    def _record(self, document):
        in_utc = (document.get("utcDates") or "").split(",")
        return {field.key: from_store(field, document.get(field.column), in_utc) for field in self.fields}

    def _document(self, values, before=None):
        document = {
            field.column: datetime.fromisoformat(value) if field.type == "date" and value else value
            for field in self.fields
            if field.key in values
            for value in [without_zone(field, values[field.key])]
        }
        return document | {"utcDates": utc_dates(self.storage.fields, {**(before or {}), **values})}

    def _check_references(self, values):
        for field, id in references(self.storage.fields, values):
            found = get_db()[field.target].find_one({"_id": id}, ["_id"])
            ensure(found, f"{field.key} refers to record {id}, which doesn't exist")

