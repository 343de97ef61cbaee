from pymongo import MongoClient, ReturnDocument

from app.config import database_url

_database = None


def initialize_database():
    global _database
    _database = MongoClient(database_url(), serverSelectionTimeoutMS=3000).get_default_database()
    _database.command("ping")


def get_db():
    return _database


def next_id(collection):
    """The next id of a collection. None is given twice."""
    counter = _database["id.counters"].find_one_and_update(
        {"_id": collection}, {"$inc": {"last": 1}}, upsert=True, return_document=ReturnDocument.AFTER
    )
    return counter["last"]

