#pragma once

#include "base/Error.h"

/// A request that got no answer. The message is for the user; code goes by the kind.
class AIServiceError : public Error
{
public:
    enum class Kind { connection, refusedKey, rateLimit, promptTooLarge, cancelled, other };

    AIServiceError(Kind kind, const QString& message) : Error(message), kind(kind) {}

    const Kind kind;
};

inline constexpr QStringView aiServiceErrorNames[] = {u"connection",       u"refused key", u"rate limit",
                                                      u"prompt too large", u"cancelled",   u"other"};

/// For the log.
constexpr QStringView name(AIServiceError::Kind kind)
{
    return aiServiceErrorNames[int(kind)];
}
