#pragma once

#include "actions/ActionRequest.h"
#include "base/Task.h"
#include "chat/ChatConversation.h"

/// Where the chat meets the action system.
namespace ChatActions {
/// Whether commands are recognised in it, and the actions that a model proposes are taken up.
bool areAllowed(const ChatConversation& conversation);

/// Gives tool servers that couldn't be reached earlier a moment to come back.
Task<> awaitTools(std::stop_token stop);
/// What tells the model about actions, to stand in front of all else; empty when the conversation offers none. The
/// present time has to follow somewhere.
QString offer(const ChatConversation& conversation);
/// The same with the time for a spoken question, to which tools alone offer nothing.
QString offerForDictation();

/// The request behind a plain command, which needs no model.
std::optional<ActionRequest> directIntent(const QString& question);

/// The action that an answer proposes. Its block is taken out of the answer.
std::optional<ActionRequest> takeFrom(ChatMessage& answer);
} // namespace ChatActions
