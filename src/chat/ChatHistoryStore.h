#pragma once

#include "chat/ChatConversation.h"
#include "storage/SealedStore.h"

/// The conversations of the chat, the last one that went on first.
class ChatHistoryStore : public SealedStore<ChatConversation>
{
public:
    static ChatHistoryStore& shared();

    ChatHistoryStore(const QString& folder, KeychainManager& keychain);
};
