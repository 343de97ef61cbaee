#pragma once

#include "ai/AIServiceError.h"
#include "base/http/Http.h"

/// Explains what went wrong with Ollama, and what the user can do about it.
namespace OllamaFailure {
AIServiceError from(const HttpError& error);

/// Returns the error for a response with an error status. If Ollama itself sent the response, its body is JSON.
AIServiceError from(const HttpResponse& response, const QString& model);

AIServiceError notInstalled(const QString& model);

/// Returns the error for a model that turns out not to run on this computer.
AIServiceError runsInCloud(const QString& model);

AIServiceError promptTooLarge(const QString& model);

/// Returns the error for an answer that ended before its last line.
AIServiceError interrupted();

/// Returns the error for a response that isn't Ollama's, such as a proxy's page or half a line.
AIServiceError unreadable();
} // namespace OllamaFailure
