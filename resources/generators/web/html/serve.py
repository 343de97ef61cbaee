"""Serves this website and the backend's /api to all devices on the network. Run it with: python3 serve.py"""
import re
import sys
from contextlib import suppress
from functools import partial
from http.client import HTTPConnection, HTTPException
from http.server import SimpleHTTPRequestHandler, ThreadingHTTPServer
from pathlib import Path

PORT = 5173
WEBSITE = Path(__file__).resolve().parent
SETTINGS = WEBSITE.parent / "backend" / ".env"


def backend_address():
    port = re.search(r"^\s*PORT\s*=\s*[\"']?(\d+)", SETTINGS.read_text("utf-8") if SETTINGS.exists() else "", re.MULTILINE)
    return f"localhost:{port[1] if port else <%backend.port%>}"


class Handler(SimpleHTTPRequestHandler):
    def pass_on(self):
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        headers = {name: self.headers[name] for name in ("Authorization", "Content-Type", "Origin", "User-Agent") if name in self.headers}
        # The backend rejects unknown origins, but these pages can be served from any origin.
        if headers.get("Origin", "").endswith(f"//{self.headers['Host']}"):
            del headers["Origin"]
        try:
            backend = HTTPConnection(backend_address(), timeout=10)
            backend.request(self.command, self.path, body, headers)
            answer = backend.getresponse()
            content = answer.read()
        except (OSError, HTTPException):
            return self.send_error(502, "The backend does not answer")
        self.send_response(answer.status)
        self.send_header("Content-Type", answer.getheader("Content-Type", "application/json"))
        self.send_header("Content-Length", str(len(content)))
        self.end_headers()
        self.wfile.write(content)

    do_POST = do_PUT = do_DELETE = pass_on

    def do_GET(self):
        if self.path.startswith("/api/"):
            self.pass_on()
        else:
            super().do_GET()

    def end_headers(self):
        self.send_header("Cache-Control", "no-cache")  # so that reloading the page is enough to see changed files
        super().end_headers()


try:
    # Without the directory, it would serve the current one, which may also contain the backend with all its data.
    server = ThreadingHTTPServer(("", PORT), partial(Handler, directory=str(WEBSITE)))
except OSError as error:
    sys.exit(f"Port {PORT} can't be used: {error.strerror}. Choose another PORT in serve.py")
print(f"Open http://localhost:{PORT}")
with suppress(KeyboardInterrupt):
    server.serve_forever()
