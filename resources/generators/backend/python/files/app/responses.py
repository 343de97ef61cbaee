"""The format of all responses."""
import logging
from typing import Optional

from fastapi.exceptions import RequestValidationError
from fastapi.responses import JSONResponse
from pydantic import BaseModel, Field
from starlette.exceptions import HTTPException

MAX_BODY_BYTES = 10 * 2**20


# These models are only for the API's documentation. FastAPI doesn't check the responses.
class ApiResponse(BaseModel):
    success: bool


class ApiListResponse(ApiResponse):
    total: Optional[int] = Field(None, description="The number of all records, if limit is set")


class EmptyResponse(ApiResponse):
    data: Optional[dict]  # always null, but some client generators don't support that type


class ErrorResponse(ApiResponse):
    error: str
    message: str


def success(data=None, status=200, **others):
    """`data` can only contain types that JSON supports."""
    return JSONResponse({"success": True, "data": data, **others}, status)


def failure(status, message):
    return JSONResponse({"success": False, "error": message, "message": message}, status)


def ensure(condition, message, status=400):
    if not condition:
        raise HTTPException(status, message)


def describe(problem):
    """Returns the key and the message for an entry in FastAPI's list of errors."""
    if "json" in problem["type"]:
        return None, "The body is not valid JSON"
    if len(problem["loc"]) < 2:
        return None, "The body must be a JSON object"
    key = problem["loc"][1]
    return key, f"{key} is required" if problem["type"].endswith("missing") else f"{key}: {problem['msg']}"


async def handle_validation_error(request, error):
    texts = {}
    for key, text in map(describe, error.errors()):
        texts.setdefault(key, text)  # if a field accepts several types, there's an error for each of them
    return failure(400, "; ".join(texts.values()))


async def handle_http_exception(request, error):
    if error.status_code == 405 or (error.status_code == 404 and "endpoint" not in request.scope):
        return failure(404, f"There is no route {request.method} {request.url.path}")
    return failure(error.status_code, str(error.detail))


class BodyCheckMiddleware:
    """Rejects request bodies that are too large or have no content type.

    Browsers let any website send requests without a content type to this server.
    """

    def __init__(self, app):
        self.app = app

    async def __call__(self, scope, receive, send):
        size = 0

        async def receive_some():
            nonlocal size
            message = await receive()
            size += len(message.get("body", b""))
            ensure(size <= MAX_BODY_BYTES, "The body is too large", 413)
            ensure(size == 0 or any(name == b"content-type" and value for name, value in scope["headers"]), "The body has no content type", 415)
            return message

        await self.app(scope, receive_some if scope["type"] == "http" else receive, send)


class HeadMiddleware:
    """Handles HEAD requests like GET requests. The server leaves out the response body."""

    def __init__(self, app):
        self.app = app

    async def __call__(self, scope, receive, send):
        await self.app({**scope, "method": "GET"} if scope.get("method") == "HEAD" else scope, receive, send)


class ErrorMiddleware:
    """Responds to unexpected errors.

    FastAPI's own response has no CORS headers, so browsers would hide it from the website.
    """

    def __init__(self, app):
        self.app = app

    async def __call__(self, scope, receive, send):
        try:
            await self.app(scope, receive, send)
        except Exception:
            if scope["type"] != "http":
                raise
            logging.exception("A request failed")
            await failure(500, "The server couldn't complete the request")(scope, receive, send)


def add_error_handlers(app):
    app.add_exception_handler(RequestValidationError, handle_validation_error)
    app.add_exception_handler(HTTPException, handle_http_exception)
    app.add_middleware(BodyCheckMiddleware)
    app.add_middleware(ErrorMiddleware)
    app.add_middleware(HeadMiddleware)

