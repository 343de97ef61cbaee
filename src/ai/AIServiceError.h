#pragma once

#include "base/EnumTable.h"
#include "base/Error.h"

#include <chrono>

/// A request that didn't get an answer. The message is for the user; code checks the kind.
class AIServiceError : public Error
{
public:
    enum class Kind {
        connection,
        refused,   ///< trying again is pointless until the user changes something, such as the key or the model
        exhausted, ///< the credit or the day's requests are used up
        rateLimit,
        promptTooLarge,
        cancelled,
        locked,  ///< the API key or the pairing is in a keyring that is locked
        missing, ///< the user hasn't set up a model yet
        other,
    };

    AIServiceError(Kind kind, const QString& message, std::chrono::seconds pause = {})
        : Error(message), kind(kind), pause(pause)
    {
    }

    Kind kind;
    std::chrono::seconds pause; ///< how long a busy service asks to wait; zero if it doesn't say
};

inline constexpr auto aiServiceErrorNames = enumTable<AIServiceError::Kind, QStringView>({
    {AIServiceError::Kind::connection, u"connection"},
    {AIServiceError::Kind::refused, u"refused"},
    {AIServiceError::Kind::exhausted, u"exhausted"},
    {AIServiceError::Kind::rateLimit, u"rate limit"},
    {AIServiceError::Kind::promptTooLarge, u"prompt too large"},
    {AIServiceError::Kind::cancelled, u"cancelled"},
    {AIServiceError::Kind::locked, u"keyring locked"},
    {AIServiceError::Kind::missing, u"no model"},
    {AIServiceError::Kind::other, u"other"},
});

/// The kind's name for the log.
constexpr QStringView name(AIServiceError::Kind kind)
{
    return aiServiceErrorNames[int(kind)];
}

/// What the log may say about a failed request. The error's message may contain what the user wrote, because some
/// vendors repeat the request in it.
inline QStringView kindForLog(const std::exception& error)
{
    const auto* const known = dynamic_cast<const AIServiceError*>(&error);
    return name(known ? known->kind : AIServiceError::Kind::other);
}
