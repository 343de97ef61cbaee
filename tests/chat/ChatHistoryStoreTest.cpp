/*
 * Writes one encrypted conversation into a SQLite file by hand, checks that the store reads it as
 * the expected ChatConversation, then saves that same conversation and compares the decrypted row
 * with the original JSON. The test and the store share one keychain, because the store can decrypt
 * the row only with the key that encrypted it.
 */
#include "chat/ChatHistoryStore.h"

#include "base/Json.h"
#include "base/ReferenceDate.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
// The comparison after saving is textual, so key order, spacing and number format all count: keys
// are sorted, 788918401 has no decimals, and the user message has no modelName or lacksKnowledge.
constexpr auto content =
    R"({"aiSummary":"Sky","messages":[{"content":"Colour?\n[Attached: a.txt]","role":"user",)"
    R"("timestamp":788918400.25},{"content":"Blue.","lacksKnowledge":true,"modelName":"llama3.2","role":"assistant",)"
    R"("timestamp":788918401}],"summary":"Sky"})";
} // namespace

TEST(ChatHistoryStoreTest, PreservesTheDatabaseFormat)
{
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    StoreCrypto crypto(u"ChatHistoryEncryptionKey"_s, {}, {}, keychain);
    // Must come before encrypt, whose result is dereferenced unchecked below.
    ASSERT_TRUE(await(crypto.loadEncryptionKey(false)));
    const QTemporaryDir folder;
    SqliteDatabase database(folder.filePath(u"chat-history.db"_s));
    database.execute(u"CREATE TABLE conversations (id TEXT PRIMARY KEY, created_at REAL NOT NULL, "
                     "updated_at REAL NOT NULL, encrypted_data BLOB NOT NULL)"_s);
    const QString id = u"0F8FAD5B-D9CB-469F-A165-70867728950E"_s;
    database.execute(u"INSERT INTO conversations VALUES (?, 788918400.25, 788918402.5, ?)"_s,
                     {id, *crypto.encrypt(content)});

    ChatHistoryStore history(folder.path(), keychain);
    const ChatConversation expected{
        .id = QUuid::fromString(id),
        .createdAt = ReferenceDate::date(788918400.25),
        .updatedAt = ReferenceDate::date(788918402.5),
        .messages = {{Role::user, u"Colour?\n[Attached: a.txt]"_s, ReferenceDate::date(788918400.25)},
                     {.role = Role::assistant,
                      .content = u"Blue."_s,
                      .timestamp = ReferenceDate::date(788918401),
                      .modelName = u"llama3.2"_s,
                      .lacksKnowledge = true}},
        .aiSummary = u"Sky"_s};
    EXPECT_EQ(history.records(), QList{expected});

    history.save(expected);
    SqliteStatement select(database, u"SELECT id, encrypted_data FROM conversations"_s);
    ASSERT_TRUE(select.next());
    // QUuid prints lower case with braces by default, but the stored id has to keep this
    // upper-case form without them.
    EXPECT_EQ(select.text(0), id);
    EXPECT_EQ(*crypto.decrypt(select.bytes(1)), content);
}
