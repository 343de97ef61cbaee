#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatMessage.h"

/// The result of a request.
struct ChatOutcome
{
    QList<ChatMessage> messages = {};                  ///< to be shown; the last one may say what went wrong
    std::optional<ChatMessage> withdrawnQuestion = {}; ///< not sent, and removed from its conversation
    QList<ActionRequest> actions = {};                 ///< the actions that the answer proposes
    bool hasFailed = false;                            ///< the request has failed, at least partly
};
