#pragma once

#include "chat/ChatHistoryStore.h"

#include <QPointer>

/// Creates short titles for conversations.
namespace ChatTitle {
/// Returns up to 60 characters. If possible, the text is cut off between two words.
QString fromText(QStringView text);

/// Asks the model for a title, unless the conversation only has a single question that is short enough to be one.
Task<> generate(QUuid conversation, QPointer<ChatHistoryStore> history, std::stop_token stop = {});
} // namespace ChatTitle
