"""The one form of all answers."""
import logging
from typing import Optional

from fastapi.exceptions import RequestValidationError
from fastapi.responses import JSONResponse
from pydantic import BaseModel
from starlette.exceptions import HTTPException

MAX_BODY_BYTES = 10 * 2**20


class Answer(BaseModel):
    """Answers describe the API: FastAPI checks none that is sent."""

    success: bool


class Done(Answer):
    data: Optional[dict]  # it is null; not every generator of clients knows a type that is only that


class Failure(Answer):
    error: str
    message: str


def success(data=None, status=200):
    """`data` holds only what JSON has."""
    return JSONResponse({"success": True, "data": data}, status)


def failure(status, message):
    return JSONResponse({"success": False, "error": message, "message": message}, status)


def ensure(condition, message, status=400):
    if not condition:
        raise HTTPException(status, message)


def describe(problem):
    """The key that an entry of FastAPI's list of errors is about, and its text."""
    if "json" in problem["type"]:
        return None, "The body is not valid JSON"
    if len(problem["loc"]) < 2:
        return None, "The body must be a JSON object"
    key = problem["loc"][1]
    return key, f"{key} is required" if problem["type"].endswith("missing") else f"{key}: {problem['msg']}"


async def answer_invalid_request(request, error):
    texts = {}
    for key, text in map(describe, error.errors()):
        texts.setdefault(key, text)  # a value that fits no type of a union has an entry for each
    return failure(400, "; ".join(texts.values()))


async def answer_refusal(request, error):
    if error.status_code == 405 or (error.status_code == 404 and "endpoint" not in request.scope):
        return failure(404, f"There is no route {request.method} {request.url.path}")
    return failure(error.status_code, str(error.detail))


class GuardBodies:
    """Refuses bodies above 10 MB, and those without a content type, which any web page may send to this machine."""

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


class AnswerHead:
    """As GET. The server itself leaves out the body."""

    def __init__(self, app):
        self.app = app

    async def __call__(self, scope, receive, send):
        await self.app({**scope, "method": "GET"} if scope.get("method") == "HEAD" else scope, receive, send)


class AnswerCrashes:
    """FastAPI's own last resort stands outside the CORS middleware, where no page could read its answer."""

    def __init__(self, app):
        self.app = app

    async def __call__(self, scope, receive, send):
        try:
            await self.app(scope, receive, send)
        except Exception:
            if scope["type"] != "http":
                raise
            logging.exception("A request has failed")
            await failure(500, "The server could not complete the request")(scope, receive, send)


def answer_errors(app):
    app.add_exception_handler(RequestValidationError, answer_invalid_request)
    app.add_exception_handler(HTTPException, answer_refusal)
    app.add_middleware(GuardBodies)
    app.add_middleware(AnswerCrashes)
    app.add_middleware(AnswerHead)

