#pragma once

#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyText.h"
#include "base/Task.h"
#include "dictation/Transcript.h"

/// Has the language model make a finished text of what was dictated.
namespace AIFormatter {
struct Result
{
    ReplyText reply = {}; ///< without a text when there is nothing to paste
    /// What the model takes the words for. Unknown when it has only repeated them, and they may be an order about the
    /// selection, whose place they would take.
    Transcript::Purpose purpose = Transcript::Purpose::text;
};

/// Throws an AIServiceError when no model has finished the text.
Task<Result> finishedText(Transcript transcript, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
