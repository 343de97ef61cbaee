#pragma once

#include "ai/ReplyText.h"
#include "base/Task.h"
#include "commands/CustomVoiceCommand.h"
#include "dictation/Transcript.h"

struct CommandAnswer
{
    ReplyText reply = {};    ///< the text is empty if the user canceled
    bool isUserText = false; ///< the user's words were the new text for the selection, not a request
};

/// Asks the model to carry out a command. Throws an Error if the model fails or its answer is empty. An incomplete
/// answer is also an Error if it would be pasted or copied, because the user might not notice.
Task<CommandAnswer> answerTo(CustomVoiceCommand command, Transcript transcript, std::stop_token stop);
