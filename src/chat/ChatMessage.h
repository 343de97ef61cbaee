#pragma once

#include "storage/ChatAttachment.h"

#include <optional>
#include <QDateTime>
#include <QStringList>

/// A question, an answer, or the result of an action.
struct ChatMessage
{
    enum class Role { user, assistant, outcome };

    Role role;
    QString content; ///< the text that is shown and stored; for a question with files, this includes only their names
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    QString modelName = {}; ///< for an answer: the model that gave it

    bool isUnsolicited = false;  ///< part of a briefing; never stored
    bool lacksKnowledge = false; ///< the user's files might have helped, but couldn't be searched

    // For questions. These members are never stored.
    QList<ChatAttachment> attachments = {}; ///< the question's files
    QStringList unreadFiles = {};           ///< files from earlier questions that the model didn't read this time
    bool asksForAction = false;             ///< a model has said so, or the words are a common request

    /// The user may have asked for something that Quorin isn't set up for. The message has a button to set it up. Never
    /// stored.
    QString requestToSetUp = {};

    // For actions. Their conversations aren't stored.
    QString forModel = {};                       ///< what the model reads instead of `content`
    bool isStatus = false;                       ///< only says what is being done, and disappears with the result
    std::optional<QString> contentWhenDone = {}; ///< shown once the actions are done; without possible examples

    /// For a question that is asked again: when it was first asked. The model doesn't get to read anything after that,
    /// or it would answer "as before". Never stored.
    QDateTime firstAsked = {};

    bool operator==(const ChatMessage&) const = default;
};
