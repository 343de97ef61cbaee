"""The barest FastAPI handlers over the database of the service in the working directory; service-speed.js starts them."""
import json
import os
import socket
import sys
from datetime import datetime

import uvicorn
from fastapi import Body, FastAPI, Response

sys.path.insert(0, "")
from app import database

database.initialize_database()
app = FastAPI()

if hasattr(database, "get_engine"):
    from sqlalchemy import text

    INSERT = text("INSERT INTO book (title, author, created_at, updated_at) VALUES (:title, :author, :now, :now)")

    def read():
        with database.get_engine().connect() as connection:
            rows = connection.execute(text("SELECT * FROM book"))
            keys = list(rows.keys())
            return [dict(zip(keys, row)) for row in rows.all()]

    def add(book):
        with database.get_engine().begin() as connection:
            connection.execute(INSERT, {**book, "now": datetime.now().isoformat(timespec="seconds")})

else:

    def read():
        return list(database.get_db().book.find())

    def add(book):
        stamps = {"createdAt": datetime.now(), "updatedAt": datetime.now()}
        database.get_db().book.insert_one({**book, **stamps, "_id": database.next_id("book")})


@app.get("/api/book")
def list_books():
    return Response(json.dumps({"success": True, "data": read()}, default=datetime.isoformat))


@app.post("/api/book")
def create_book(book: dict = Body()):
    add(book)
    return {"success": True, "data": book}


listener = socket.create_server(("127.0.0.1", int(os.environ["PORT"])))
listener.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
print("running", flush=True)
uvicorn.Server(uvicorn.Config(app, log_level="warning")).run([listener])
