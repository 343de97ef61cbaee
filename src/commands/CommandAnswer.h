#pragma once

#include "ai/ReplyText.h"
#include "base/Task.h"
#include "commands/CustomVoiceCommand.h"
#include "dictation/Transcript.h"

struct CommandAnswer
{
    ReplyText reply = {};     ///< without a text when the user cancelled it
    bool isUsersText = false; ///< the words were no order, but are to take the selection's place
};

/// What the model answers to a command. Throws an Error when it fails or answers nothing, and when half an answer would
/// be pasted or copied unseen.
Task<CommandAnswer> answerTo(CustomVoiceCommand command, Transcript transcript, std::stop_token stop);
