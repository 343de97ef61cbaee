"""A backend of the bookshop without logins, in memory: for a web app alone, and for the naming of other backends."""
import json
import re
import threading
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer

FIELDS = {"author": ["name", "email", "born", "favorites"], "book": ["title", "author", "pages", "unitPrice", "published", "status", "isRead"]}


def snake_case(name):
    return re.sub("[A-Z]", lambda capital: "_" + capital[0].lower(), name)


def start(port, spell):
    """Refuses every key but those that `spell` makes of the fields' names."""
    tables = {name: {} for name in FIELDS}

    def work(method, path, body):
        name, _, number = path.removeprefix("/api/").partition("/")
        table, keys = tables[name], [spell(field) for field in FIELDS[name]]
        if body.keys() - keys or body.get("author") not in [None, *tables["author"]]:
            return 400, None
        if method == "POST":
            number = max(table, default=0) + 1
            table[number] = {"id": number, **dict.fromkeys(keys), **body}
            return 201, table[number]
        if not number:
            return 200, list(table.values())
        if int(number) not in table:
            return 404, None
        if method == "DELETE":
            del table[int(number)]
            return 200, None
        table[int(number)].update(body)
        return 200, table[int(number)]

    class Handler(BaseHTTPRequestHandler):
        def answer(self):
            body = json.loads(self.rfile.read(int(self.headers.get("Content-Length", 0))) or "{}")
            status, data = (200, None) if self.command == "OPTIONS" else work(self.command, self.path, body)
            self.send_response(status)
            for allowed in "Origin", "Methods", "Headers":
                self.send_header(f"Access-Control-Allow-{allowed}", "*")
            self.end_headers()
            self.wfile.write(json.dumps({"success": status < 400, "data": data}).encode())

        do_GET = do_POST = do_PUT = do_DELETE = do_OPTIONS = answer

        def log_message(self, *_):
            pass

    threading.Thread(target=ThreadingHTTPServer(("127.0.0.1", port), Handler).serve_forever, daemon=True).start()
