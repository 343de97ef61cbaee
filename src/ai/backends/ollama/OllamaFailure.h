#pragma once

#include "ai/AIServiceError.h"
#include "base/http/HttpError.h"

/// What went wrong with Ollama, in words that tell the user what to do.
namespace OllamaFailure {
AIServiceError from(const HttpError& error);

/// From the JSON body of Ollama's error response.
AIServiceError from(int status, const QByteArray& document, const QString& model);

AIServiceError notInstalled(const QString& model);

AIServiceError promptTooLarge(const QString& model);

/// The answer ended before its last line.
AIServiceError interrupted();

/// What came isn't Ollama's: a proxy's page, or half a line.
AIServiceError unreadable();
} // namespace OllamaFailure
