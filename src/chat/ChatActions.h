#pragma once

#include "actions/ActionResult.h"
#include "base/Task.h"
#include "chat/ChatConversation.h"

/// Where the chat meets the action system.
namespace ChatActions {
/// Whether plain commands are recognised in it.
bool areAllowed(const ChatConversation& conversation);
/// Whether the model may propose actions in it.
bool areOffered(const ChatConversation& conversation);
/// Whether it may propose none there, although some are switched on.
bool canBeOffered(const ChatConversation& conversation);

/// Whether the user hasn't switched on their mail or calendar.
bool isSomeOff();

/// Gives tool servers that couldn't be reached earlier a moment to come back.
Task<> awaitTools(std::stop_token stop);
/// Whether a text that isn't the user's stands in it, and may give the model orders: of a tool, a file, a selection or
/// a briefing.
bool holdsOutsideText(const ChatConversation& conversation);
/// What tells the model about actions, or how to say that the user wants one, to stand in front of all else.
QString offer(const ChatConversation& conversation);
/// Has to follow it somewhere. It's apart because it changes, and a local model reads again what follows a change.
QString time();
/// Both for a spoken question, to which tools alone offer nothing.
QString offerForDictation();

/// The request behind a plain command, which needs no model.
std::optional<ActionRequest> directIntent(const QString& question);

/// The actions that an answer proposes. Their blocks are taken out of what is shown of it, but for those that may be
/// examples. One that stood in what the model has read, such as a selection, is a quotation.
QList<ActionRequest> takeFrom(ChatMessage& answer, const QString& read);
/// Takes out those, too, once all that the answer to this question proposes is done. False when there were none.
bool takeOutDone(ChatConversation& conversation, const ChatMessage& question);

/// What is shown while a plain command runs.
ChatMessage statusOf(const ActionRequest& action);
/// Proposes an action. When only the user knows what it is about, the outcome is a question, with the list in which
/// they find the answer. Guests of an event aren't invited, and the outcome says so.
Task<ActionResult> carryOut(ActionRequest action);
/// The outcome as a turn of the conversation.
ChatMessage outcomeOf(const ActionResult& result);
} // namespace ChatActions
