#pragma once

#include "chat/ChatHistoryStore.h"

#include <QPointer>

/// Short names for conversations.
namespace ChatTitle {
/// At most 60 characters, cut between two words where that is possible.
QString fromText(QStringView text);

/// Has the model name a stored conversation, unless its only question is as short as a title.
Task<> generate(QUuid conversation, QPointer<ChatHistoryStore> history, std::stop_token stop = {});
} // namespace ChatTitle
