#pragma once

#include "ai/AIServiceError.h"
#include "base/Http.h"

/// The failures of a request to the other machine.
namespace RemoteQuorinError {

AIServiceError notPaired();
AIServiceError modelNotSelected();
AIServiceError invalidResponse();
AIServiceError rateLimited();
/// For a 401: this machine was revoked over there, or the two clocks differ.
AIServiceError unauthorized(const HttpResponse& response);
AIServiceError providerError(int statusCode, const QString& message);

/// For any status but 200.
AIServiceError ofStatus(const HttpResponse& response);
AIServiceError ofTransport(const HttpError& error);

} // namespace RemoteQuorinError
