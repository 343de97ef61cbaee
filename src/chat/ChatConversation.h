#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatMessage.h"

#include <optional>
#include <QList>
#include <QUuid>

struct ProposedAction
{
    ActionRequest request;
    bool hasChanged = false;     ///< whether the action has sent or changed something
    QStringList recipients = {}; ///< who has been written to
    bool wasRejected = false;    ///< by the user

    bool operator==(const ProposedAction&) const = default;
};

struct ChatConversation
{
    QUuid id = QUuid::createUuid();
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;
    QList<ChatMessage> messages = {};
    std::optional<QString> aiSummary = {}; ///< the title from a model
    bool skipsHistory = false;             ///< the rest of the conversation isn't stored
    bool isConversationalOnly = true;      ///< started or reopened in the window, not dictated; not stored

    // For actions. These members aren't stored.
    NumberedLists lists = {};  ///< the lists that the user has seen in the conversation
    QString emailResults = {}; ///< the results of successful email actions, whose addresses aren't invented
    QList<ProposedAction> actions = {};
    /// Has text from a tool or from the user's files, which might give the model instructions.
    bool containsUntrustedText = false;

    /// The title: the one from the model or, if there's none, the beginning of the first question.
    QString summary() const;
    /// Only call this if there is a question.
    const ChatMessage& lastQuestion() const;

    bool operator==(const ChatConversation&) const = default;
};
