#pragma once

#include "ai/AIServiceError.h"
#include "ai/backends/cloud/CloudAnswer.h"
#include "base/http/Http.h"

/// Turns failures of a cloud service into errors with a message for the user.
namespace CloudFailure {
AIServiceError from(const AIService& service, const HttpError& error);

/// Returns the error for a response with an error status, or one that isn't JSON.
AIServiceError from(const AIService& service, const HttpResponse& response);

/// Returns the error for an answer without usable text.
AIServiceError from(const AIService& service, CloudAnswer::End end);

AIServiceError missingModel(const AIService& service);
} // namespace CloudFailure
