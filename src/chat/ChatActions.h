#pragma once

#include "actions/ActionResult.h"
#include "base/Task.h"
#include "chat/ChatConversation.h"

/// Connects the chat to the action system.
namespace ChatActions {
/// Whether simple commands are recognized in this conversation.
bool allowsCommands(const ChatConversation& conversation);
/// Whether the model may propose actions in this conversation.
bool areOffered(const ChatConversation& conversation);
/// Whether the model can't propose actions in this conversation yet, but could after `ChatController::allowActions`.
bool canBeOffered(const ChatConversation& conversation);

/// Whether email or the calendar is turned off.
bool isAnyDisabled();

/// Gives tool servers that couldn't be reached before a moment to reconnect.
Task<> awaitTools(std::stop_token stop);
/// Whether the conversation has any text that isn't the user's, and might give the model instructions: from a tool, a
/// file, the knowledge base, a selection, or a briefing.
bool containsUntrustedText(const ChatConversation& conversation);
/// Explains the available actions to the model. This text belongs at the very beginning of the prompt. If automation is
/// turned on, add `currentTime` somewhere after it.
QString offer(const ChatConversation& conversation);
QString currentTime(const ChatConversation& conversation);
/// An example of an action for the model. Empty unless the question is known to ask for an action. This text belongs
/// right before the question. Without an example, small models only claim to have done something. But if every prompt
/// had one, they'd also propose an action when the user only wants an answer.
QString example(const ChatMessage& question);
/// Tells a model without actions how to say that the user wants one. Otherwise, the model would claim that it can't
/// read emails, and users would never learn that Quorin can. Put this text last: small models refuse to write emails if
/// it comes first, or if it says what they can't do.
QString instruction(const ChatConversation& conversation);
/// Returns the offer and the time for a dictated question. Doesn't offer tools if automation is turned off.
QString offerForDictation();

/// Recognizes a simple command, which doesn't need a model.
std::optional<ActionRequest> directIntent(const QString& question);

/// Returns the actions that an answer proposes, and removes their blocks from the visible text, except for blocks
/// that may be examples. Ignores actions that are quoted from something the model has read, such as the selected
/// text.
QList<ActionRequest> extractActions(ChatMessage& answer, const QString& readText);
/// Call this once all actions in the answer to this question have been carried out. Removes the blocks that were left
/// in the answer because they could have been examples. Returns false if there were none.
bool removeDoneActions(ChatConversation& conversation, const ChatMessage& question);

/// Whether the model may have guessed which email or event the user means. It only knows for certain if the user has
/// mentioned the number since the last result.
bool mayHaveGuessedNumber(const ActionRequest& action, const ChatConversation& conversation,
                          const ChatMessage& question);

/// Whether the same action has already changed something in this conversation. Small models sometimes repeat one, such
/// as when the user says thank you.
bool wasDone(const ActionRequest& action, const ChatConversation& conversation);

/// Whether the user has rejected the latest action of this kind. Small models propose it again, even after "Never
/// mind."
bool wasRejected(const ActionRequest& action, const ChatConversation& conversation);

/// Whether the action adds an event that an earlier question has already led to, perhaps at another time. "Make it
/// four" should move the event, but small models add another one.
bool mayDuplicateEvent(const ActionRequest& action, const ChatConversation& conversation, const ChatMessage& question);

/// What the user has typed, and the results of email actions. An email address that isn't in this text may have been
/// invented by the model.
QString knownText(const ChatConversation& conversation);

/// The message to show while a simple command is carried out.
ChatMessage statusOf(const ActionRequest& action);
/// Proposes an action. If something is missing that only the user knows, the result is a question, along with a list in
/// which they can find the answer. If an event has guests, the result says that they weren't invited. Pass what
/// the function `wasDone` has returned.
Task<ActionResult> carryOut(ActionRequest action, bool wasDone);
/// The result as a message in the conversation.
ChatMessage outcomeOf(const ActionResult& result);
/// The text of a result that isn't shown below its question, and therefore also names the question.
QString outcomeOfEarlier(const QString& question, const QString& outcome);
} // namespace ChatActions
