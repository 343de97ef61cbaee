#pragma once

#include "ai/AIServiceError.h"
#include "base/http/Http.h"

/// What went wrong with Ollama, in words that tell the user what to do.
namespace OllamaFailure {
AIServiceError from(const HttpError& error);

/// From an error response, whose body is JSON when it is Ollama's own.
AIServiceError from(const HttpResponse& response, const QString& model);

AIServiceError notInstalled(const QString& model);

/// Only now it is known that the model isn't on this machine.
AIServiceError passedOn(const QString& model);

AIServiceError promptTooLarge(const QString& model);

/// The answer ended before its last line.
AIServiceError interrupted();

/// What came isn't Ollama's: a proxy's page, or half a line.
AIServiceError unreadable();
} // namespace OllamaFailure
