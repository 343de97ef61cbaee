#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"

#include <forward_list>
#include <functional>

struct AIReply;

/// A question on its way to the model. It belongs to the conversation in which it was asked, whichever is on the screen
/// when the answer comes.
struct ChatRequest
{
    std::shared_ptr<ChatConversation> conversation;
    bool isDictated = false;
    QString modelName;
    bool offersActions = false;
    QString knowledge = {};           ///< what the model reads of the user's files
    QString answer = {};              ///< what has come of it
    QString heldBack = {};            ///< the end of that, which may become an agreed word and isn't shown yet
    QList<ChatMessage> outcomes = {}; ///< of earlier actions, which have come meanwhile
    std::stop_source stop = {};
    std::forward_list<std::stop_callback<std::function<void()>>> ends = {}; ///< what ends it as the user does
};

/// A model's whole reply as a message, without its reasoning.
ChatMessage answerOf(const QString& modelName, const QString& reply);

/// Whether the model says that the user asks for an action that it can't propose.
bool missesAction(const AIReply& reply);
/// Whether it says nothing else that the user would miss.
bool onlyMissesAction(const AIReply& reply);

/// What the window says below an answer, and no model reads: that its end is missing, or an action in it that can't be
/// read. `read` as in `ChatActions::takeFrom`.
std::optional<ChatMessage> noteOn(const AIReply& reply, bool offersActions, const QString& read);

/// What the user has read of an answer that will not be whole; nothing while it was only said that an action is coming.
QList<ChatMessage> begunAnswerOf(const ChatRequest& request);

/// Lets the judge look at an answer and tells the user what it objects to, if they want that for the chat. The answer
/// stays as it is. The subjects are those for which knowledge was searched.
Task<> judgeAnswer(QString question, QStringList subjects, QString answer);
