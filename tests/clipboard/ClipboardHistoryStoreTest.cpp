/*
 * Checks that the clipboard history survives restarts, a locked keychain, a full disk and a clock
 * that is set back. Most checks open a second store on the same folder, which reads what the first
 * one wrote, or look into the database directly. Large texts are encrypted on worker threads, so a
 * test has to wait for them or call flush before it looks at the disk.
 */
#include "clipboard/ClipboardHistoryStore.h"

#include "base/ReferenceDate.h"
#include "clipboard/History.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/FullDisk.h"

#include <gtest/gtest.h>
#include <QThreadPool>

using namespace Qt::StringLiterals;

class ClipboardHistoryStoreTest : public testing::Test, public History
{
protected:
    // Long enough for the store to encrypt it on a worker thread.
    const QString large{300'000, u'a'};

    /// The items that the program would find after a restart.
    QList<ClipboardItem> itemsOnDisk()
    {
        // Loading goes on in the background, so the records are complete only when isLoaded is
        // true. A failed wait is reported with EXPECT, as ASSERT can't be used in a function that
        // returns a value.
        const ClipboardHistoryStore restarted(folder.path(), keychain);
        EXPECT_TRUE(waitUntil([&] { return restarted.isLoaded(); }));
        return restarted.records();
    }

    static void finishSealing()
    {
        // This blocks the main thread, so results that were posted to it are still waiting in its
        // event queue afterwards.
        workers().waitForDone();
        await(onWorker([] { return true; })); // its result arrives after those of the store
    }
};

TEST_F(ClipboardHistoryStoreTest, PreservesTheFileFormatAndSkipsUnknownTypes)
{
    // The exact bytes matter, including the order of the keys and the fraction of the date,
    // because the last check compares them with what the store writes.
    const QByteArray record = R"({"content":" a ","contentType":"filePath","createdAt":788918400.25,)"
                              R"("id":"0F8FAD5B-D9CB-469F-A165-70867728950E","isPinned":true,"sourceAppBundleId":"x"})";
    StoreCrypto crypto(u"ClipboardHistoryEncryptionKey"_s, {}, {}, keychain);
    ASSERT_TRUE(await(crypto.loadEncryptionKey(false)));
    SqliteDatabase database(folder.filePath(u"clipboard-history.db"_s));
    // The second record gets an unknown type and an id of its own. In both, F8F first occurs at
    // the second character of the id, so the 36 characters from one before it are the whole id.
    for (const QByteArray& json : {record, QByteArray(record).replace("filePath", "image").replace("0F8F", "1F8F")})
        database.execute(u"INSERT INTO clipboard_items (id, created_at, encrypted_data) VALUES (?, 1, ?)"_s,
                         {QString::fromUtf8(json.mid(json.indexOf("F8F") - 1, 36)), *crypto.encrypt(json)});

    ClipboardHistoryStore restarted(folder.path(), keychain);
    ASSERT_EQ(contentsOf(restarted.search(u"A"_s)), QStringList{u" a "_s});
    const ClipboardItem item = restarted.records().first();
    EXPECT_EQ(item.createdAt, ReferenceDate::date(788918400.25));

    // Leaves only the row that save writes next for the comparison.
    database.execute(u"DELETE FROM clipboard_items"_s);
    restarted.save(item);
    SqliteStatement select(database, u"SELECT encrypted_data FROM clipboard_items"_s);
    ASSERT_TRUE(select.next());
    EXPECT_EQ(*crypto.decrypt(select.bytes(0)), record);
}

TEST_F(ClipboardHistoryStoreTest, SearchesTextAndSourceIgnoringCase)
{
    add(u"Größe"_s, false, u"Firefox"_s);
    add(u"a fire"_s);
    EXPECT_EQ(contentsOf(store.search(u"FIRE"_s)), (QStringList{u"a fire"_s, u"Größe"_s}));
    EXPECT_EQ(contentsOf(store.search(u"GRÖ"_s)), QStringList{u"Größe"_s});
    // "Größe" ends in e and its source begins with "Fire", so this would match if the text and the
    // source were searched as one string.
    EXPECT_EQ(contentsOf(store.search(u"efire"_s)), QStringList());
}

TEST_F(ClipboardHistoryStoreTest, PreservesTheOrderOfCopyingIfTheClockIsSetBack)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    // The clock jumps ahead to 9 and then back to 2, as if it had been corrected between two
    // copies.
    for (const int hour : {1, 9, 2, 3})
        store.add({.content = QString::number(hour), .createdAt = now.addSecs(hour * 3600)});
    // Saving the oldest entry again must not move it to another place.
    store.togglePin(store.records().last().id);
    EXPECT_EQ(stored(), "3|2|9|1");
    EXPECT_EQ(contentsOf(itemsOnDisk()), (QStringList{u"3"_s, u"2"_s, u"9"_s, u"1"_s}));
    // The order must not be kept by altering the dates.
    EXPECT_EQ(itemsOnDisk().first().createdAt, now.addSecs(3 * 3600));

    secrets.isLocked = true;
    {
        KeychainManager lockedKeychain(secrets);
        ClipboardHistoryStore locked(folder.path(), lockedKeychain);
        // Added before the old entries can be read, and dated before the 9 that is already stored.
        // They must still end up in front of it.
        for (const int hour : {4, 5})
            locked.add({.content = QString::number(hour), .createdAt = now.addSecs(hour * 3600)});
        await(secrets.unlock());
        EXPECT_TRUE(waitUntil([&] { return locked.isLoaded(); }));
        // Writes what is pending before the scope ends and the next store reads the folder.
        locked.flush();
    }
    EXPECT_EQ(contentsOf(itemsOnDisk()), (QStringList{u"5"_s, u"4"_s, u"3"_s, u"2"_s, u"9"_s, u"1"_s}));
}

TEST_F(ClipboardHistoryStoreTest, PreservesPinnedEntriesWhenCleaningUp)
{
    store.togglePin(add(u"a"_s).id);
    add(u"b"_s);
    add(u"c"_s);
    add(u"d"_s, true);
    add(u"e"_s);
    // Only unpinned entries count towards the limit: e and c stay, b goes, and the pinned d and a
    // are kept in addition.
    store.deleteOldItems(2);
    EXPECT_EQ(stored(), "e|d|c|a");
    for (int i = 0; i < 3; ++i)
        add(QString(9'000'000, u'x'));
    // Five unpinned entries are within the limit of ten, so the total size decides here: 27
    // million letters are too many, 18 million fit.
    store.deleteOldItems(10);
    EXPECT_EQ(std::ranges::count_if(store.records(), [](const ClipboardItem& item) { return item.content.size() > 1; }),
              2);
    EXPECT_TRUE(store.clearUnpinned());
    EXPECT_EQ(stored(), "d|a");
}

TEST_F(ClipboardHistoryStoreTest, PreservesOldAndNewEntriesWhileLocked)
{
    add(u"old"_s);
    secrets.isLocked = true;
    // A new manager has to ask the locked store for the key, whereas the fixture's may already
    // have it.
    KeychainManager lockedKeychain(secrets);
    ClipboardHistoryStore restarted(folder.path(), lockedKeychain);
    // The old entries can't be read yet, so clearing must report failure and leave them on disk.
    EXPECT_FALSE(restarted.clearUnpinned());
    restarted.save({.content = u"new"_s, .createdAt = QDateTime::currentDateTimeUtc().addSecs(1)});

    secrets.unlock();
    ASSERT_TRUE(waitUntil([&] { return restarted.isLoaded(); }));
    EXPECT_EQ(contentsOf(restarted.records()), (QStringList{u"new"_s, u"old"_s}));
}

TEST_F(ClipboardHistoryStoreTest, AppliesChangesWhileEncryptingLargeTexts)
{
    // The entry is removed while its encryption may still be under way. The late result must not
    // bring it back, and in the next line it must not undo the pin.
    store.remove(add(large + u"deleted"_s).id);
    store.togglePin(add(large).id);
    finishSealing();
    const QList<ClipboardItem> items = itemsOnDisk();
    ASSERT_EQ(items.size(), 1);
    // Compared with == so that a failure doesn't print 300,000 letters.
    EXPECT_TRUE(items.first().content == large);
    EXPECT_TRUE(items.first().isPinned);
}

TEST_F(ClipboardHistoryStoreTest, SavesLargeTextsDespiteInterruptions)
{
    {
        // Saving fails as long as this object exists.
        const FullDisk full;
        add(large);
        ASSERT_TRUE(waitUntil([&] { return store.state() == StoreState::notSaving; }));
    }
    add(large + u'b');
    store.flush();
    SqliteDatabase database(folder.filePath(u"clipboard-history.db"_s));
    SqliteStatement count(database, u"SELECT count(*) FROM clipboard_items"_s);
    ASSERT_TRUE(count.next());
    // The first text is among the two, so the store has saved it after all once there was space
    // again.
    EXPECT_EQ(count.integer(0), 2);
    EXPECT_EQ(store.state(), StoreState::fine);
}
