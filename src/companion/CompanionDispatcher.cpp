/*
 * Takes a request through its route's checks, the handler and the bookkeeping. The route and its
 * restrictions come first, then authentication, so a forbidden request doesn't reach the verifier.
 * The handler and a streamed response share one stop token, which combines the caller's
 * disconnection with the end of the pairing.
 */
#include "companion/CompanionDispatcher.h"

#include "base/EitherStop.h"
#include "companion/devices/CompanionAuthError.h"

using namespace Qt::StringLiterals;

namespace {

CompanionHTTPResponse forbidden(const QString& detail)
{
    return CompanionHTTPResponse::refusal(403, u"endpoint_forbidden"_s, detail);
}

CompanionHTTPResponse refusalOf(const CompanionAuthError& error)
{
    CompanionHTTPResponse response = CompanionHTTPResponse::refusal(error.status(), error.code(), error.message());
    // Tells a caller that was slowed down how many seconds to wait.
    if (error.kind == CompanionAuthError::Kind::rateLimited)
        response.headers.insert("Retry-After", QByteArray::number(error.retryAfterSeconds));
    return response;
}

/// Revoking the pairing also ends a response that is being streamed.
Task<> streamWhilePaired(std::shared_ptr<EitherStop> end, CompanionHTTPResponse::Stream stream,
                         CompanionResponseWriter* writer, std::stop_token)
{
    // The bound pointer keeps the combined stop alive for as long as the stream function exists,
    // which is after dispatch() has returned.
    co_await stream(writer, end->token());
}

} // namespace

CompanionDispatcher::CompanionDispatcher(QList<CompanionRoute> routes, CompanionPairedDevices& devices,
                                         CompanionAuditLog& auditLog)
    : m_routes(std::move(routes)), m_devices(devices), m_auditLog(auditLog), m_auth(devices)
{
}

Task<CompanionHTTPResponse> CompanionDispatcher::dispatch(CompanionHTTPRequest request, bool mobileFeaturesActive,
                                                          std::stop_token stop)
{
    const auto route = std::ranges::find_if(m_routes, [&](const CompanionRoute& route) {
        return route.method == request.method && route.path == request.path;
    });
    // An unknown route and a loopback route called from elsewhere get the same answer, so the
    // caller can't tell them apart.
    if (route == m_routes.end() || (route->requiresLoopback && !request.isLoopback))
        co_return forbidden(u"This endpoint is not exposed by the Quorin companion proxy."_s);
    if (route->requiresMobile && !mobileFeaturesActive)
        co_return forbidden(u"The LLM Host is turned off on this computer."_s);
    std::optional<QUuid> caller;
    try {
        if (route->requiresAuth)
            caller = (co_await m_auth.verify(request.header("Authorization"))).deviceId;
    } catch (const CompanionAuthError& error) {
        co_return refusalOf(error);
    }

    // Without a caller, this is an empty token, on which a stop is never requested.
    const std::stop_token pairing = caller ? m_devices.pairingOf(*caller) : std::stop_token();
    const auto end = std::make_shared<EitherStop>(std::move(stop), pairing);
    CompanionHTTPResponse response = co_await route->handler(std::move(request), end->token());
    // The device may have been removed while the handler was working. Its response is dropped, and
    // onSent(false) lets the handler know that it wasn't delivered.
    if (pairing.stop_requested()) {
        if (response.onSent)
            response.onSent(false);
        co_return refusalOf(CompanionAuthError(CompanionAuthError::Kind::unknownDevice));
    }
    if (response.stream)
        response.stream = std::bind_front(streamWhilePaired, end, response.stream);

    if (caller)
        m_devices.touchLastSeen(*caller, QDateTime::currentDateTimeUtc());
    // Don't log strangers' refused requests, which could push the requests of known devices out of the log.
    if (route->isAudited && (caller || response.status < 400))
        m_auditLog.record(caller, QString::fromUtf8(route->method + ' ' + route->path), response.status,
                          response.body.size());
    co_return response;
}
