#pragma once

#include "base/Task.h"
#include "config/FormattingContext.h"
#include "dictation/Transcript.h"

/// Has the language model make a finished text of what was dictated.
namespace AIFormatter {
/// When no model can do it, the text as it was spoken; empty when the user gives up. A typed command is
/// never returned as it is, where it would replace the selection: the user is told, and the result is empty.
Task<QString> finishedText(Transcript transcript, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
