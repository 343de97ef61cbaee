/*
 * Turns the failures of an Ollama server into errors with a translated text. One `from` handles
 * requests that got no usable response, the other handles responses with an error status. The
 * remaining functions each describe one situation, and callers that detect it themselves use them
 * directly. The kind matters as much as the text, because callers such as `OllamaQuestion::adapt`
 * decide by it whether to try again.
 */
#include "ai/backends/ollama/OllamaFailure.h"

#include "ai/backends/RetryAfter.h"
#include "base/text/Text.h"
#include "config/Settings.h"

#include <QJsonDocument>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;

namespace {
/// If Ollama is on another computer, the network is the likely reason, and the address may be wrong.
AIServiceError connectionFailure(const char* onThisComputer, const char* elsewhere)
{
    // Only the text for another computer gets the address as an argument.
    const Settings& settings = Settings::shared();
    return {Kind::connection, settings.otherOllamaHost().isEmpty() ? qtTrId(onThisComputer)
                                                                   : qtTrId(elsewhere).arg(settings.ollamaBaseURL())};
}
} // namespace

AIServiceError OllamaFailure::from(const HttpError& error)
{
    switch (error.kind) {
    case HttpError::Kind::cancelled:
        return {Kind::cancelled, error.message()};
    case HttpError::Kind::badRequest:
        return {Kind::connection, qtTrId("ollamaFailure.badAddress")};
    case HttpError::Kind::connection:
        // `QT_TRID_NOOP` only marks the ids for the translation tools. `connectionFailure` chooses
        // one of them and translates it.
        return connectionFailure(QT_TRID_NOOP("ollamaFailure.notRunning"), QT_TRID_NOOP("ollamaFailure.unreachable"));
    case HttpError::Kind::timedOut:
        return connectionFailure(QT_TRID_NOOP("ollamaFailure.timedOut"), QT_TRID_NOOP("ollamaFailure.noAnswer"));
    case HttpError::Kind::certificate:
        return {Kind::connection, qtTrId("ollamaFailure.badCertificate")};
    case HttpError::Kind::interrupted:
        return interrupted();
    case HttpError::Kind::redirected:
    case HttpError::Kind::invalidAnswer:
        return unreadable();
    }
    // Each case above returns. As there's no `default`, compilers can warn about a kind that's
    // missing.
    Q_UNREACHABLE();
}

AIServiceError OllamaFailure::from(const HttpResponse& response, const QString& model)
{
    const int status = response.status;
    if (status == 429 || status == 503) // checked first, because a proxy sends a web page with these codes
        return {Kind::rateLimit, qtTrId("ollamaFailure.busy"), retryAfter(response).value_or(0s)};
    // If the body isn't JSON, or `error` isn't a string, the reason is empty, and the response
    // counts as unreadable whatever its status is.
    const QString reason = QJsonDocument::fromJson(response.body)[u"error"].toString();
    if (reason.isEmpty())
        return unreadable();
    // Requests that aren't about a certain model pass an empty name, so their 404 gets the general
    // text at the end.
    if (status == 404 && !model.isEmpty())
        return notInstalled(model);
    if (status == 401 || status == 403)
        return {Kind::refused, qtTrId("ollamaFailure.refused").arg(model)};

    // Don't look for "context" alone: "context canceled" and "context deadline exceeded" are Go's messages for a
    // cancellation and a timeout.
    static const QRegularExpression tooLarge(u"context (length|size|window)"_s);
    // For example, "context length exceeded" matches, but "context canceled" doesn't.
    if (reason.contains(tooLarge))
        return promptTooLarge(model);
    // Has the same kind as a prompt that's too large, because a shorter context needs less memory.
    // So `OllamaQuestion::adapt` tries another length for this error too.
    if (reason.contains("system memory"_L1))
        return {Kind::promptTooLarge, qtTrId("ollamaFailure.memory").arg(model)};
    return {Kind::other, qtTrId("ollamaFailure.other").arg(firstCharacters(reason, 300))};
}

AIServiceError OllamaFailure::notInstalled(const QString& model)
{
    if (model.isEmpty())
        return {Kind::other, qtTrId("ollamaFailure.noModel")};
    return {Kind::other, qtTrId("ollamaFailure.notInstalled").arg(model)};
}

AIServiceError OllamaFailure::runsInCloud(const QString& model)
{
    return {Kind::other, qtTrId("ollamaFailure.passedOn").arg(model)};
}

AIServiceError OllamaFailure::promptTooLarge(const QString& model)
{
    return {Kind::promptTooLarge, qtTrId("ollamaFailure.promptTooLarge").arg(model)};
}

AIServiceError OllamaFailure::interrupted()
{
    return {Kind::connection, qtTrId("ollamaFailure.interrupted")};
}

AIServiceError OllamaFailure::unreadable()
{
    return connectionFailure(QT_TRID_NOOP("ollamaFailure.unreadable"), QT_TRID_NOOP("ollamaFailure.otherServer"));
}
