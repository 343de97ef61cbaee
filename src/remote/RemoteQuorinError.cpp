#include "remote/RemoteQuorinError.h"

#include "ai/backends/RetryAfter.h"
#include "base/text/Text.h"

#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;

QString RemoteQuorinError::excerpt(const QString& text)
{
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

void RemoteQuorinError::throwIfClocksDiffer(const HttpResponse& response)
{
    if (response.status != 401)
        return;
    const QJsonObject refusal = QJsonDocument::fromJson(response.body).object();
    if (refusal[u"error"].toString() == "expired"_L1)
        throw AIServiceError(Kind::refused,
                             qtTrId("remote.error.clocksDiffer").arg(excerpt(refusal[u"detail"].toString())));
}

AIServiceError RemoteQuorinError::unauthorized()
{
    return {Kind::refused, qtTrId("remote.error.unauthorized")};
}

AIServiceError RemoteQuorinError::providerError(int statusCode, const QString& message)
{
    const bool isUnreachable = statusCode == 502 || statusCode == 504;
    return {isUnreachable       ? Kind::connection
            : statusCode == 403 ? Kind::refused
                                : Kind::other,
            qtTrId("remote.error.provider").arg(QString::number(statusCode), excerpt(message))};
}

AIServiceError RemoteQuorinError::fromStatus(const HttpResponse& response)
{
    switch (response.status) {
    case 401:
        return unauthorized();
    case 403:
        return providerError(403, qtTrId("remote.error.forbidden"));
    case 429:
        return rateLimited(retryAfter(response).value_or(0s));
    case 502:
    case 504:
        return providerError(response.status, qtTrId("remote.error.ollamaUnreachable"));
    default:
        const bool isText = !response.body.isEmpty() && response.body.isValidUtf8();
        return providerError(response.status,
                             isText ? QString::fromUtf8(response.body) : qtTrId("remote.error.requestFailed"));
    }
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
    default:
        return {Kind::connection, error.message()};
    }
}
