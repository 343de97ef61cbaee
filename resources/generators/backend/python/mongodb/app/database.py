from pymongo import MongoClient, ReturnDocument

from app.config import database_url

_database = None


def initialize_database():
    global _database
    _database = MongoClient(database_url(), serverSelectionTimeoutMS=3000).get_default_database()
    _database.command("ping")
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide
    prepare_list("<%entity.table%>", "<%field.column%>", "<%field.targetTable%>", "<%field.otherSide.column%>")
%% end
%% end
%% end


def prepare_list(owners, list, items, reference):
    """Makes it fast to find an owner's items, and converts older lists.

    Owners used to refer to their items, but now the items refer to their owner.
    """
    _database[items].create_index(reference)
    for owner in _database[owners].find({list: {"$ne": None}}).sort("_id"):
        _database[items].update_many({"_id": {"$in": owner[list]}, reference: {"$exists": False}}, {"$set": {reference: owner["_id"]}})


def get_db():
    return _database


def next_id(collection):
    """Returns an id that was never used in this collection."""
    counter = _database["id.counters"].find_one_and_update(
        {"_id": collection}, {"$inc": {"last": 1}}, upsert=True, return_document=ReturnDocument.AFTER
    )
    return counter["last"]

