#pragma once

#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyText.h"
#include "base/Task.h"
#include "dictation/Transcript.h"

/// Lets the language model turn dictated words into finished text.
namespace AIFormatter {
struct Result
{
    ReplyText reply = {};                                    ///< empty if there's nothing to paste
    Transcript::Purpose purpose = Transcript::Purpose::text; ///< what the model thinks the words are for
    bool lacksKnowledge = false; ///< the user asked for a text, but their files couldn't be searched for it
    /// The model only repeated the words, although they may be a request to change the selected text.
    bool isRequestRepeated = false;
};

/// Throws an AIServiceError if no model has finished the text.
Task<Result> finishedText(Transcript transcript, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
