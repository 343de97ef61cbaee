#pragma once

#include "base/Error.h"

/// Why a request brought no whole answer. An answer with an error status is an answer.
class HttpError : public Error
{
public:
    enum class Kind {
        badRequest,    ///< the address or a header can't be sent
        connection,    ///< nobody answers there
        certificate,   ///< somebody else may answer there
        timedOut,      ///< one of the request's limits has passed
        cancelled,     ///< the caller stopped it
        redirected,    ///< the server names another address, which must not get this request
        invalidAnswer, ///< what came isn't HTTP
        interrupted,   ///< the connection ended before the answer did
    };

    HttpError(Kind kind, const QString& message) : Error(message), kind(kind) {}

    Kind kind;
};
