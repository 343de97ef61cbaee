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
/// Returns the error for a line of a streamed answer that says why Ollama failed.
AIServiceError fromOllama(const HttpResponse& response, const QString& model);
AIServiceError fromTransport(const HttpError& error, const PairedHost& host);

/// Shortens the other computer's message to one line that fits into an error message.
QString excerpt(const QString& text);

} // namespace RemoteQuorinError
