"""A backend for the bookshop that keeps its data in memory, for a web app that was generated without one. It has no logins, and always returns whole lists. It can be told to fail."""
import json
import threading
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer

FIELDS = {"author": ["name", "email", "born", "favorites"], "book": ["title", "author", "pages", "unitPrice", "published", "status", "isRead"]}


server_requests = []  # from a frontend's own server, which doesn't have a token
unknown = None  # a field that it ignores and leaves out of its responses
fault = None  # "silence", or a status that is sent with an HTML page as every response


def start(port):
    """The backend refuses keys that aren't names of fields."""
    tables = {name: {} for name in FIELDS}

    def work(method, path, body):
        body.pop(unknown, None)
        name, _, number = path.removeprefix("/api/").partition("/")
        table, keys = tables[name], FIELDS[name]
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
            if self.headers["User-Agent"].startswith(("axios", "node")):
                server_requests.append(self.path)
            if self.command == "OPTIONS":
                self.send(200, "")
            elif fault == "silence":
                threading.Event().wait()
            elif fault:
                self.send(fault, "<html><h1>Please try again later</h1></html>")
            else:
                status, data = work(self.command, self.path.partition("?")[0], body)
                if isinstance(data, dict):
                    data = {key: value for key, value in data.items() if key != unknown}
                self.send(status, json.dumps({"success": status < 400, "data": data}))

        def send(self, status, text):
            self.send_response(status)
            for allowed in "Origin", "Methods", "Headers":
                self.send_header(f"Access-Control-Allow-{allowed}", "*")
            self.end_headers()
            self.wfile.write(text.encode())

        do_GET = do_POST = do_PUT = do_DELETE = do_OPTIONS = answer

        def log_message(self, *_):
            pass

    threading.Thread(target=ThreadingHTTPServer(("127.0.0.1", port), Handler).serve_forever, daemon=True).start()
