#pragma once

#include "ai/AIServiceError.h"
#include "base/http/Http.h"

/// The failures of a request to the other machine.
namespace RemoteQuorinError {

AIServiceError notPaired();
AIServiceError modelNotSelected();
AIServiceError modelGone(const QString& model);
AIServiceError invalidResponse();
/// The answer ended before it was whole.
AIServiceError interrupted();
AIServiceError rateLimited(std::chrono::seconds pause = {});
AIServiceError unauthorized();
AIServiceError providerError(int statusCode, const QString& message);

/// For any status but 200.
AIServiceError ofStatus(const HttpResponse& response);
AIServiceError ofTransport(const HttpError& error);
/// For the 401 that pairing again wouldn't mend.
void throwIfClocksDiffer(const HttpResponse& response);

/// As much of the other machine's words as fits into a message, on one line.
QString excerpt(const QString& text);

} // namespace RemoteQuorinError
