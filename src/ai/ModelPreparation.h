#pragma once

#include "ai/prompts/FormattingContext.h"

#include <functional>

/// Gets a model on the user's own computer ready while they're still speaking or typing, because loading it and having
/// it read the instructions can take ten seconds. Failures are ignored, because the request itself will report them.
namespace ModelPreparation {
/// The request that will probably follow.
struct ExpectedRequest
{
    FormattingContext context;
    QString beginning = {}; ///< what the prompt begins with, if that's already known
};
/// Only calls `expected` if there's a model to get ready, because creating a prompt takes a moment.
void begin(const std::function<ExpectedRequest()>& expected);
/// Call this if there won't be a request.
void cancel();
} // namespace ModelPreparation
