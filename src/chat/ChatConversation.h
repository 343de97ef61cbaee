#pragma once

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

    bool operator==(const ChatConversation&) const = default;
};
