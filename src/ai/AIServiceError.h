#pragma once

#include "base/EnumTable.h"
#include "base/Error.h"

#include <chrono>

/// A request that got no answer. The message is for the user; code goes by the kind.
class AIServiceError : public Error
{
public:
    enum class Kind {
        connection,
        refused, ///< asking again is no use until the user changes something: the key, the credit, the model
        rateLimit,
        promptTooLarge,
        cancelled,
        locked,  ///< the API key, or the pairing, lies in a keyring that is locked
        missing, ///< the user has set up no model yet
        other,
    };

    AIServiceError(Kind kind, const QString& message, std::chrono::seconds pause = {})
        : Error(message), kind(kind), pause(pause)
    {
    }

    const Kind kind;
    const std::chrono::seconds pause; ///< that a busy service asks for; none when it doesn't say
};

inline constexpr auto aiServiceErrorNames = enumTable<AIServiceError::Kind, QStringView>({
    {AIServiceError::Kind::connection, u"connection"},
    {AIServiceError::Kind::refused, u"refused"},
    {AIServiceError::Kind::rateLimit, u"rate limit"},
    {AIServiceError::Kind::promptTooLarge, u"prompt too large"},
    {AIServiceError::Kind::cancelled, u"cancelled"},
    {AIServiceError::Kind::locked, u"keyring locked"},
    {AIServiceError::Kind::missing, u"no model"},
    {AIServiceError::Kind::other, u"other"},
});

/// For the log.
constexpr QStringView name(AIServiceError::Kind kind)
{
    return aiServiceErrorNames[int(kind)];
}
