/*
 * Turns what goes wrong with the paired computer into an `AIServiceError` with a translated
 * message. Failures come in three ways: `fromTransport` takes those of the connection,
 * `fromStatus` takes complete responses that aren't a success, and `fromOllama` takes error lines
 * inside a streamed answer. The kind matters as much as the text: `RemoteQuorinMacService::reply`,
 * for example, looks for a missing model only after `Kind::other`.
 */
#include "remote/RemoteQuorinError.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/RetryAfter.h"
#include "base/text/Text.h"

#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;

QString RemoteQuorinError::excerpt(const QString& text)
{
    // Line breaks and runs of spaces are collapsed before the cut, so they don't use up the 300
    // characters.
    return firstCharacters(text.simplified(), 300);
}

AIServiceError RemoteQuorinError::notPaired()
{
    return {Kind::refused, qtTrId("remote.error.notPaired")};
}

AIServiceError RemoteQuorinError::modelNotSelected()
{
    return {Kind::refused, qtTrId("remote.error.modelNotSelected")};
}

AIServiceError RemoteQuorinError::modelGone(const QString& model)
{
    return {Kind::refused, qtTrId("remote.panel.modelGone").arg(model)};
}

AIServiceError RemoteQuorinError::invalidResponse()
{
    return {Kind::other, qtTrId("remote.error.invalidResponse")};
}

AIServiceError RemoteQuorinError::interrupted()
{
    return {Kind::connection, qtTrId("remote.error.interrupted")};
}

AIServiceError RemoteQuorinError::rateLimited(std::chrono::seconds pause)
{
    return {Kind::rateLimit, qtTrId("remote.error.rateLimited"), pause};
}

AIServiceError RemoteQuorinError::unauthorized()
{
    return {Kind::refused, qtTrId("remote.error.unauthorized")};
}

AIServiceError RemoteQuorinError::providerError(int statusCode, const QString& message)
{
    // A gateway status means that the server behind the other computer gave no proper answer. So
    // 502 counts as a connection problem, while 500 ends up as `Kind::other`.
    const bool isUnreachable = statusCode == 502 || statusCode == 504;
    return {isUnreachable       ? Kind::connection
            : statusCode == 403 ? Kind::refused
                                : Kind::other,
            qtTrId("remote.error.provider").arg(QString::number(statusCode), excerpt(message))};
}

AIServiceError RemoteQuorinError::fromStatus(const HttpResponse& response)
{
    // A body that isn't a JSON object gives an empty object here. The lookups then yield empty
    // strings, and the status or the raw body decides.
    const QJsonObject refusal = QJsonDocument::fromJson(response.body).object();
    const QString detail = refusal[u"detail"].toString();
    switch (response.status) {
    case 401:
        if (refusal[u"error"].toString() == "expired"_L1) // pairing again wouldn't help
            return {Kind::refused, qtTrId("remote.error.clocksDiffer").arg(excerpt(detail))};
        return unauthorized();
    case 403:
        return providerError(403, qtTrId("remote.error.forbidden"));
    case 429:
        // Without a wait time in the response, the pause is zero.
        return rateLimited(retryAfter(response).value_or(0s));
    case 502:
    case 504:
        return providerError(response.status, qtTrId("remote.error.ollamaUnreachable"));
    default:
        // It can't check which devices are paired.
        if (refusal[u"error"].toString() == "server_error"_L1)
            return {Kind::refused, qtTrId("remote.error.keyringLocked")};
        // A reason given in the JSON comes first. Otherwise the raw body is quoted if it's valid
        // text, and a general message stands in for an empty or binary one.
        if (!detail.isEmpty())
            return providerError(response.status, detail);
        const bool isText = !response.body.isEmpty() && response.body.isValidUtf8();
        return providerError(response.status,
                             isText ? QString::fromUtf8(response.body) : qtTrId("remote.error.requestFailed"));
    }
}

AIServiceError RemoteQuorinError::fromOllama(const HttpResponse& response, const QString& model)
{
    // Inside a stream the status was already sent as 200, so this failure comes as a line. A 502
    // without a body leads to the same error as a real 502.
    if (QJsonDocument::fromJson(response.body)[u"error"].toString() == "bad_gateway"_L1)
        return fromStatus({.status = 502});
    const AIServiceError failure = OllamaFailure::from(response, model);
    return {failure.kind, qtTrId("remote.error.ollama").arg(failure.message())};
}

AIServiceError RemoteQuorinError::fromTransport(const HttpError& error, const PairedHost& host)
{
    switch (error.kind) {
    case HttpError::Kind::cancelled:
        return {Kind::cancelled, error.message()};
    case HttpError::Kind::certificate: // trying again doesn't help
        return {Kind::refused, error.message()};
    case HttpError::Kind::connection:
        return {Kind::connection, qtTrId("remote.error.unreachable").arg(host.hostName)};
    case HttpError::Kind::timedOut:
        return {Kind::connection, qtTrId("remote.error.noAnswer").arg(host.hostName)};
    case HttpError::Kind::interrupted:
        return interrupted();
    default:
        // The remaining kinds, such as an invalid answer, keep their own text but count as
        // connection problems.
        return {Kind::connection, error.message()};
    }
}
