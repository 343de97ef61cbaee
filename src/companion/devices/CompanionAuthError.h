#pragma once

#include "base/Error.h"

/// A token that is refused. Message, status and code are what the caller is sent.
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
    const int retryAfterSeconds; ///< for `rateLimited`
};
