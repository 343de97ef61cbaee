/** An error whose message is meant for the client. */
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
  // Express's own: a body that is no JSON or too large, an address that can't be decoded.
  if (error.status >= 400 && error.status < 500) return fail(res, error.status === 413 ? 413 : 400, `The request can't be read: ${error.message}`);
  console.error(error.stack); // a driver's error has further properties, which may hold the values of a record
  return fail(res, 500, 'The server could not complete the request');
}

module.exports = { HttpError, errorHandler, notFound };

