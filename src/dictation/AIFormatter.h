#pragma once

#include "base/Task.h"
#include "config/FormattingContext.h"

/// Has the language model make a finished text of what was dictated.
namespace AIFormatter {
/// When no model can do it, the text as it was spoken; empty when the user gives up.
Task<QString> finishedText(QString spoken, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
