#include "chat/ChatHistoryStore.h"

#include "base/AppPaths.h"
#include "base/EnumTable.h"
#include "base/ReferenceDate.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
constexpr auto roleNames = enumTable<Role, QStringView>({
    {Role::user, u"user"},
    {Role::assistant, u"assistant"},
    {Role::outcome, u"outcome"},
});

QJsonObject toJson(const ChatMessage& message)
{
    QJsonObject json{{u"role"_s, roleNames[int(message.role)].toString()},
                     {u"content"_s, message.content},
                     {u"timestamp"_s, ReferenceDate::seconds(message.timestamp)}};
    if (!message.modelName.isEmpty())
        json.insert(u"modelName"_s, message.modelName);
    if (message.lacksKnowledge)
        json.insert(u"lacksKnowledge"_s, true);
    return json;
}

SealedRow toRow(const ChatConversation& conversation)
{
    QJsonArray messages;
    for (const ChatMessage& message : conversation.messages)
        messages.append(toJson(message));
    QJsonObject content{{u"summary"_s, conversation.summary()}, {u"messages"_s, messages}};
    if (conversation.aiSummary)
        content.insert(u"aiSummary"_s, *conversation.aiSummary);
    return {conversation.id, {conversation.createdAt, conversation.updatedAt}, content};
}

ChatConversation fromRow(const SealedRow& row)
{
    const JsonReader read(row.content);
    ChatConversation conversation{.id = row.id,
                                  .createdAt = row.dates[0],
                                  .updatedAt = row.dates[1],
                                  .aiSummary = read.ifPresent(&JsonReader::text, u"aiSummary")};
    for (const JsonReader& message : read.objects(u"messages"))
        conversation.messages.append({.role = message.enumValue<Role>(u"role", roleNames),
                                      .content = message.text(u"content"),
                                      .timestamp = message.date(u"timestamp"),
                                      .modelName = message.ifPresent(&JsonReader::text, u"modelName").value_or(u""_s),
                                      .lacksKnowledge = message.has(u"lacksKnowledge")});
    return conversation;
}

const SealedStoreFormat<ChatConversation> format{
    .table = {.file = u"chat-history.db"_s,
              .table = u"conversations"_s,
              .dates = {u"created_at"_s, u"updated_at"_s},
              .keychainKeyName = u"ChatHistoryEncryptionKey"_s,
              .encryptFailureLabel = u"[Quorin] Encryption failed"_s,
              .decryptFailureLabel = u"[Quorin] Decryption failed"_s,
              .databaseName = u"chat history"_s,
              .recordName = u"conversation"_s},
    .toRow = toRow,
    .fromRow = fromRow,
    .sortedBy = &ChatConversation::updatedAt,
};
} // namespace

ChatHistoryStore& ChatHistoryStore::shared()
{
    static auto* const instance = new ChatHistoryStore(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

ChatHistoryStore::ChatHistoryStore(const QString& folder, KeychainManager& keychain)
    : SealedStore(format, folder, keychain)
{
}
