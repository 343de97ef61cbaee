/*
 * Checks how a table of encrypted rows behaves when the keyring, the disk or the file fails. A
 * small subclass stores one text per row and reads it back by way of `await`, which runs the event
 * loop until the result is there. Each test has its own folder, secret store and keychain manager.
 * Opening a second journal on the same folder shows what has really reached the file, since that
 * object starts without the first one's memory.
 */
#include "storage/SealedTable.h"
#include "base/Files.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
/// An append-only table without a list in memory.
class Journal : public SealedTable
{
public:
    Journal(const QString& folder, KeychainManager& keychain)
        : SealedTable({.file = u"journal.db"_s,
                       .table = u"entries"_s,
                       .dates = {u"timestamp"_s},
                       .index = u"idx_timestamp"_s,
                       .isAppendOnly = true,
                       .keychainKeyName = u"JournalKey"_s,
                       .encryptFailureLabel = u"[Quorin] Journal encryption failed"_s,
                       .decryptFailureLabel = u"[Quorin] Journal decryption failed"_s,
                       .databaseName = u"journal"_s,
                       .recordName = u"entry"_s,
                       .retryPause = 10ms},
                      folder, keychain)
    {
    }

    bool log(const QUuid& id, int day, const QString& text)
    {
        // Taking the start of the day in UTC keeps the dates the same in each time zone. `day`
        // must be from 1 to 31, because the month is always January.
        return write({id, {QDate(2026, 1, day).startOfDay(Qt::UTC)}, {{u"text"_s, text}}});
    }

    QStringList texts()
    {
        QStringList texts;
        for (const SealedRow& row : await(rows()))
            texts.append(row.content[u"text"_s].toString());
        return texts;
    }

    qsizetype countSlowly()
    {
        // The condition accepts each object it gets, so the count shows how many rows could be
        // read and decrypted.
        const auto all = std::make_shared<SealedSelection>([](const QJsonObject&) { return true; });
        return await(slice(all, 1000, 0, {})).contents.size();
    }
};
} // namespace

TEST(SealedTableTest, PreservesExistingAndPendingEntries)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const QUuid id = QUuid::createUuid();
    Journal journal(folder.path(), keychain);
    EXPECT_TRUE(journal.log(id, 2, u"first"_s));
    // A row whose id exists already is refused, and the former row stays: the list below contains
    // "first" and not "again".
    EXPECT_FALSE(journal.log(id, 3, u"again"_s));
    EXPECT_TRUE(journal.log(QUuid::createUuid(), 1, u"older"_s));
    // Rows come sorted by date, newest first, and not in the order of writing: day 2 precedes day
    // 1.
    EXPECT_THAT(journal.texts(), testing::ElementsAre(u"first"_s, u"older"_s));

    secrets.isLocked = true;
    KeychainManager lockedKeychain(secrets);
    Journal locked(folder.path(), lockedKeychain);
    // False means that the entry isn't saved yet, not that it's lost. It's listed on the next line
    // without the two older rows, which can't be decrypted before the keyring is unlocked.
    EXPECT_FALSE(locked.log(QUuid::createUuid(), 4, u"waiting"_s));
    EXPECT_THAT(locked.texts(), testing::ElementsAre(u"waiting"_s));
    secrets.unlock();
    // This journal was never given the waiting entry, so it must read it from the shared file. Day
    // 4 puts it first.
    EXPECT_THAT(journal.texts(), testing::ElementsAre(u"waiting"_s, u"first"_s, u"older"_s));
}

TEST(SealedTableTest, SavesEntriesWhenTheDiskHasSpaceAgain)
{
    for (const StoreState state : {StoreState::notSaving, StoreState::keyNotSaved}) {
        const QTemporaryDir folder;
        ScriptedSecretStore secrets;
        secrets.refusesWrites = state == StoreState::keyNotSaved;
        KeychainManager keychain(secrets);
        Journal journal(folder.path(), keychain);
        {
            const FullDisk full;
            EXPECT_FALSE(journal.log(QUuid::createUuid(), 1, u"entry"_s));
            EXPECT_EQ(journal.state(), state);
        }
        secrets.refusesWrites = false;
        // Nothing asks the journal to save again. Its own retry must run in the event loop that
        // `waitUntil` turns, and the pause of 10 ms keeps that short.
        EXPECT_TRUE(waitUntil([&] { return journal.state() == StoreState::fine; }));
        EXPECT_THAT(Journal(folder.path(), keychain).texts(), testing::ElementsAre(u"entry"_s));
    }
}

TEST(SealedTableTest, ReadsRowsAroundADamagedPage)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const QString path = folder.filePath(u"journal.db"_s);
    {
        Journal journal(folder.path(), keychain);
        for (int i = 0; i < 40; ++i) // three per page
            journal.log(QUuid::createUuid(), 1 + i % 28, QString(1200, u'x'));
        // All rows must be in the file, and the journal closed, before the test changes the file's
        // bytes directly.
        journal.flush();
    }
    QByteArray content = readFile(path);
    content.replace(content.size() - 4096, 4096, QByteArray(4096, 'x'));
    writeFile(path, content);
    Journal damaged(folder.path(), keychain);
    // The overwritten page holds at most three of the 40 rows, so at least 40 - 3 = 37 must still
    // be found.
    EXPECT_GE(damaged.countSlowly(), 37);
    EXPECT_EQ(damaged.state(), StoreState::incomplete);
}

TEST(SealedTableTest, RecoversEntriesWhenTheirKeyReturns)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    Journal(folder.path(), keychain).log(QUuid::createUuid(), 1, u"entry"_s);
    // The new secret is a well-formed key of 32 bytes, so loading it works and only decrypting the
    // old entry fails.
    const QString former =
        std::exchange(secrets.secrets[u"JournalKey"_s], QString::fromLatin1(QByteArray(32, 'k').toBase64()));

    KeychainManager nextKeychain(secrets);
    Journal journal(folder.path(), nextKeychain);
    // The entry must be skipped but not deleted, because it's expected back once its key is found.
    EXPECT_EQ(journal.countSlowly(), 0);
    EXPECT_EQ(journal.state(), StoreState::otherKey);
    // The current key stays where it is. The former one turns up in another keyring, so both have
    // to be tried.
    secrets.otherKeyrings.insert(u"JournalKey"_s, former);
    journal.tryAgain();
    EXPECT_TRUE(waitUntil([&] { return journal.countSlowly() == 1; }));
}
