#pragma once

#include "base/Error.h"

/// A request that got no complete response. An error status such as 404 is a response, not an HttpError.
class HttpError : public Error
{
public:
    enum class Kind {
        badRequest,    ///< the address or a header can't be sent
        connection,    ///< the server can't be reached
        certificate,   ///< the server's TLS certificate isn't trusted
        timedOut,      ///< one of the request's limits has passed
        cancelled,     ///< the caller stopped it
        redirected,    ///< the server names another address, which must not get this request
        invalidAnswer, ///< what came isn't HTTP
        interrupted,   ///< the connection ended before the answer did
    };

    HttpError(Kind kind, const QString& message) : Error(message), kind(kind) {}

    Kind kind;
    /// The hash of the certificate that a server showed in place of the pinned one.
    QByteArray certificateHash;
};
