#pragma once

#include "actions/NumberedLists.h"
#include "chat/ChatMessage.h"

#include <optional>
#include <QList>
#include <QUuid>

struct ChatConversation
{
    QUuid id = QUuid::createUuid();
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;
    QList<ChatMessage> messages = {};
    std::optional<QString> aiSummary = {}; ///< the title that a model gave it
    bool skipsHistory = false;             ///< nothing more of it is stored
    bool isConversationalOnly = true;      ///< begun or reopened in the window, not dictated; not stored

    // Of actions, and not stored.
    NumberedLists lists = {};   ///< what the user has read in it
    bool holdsToolText = false; ///< which may give the model orders

    /// Its title: the model's, or else the beginning of the first question.
    QString summary() const;
    /// There has to be one.
    const ChatMessage& lastQuestion() const;

    bool operator==(const ChatConversation&) const = default;
};
