#pragma once

#include "ai/AIServiceError.h"
#include "base/http/Http.h"

/// Explains what went wrong with Ollama, and what the user can do about it.
namespace OllamaFailure {
AIServiceError from(const HttpError& error);

/// For an error response. If it comes from Ollama itself, its body is JSON.
AIServiceError from(const HttpResponse& response, const QString& model);

AIServiceError notInstalled(const QString& model);

/// For a model that turns out not to run on this computer.
AIServiceError passedOn(const QString& model);

AIServiceError promptTooLarge(const QString& model);

/// For an answer that ended before its last line.
AIServiceError interrupted();

/// For a response that isn't Ollama's, such as a proxy's page or half a line.
AIServiceError unreadable();
} // namespace OllamaFailure
