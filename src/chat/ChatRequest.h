#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"

#include <forward_list>
#include <functional>

struct AIReply;

/// A question that the model is working on. It belongs to the conversation in which it was asked, even if a different
/// one is on the screen when the answer arrives.
struct ChatRequest
{
    std::shared_ptr<ChatConversation> conversation;
    QString modelName;
    bool offersActions = false;
    QString prompt = {};              ///< what the model was asked
    QString knowledge = {};           ///< what the model reads from the user's files
    QString answer = {};              ///< the text so far
    QString heldBackText = {};        ///< the end of the text so far, not shown yet because it may begin a keyword
    QList<ChatMessage> outcomes = {}; ///< results of earlier actions that have arrived in the meantime
    std::stop_source stop = {};
    std::forward_list<std::stop_callback<std::function<void()>>> stopCallbacks = {}; ///< of other tokens that cancel it
};

/// Whether the model says that the user wants an action that it can't propose, and the rest of the reply is at most one
/// line.
bool onlyNeedsAction(const AIReply& reply);

/// Returns what the user has already read of an answer that won't be completed. Returns nothing if the window only said
/// that an action was coming.
QList<ChatMessage> partialAnswer(const ChatRequest& request);

/// If the judge is turned on for the chat, asks it to check an answer, and shows any objections. The answer itself
/// isn't changed. `subjects` are what was searched for in the user's files.
Task<> judgeAnswer(QString question, QStringList subjects, QString answer);
