/** An error whose message is sent to the client. */
class HttpError extends Error {
  constructor(status, message) {
    super(message);
    this.status = status;
  }
}

function fail(res, status, message) {
  res.status(status).json({ success: false, error: message, message });
}

function notFound(req, res) {
  fail(res, 404, `There is no route ${req.method} ${req.path}`);
}

function errorHandler(error, req, res, next) {
  if (res.headersSent) return next(error);
  if (error instanceof HttpError) return fail(res, error.status, error.message);
  // Errors from Express, such as invalid JSON or a body that is too large.
  if (error.status >= 400 && error.status < 500) return fail(res, error.status === 413 ? 413 : 400, `The request can't be read: ${error.message}`);
  console.error(error.stack); // other properties of a database error may contain personal data
  return fail(res, 500, "The server couldn't complete the request");
}

module.exports = { HttpError, errorHandler, notFound };

