#pragma once

#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyText.h"
#include "base/Task.h"
#include "dictation/Transcript.h"

/// Lets the language model turn dictated words into finished text.
namespace AIFormatter {
struct Result
{
    ReplyText reply = {}; ///< empty if there's nothing to paste
    /// What the model thinks the words are for. `unknown` if it only repeated them, although they may be a request to
    /// change the selected text.
    Transcript::Purpose purpose = Transcript::Purpose::text;
    bool lacksKnowledge = false; ///< the user asked for a text, but their files couldn't be searched for it
};

/// Throws an AIServiceError if no model has finished the text.
Task<Result> finishedText(Transcript transcript, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
