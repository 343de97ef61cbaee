#pragma once

#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"

/// Sends a finished prompt to the current model, in the program's own name. Throws the model's error, which is of the
/// kind `cancelled` when the time is over.
Task<QString> askModel(QString prompt, Background background, std::chrono::milliseconds limit,
                       std::stop_token stop = {});
