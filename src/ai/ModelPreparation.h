#pragma once

#include "ai/prompts/FormattingContext.h"

/// Gets a model on the user's own computer ready while they're still speaking or typing, because loading it and having
/// it read the instructions can take ten seconds. Failures are ignored, because the request itself will report them.
namespace ModelPreparation {
/// `context` and `beginning` are those of the request that will probably follow. Leave out the beginning if it isn't
/// known yet.
void begin(const FormattingContext& context, const QString& beginning = {});
/// Call this if there won't be a request.
void cancel();
} // namespace ModelPreparation
