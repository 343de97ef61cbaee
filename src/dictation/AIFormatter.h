#pragma once

#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"
#include "dictation/Transcript.h"

/// Has the language model make a finished text of what was dictated.
namespace AIFormatter {
struct Result
{
    QString text = {}; ///< empty when there is nothing to paste
    /// What the model takes the words for. Unknown when it has only repeated a typed line, which may be an order, and
    /// the text would take the place of the selection.
    Transcript::Purpose purpose = Transcript::Purpose::text;
};

/// When no model can do it, the text as it was spoken. A typed command, and words that may be about the selection, are
/// never returned as they are, where they would replace it, nor are any words that Ollama may yet finish: the result is
/// empty, the words are on the clipboard, and the user is told without being waited for.
Task<Result> finishedText(Transcript transcript, FormattingContext context, std::stop_token stop);
} // namespace AIFormatter
