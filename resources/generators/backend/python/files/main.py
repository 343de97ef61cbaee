import contextlib
import errno
import logging
import os
import socket
import sys

import uvicorn
from fastapi import FastAPI
from fastapi.middleware.cors import CORSMiddleware

from app.database import initialize_database
from app.responses import add_error_handlers
from app.routes import router
%% if app.hasLogins
from app.scripts.seed_admin import seed_admin
%% end

%% if app.hasSwagger
app = FastAPI(title="<%app.name|python%>", version="1.0.0")
%% else
app = FastAPI(title="<%app.name|python%>", version="1.0.0", openapi_url=None)
%% end
add_error_handlers(app)
app.add_middleware(
    CORSMiddleware,
    allow_origins=[
%% for origin in backend.origins
        "<%origin%>",
%% end
    ],
    allow_methods=["GET", "POST", "PUT", "DELETE"],
    allow_headers=["Authorization", "Content-Type"],
)
app.include_router(router, prefix="/api")


def give_up(error):
    advice = ". Choose another PORT in .env" if getattr(error, "errno", None) == errno.EADDRINUSE else ""
    sys.exit("The server couldn't start: " + str(error).partition("\n")[0] + advice)


def listen(host, port):
    listener = socket.create_server((host, port), family=socket.AF_INET6 if ":" in host else socket.AF_INET)
    listener.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
    return listener


def serve():
    host, port = os.getenv("HOST"), int(os.getenv("PORT") or <%backend.port%>)
    sockets = [listen(host or "127.0.0.1", port)]
    try:
        if not host:  # "localhost" can mean 127.0.0.1 or ::1, and some computers don't have IPv6
            sockets.append(listen("::1", port))
    except OSError as error:
        if error.errno == errno.EADDRINUSE:
            raise
    print(f"{app.title} is running at http://localhost:{port}", flush=True)
    with contextlib.suppress(KeyboardInterrupt):  # Ctrl+C
        uvicorn.Server(uvicorn.Config(app, log_level=logging.WARNING)).run(sockets)


try:
    initialize_database()
%% if app.hasLogins
    seed_admin()
%% end
    if __name__ == "__main__":
        serve()
except Exception as error:
    give_up(error)

