#pragma once

#include "ai/AIServiceError.h"
#include "base/http/Http.h"
#include "remote/PairedHost.h"

/// Errors for requests to the other computer.
namespace RemoteQuorinError {

AIServiceError notPaired();
AIServiceError modelNotSelected();
AIServiceError modelGone(const QString& model);
AIServiceError invalidResponse();
/// The connection ended before the answer was complete.
AIServiceError interrupted();
AIServiceError rateLimited(std::chrono::seconds pause = {});
AIServiceError unauthorized();
AIServiceError providerError(int statusCode, const QString& message);

/// Returns the error for a response with any status except 200.
AIServiceError fromStatus(const HttpResponse& response);
AIServiceError fromTransport(const HttpError& error, const PairedHost& host);
/// Throws if the status is 401 because the computers' clocks differ, which pairing again wouldn't fix.
void throwIfClocksDiffer(const HttpResponse& response);

/// Shortens the other computer's message to one line that fits into an error message.
QString excerpt(const QString& text);

} // namespace RemoteQuorinError
