#pragma once

#include "base/Error.h"

/// A request that didn't get a complete response. An error status such as 404 is a response, not an HttpError.
class HttpError : public Error
{
public:
    enum class Kind {
        badRequest,    ///< the address or a header is invalid
        connection,    ///< the server can't be reached
        certificate,   ///< the server's TLS certificate isn't trusted
        timedOut,      ///< one of the request's time limits was reached
        cancelled,     ///< the caller canceled the request
        redirected,    ///< the server redirects to an address that must not get this request
        invalidAnswer, ///< the response isn't HTTP
        interrupted,   ///< the connection ended before the response was complete
    };

    HttpError(Kind kind, const QString& message) : Error(message), kind(kind) {}

    Kind kind;
    /// The hash of the server's certificate if it isn't the pinned one.
    QByteArray certificateHash;
};
