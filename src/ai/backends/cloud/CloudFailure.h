#pragma once

#include "ai/AIServiceError.h"
#include "ai/backends/cloud/CloudAnswer.h"
#include "base/http/Http.h"

/// What went wrong with the model of a cloud service, sorted and in words for the user.
namespace CloudFailure {
AIServiceError from(const AIService& service, const HttpError& error);

/// From an answer with an error status, or one that isn't JSON.
AIServiceError from(const AIService& service, const HttpResponse& response);

/// From an answer that brought no text to use.
AIServiceError from(const AIService& service, CloudAnswer::End end);

AIServiceError missingModel(const AIService& service);
} // namespace CloudFailure
