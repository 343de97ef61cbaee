#pragma once

#include "chat/ChatAttachment.h"

#include <optional>
#include <QDateTime>
#include <QStringList>

/// One question or answer, or the outcome of an action.
struct ChatMessage
{
    enum class Role { user, assistant, outcome };

    Role role;
    QString content; ///< as it is shown and stored; of a question with files their names alone
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    QString modelName = {}; ///< of an answer: who gave it

    bool isUnasked = false; ///< of a briefing: never stored

    // Of a question, and never stored.
    QList<ChatAttachment> attachments = {}; ///< its files
    QStringList unreadFiles = {};           ///< those of earlier questions that its model no longer read

    // Of actions, whose conversations are never stored.
    QString forModel = {};                ///< what the model reads in place of the content
    bool isStatus = false;                ///< it says what is being done, and goes when something follows
    std::optional<QString> whenDone = {}; ///< the answer without those that might have been examples

    /// Of a question that is asked again: when that was first done. The model doesn't read what has come since, or it
    /// would answer "as before". Never stored.
    QDateTime firstAsked = {};

    bool operator==(const ChatMessage&) const = default;
};
