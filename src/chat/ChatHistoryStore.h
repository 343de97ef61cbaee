#pragma once

#include "chat/ChatConversation.h"
#include "storage/SealedStore.h"

/// The stored conversations, most recently used first.
class ChatHistoryStore : public SealedStore<ChatConversation>
{
public:
    static ChatHistoryStore& shared();

    ChatHistoryStore(const QString& folder, KeychainManager& keychain);
};
