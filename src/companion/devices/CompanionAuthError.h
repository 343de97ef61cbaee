#pragma once

#include "base/Error.h"

/// Why a token was refused. The message, status, and code are sent to the caller.
class CompanionAuthError : public Error
{
public:
    enum class Kind {
        malformed,
        unsupportedAlgorithm,
        unknownDevice,
        badSignature,
        expired,
        clockSkew,
        rateLimited,
        devicesUnreadable,
    };

    explicit CompanionAuthError(Kind kind, int retryAfterSeconds = 0);

    int status() const;
    QString code() const;

    const Kind kind;
    const int retryAfterSeconds; ///< only set for `rateLimited`
};
