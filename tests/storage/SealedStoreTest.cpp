#include "storage/SealedStore.h"
#include "base/Files.h"
#include "platform/linux/secrets/LinuxSecretStore.h"
#include "storage/JsonReader.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/ScriptedSecretStore.h"

#include <atomic>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>
#include <QThread>

using namespace Qt::StringLiterals;
using testing::AnyOf;
using testing::ElementsAre;

namespace {
struct Note
{
    QUuid id = QUuid::createUuid();
    QString text;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;

    bool operator==(const Note&) const = default;
};

std::atomic<int> readOnMainThread = 0;

const SealedStoreFormat<Note> noteFormat{
    .table = {.file = u"notes.db"_s,
              .table = u"notes"_s,
              .dates = {u"created_at"_s, u"updated_at"_s},
              .keychainKeyName = u"NotesKey"_s,
              .encryptFailureLabel = u"[Quorin] Note encryption failed"_s,
              .decryptFailureLabel = u"[Quorin] Note decryption failed"_s,
              .databaseName = u"notes"_s,
              .recordName = u"note"_s},
    .toRow =
        [](const Note& note) { return SealedRow{note.id, {note.createdAt, note.updatedAt}, {{u"text"_s, note.text}}}; },
    .fromRow =
        [](const SealedRow& row) {
            readOnMainThread += QThread::currentThread() == qApp->thread();
            return Note{row.id, JsonReader(row.content).text(u"text"), row.dates[0], row.dates[1]};
        },
};

Note note(const QString& text, int day = 1)
{
    const QDateTime date(QDate(2026, 1, day), QTime(12, 0, 0, 250), Qt::UTC);
    return {.text = text, .createdAt = date, .updatedAt = date};
}

QStringList texts(const SealedStore<Note>& store)
{
    QStringList texts;
    for (const Note& note : store.records())
        texts.append(note.text);
    return texts;
}

/// Answers after a moment, like a real keyring.
class SlowSecretStore : public ScriptedSecretStore
{
public:
    int writes = 0;

    Task<Secret> read(QString account) override
    {
        co_await sleepFor(5ms);
        co_return co_await ScriptedSecretStore::read(account);
    }

    Task<bool> write(QString account, QString value) override
    {
        ++writes;
        co_await sleepFor(5ms);
        co_return co_await ScriptedSecretStore::write(account, value);
    }
};

QStringList logged;

struct SealedStoreTest : testing::Test
{
    SealedStoreTest()
    {
        logged.clear();
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& line) { logged.append(line); });
    }
    ~SealedStoreTest() override { qInstallMessageHandler(nullptr); }

    /// As if the program had been restarted.
    SealedStore<Note>& restart(const SealedStoreFormat<Note>& format = noteFormat)
    {
        store.reset();
        keychain.emplace(secrets);
        return store.emplace(format, folder.path(), *keychain);
    }

    void sql(const QString& statement) { SqliteDatabase(path).execute(statement); }

    bool isOnDisk(const Note& note) const
    {
        const QByteArray id = uuidText(note.id).toLatin1();
        return readFile(path).contains(id) || readFile(path + u"-wal"_s).contains(id);
    }

    QTemporaryDir folder;
    const QString path = folder.filePath(u"notes.db"_s);
    ScriptedSecretStore secrets;
    std::optional<KeychainManager> keychain;
    std::optional<SealedStore<Note>> store;
};
} // namespace

TEST_F(SealedStoreTest, RestoresRecordsNewestFirst)
{
    const Note old = note(u"old"_s, 1);
    const Note recent = note(u"recent"_s, 3);
    const Note middle = note(u"middle"_s, 2);
    restart();
    for (const Note& note : {recent, old, middle})
        EXPECT_TRUE(store->save(note));
    EXPECT_TRUE(store->update(old.id, [](Note& note) { note.text = u"changed"_s; }));
    EXPECT_FALSE(store->update(QUuid::createUuid(), [](Note&) {}));
    EXPECT_THAT(texts(*store), ElementsAre(u"middle"_s, u"changed"_s, u"recent"_s));

    restart();
    EXPECT_THAT(texts(*store), ElementsAre(u"recent"_s, u"middle"_s, u"changed"_s));
    EXPECT_EQ(store->find(middle.id), middle);

    EXPECT_TRUE(store->remove(middle.id));
    EXPECT_THAT(texts(*store), ElementsAre(u"recent"_s, u"changed"_s));
    EXPECT_THAT(texts(restart()), ElementsAre(u"recent"_s, u"changed"_s));
    EXPECT_TRUE(store->removeAll());
    EXPECT_THAT(texts(*store), ElementsAre());
    EXPECT_THAT(texts(restart()), ElementsAre());
}

TEST_F(SealedStoreTest, SortsAgainWhenADateChanges)
{
    SealedStoreFormat<Note> format = noteFormat;
    format.sortedBy = &Note::updatedAt;
    const Note first = note(u"first"_s, 3);
    restart(format);
    for (const Note& note : {first, note(u"second"_s, 4), note(u"third"_s, 2)})
        store->save(note);
    EXPECT_THAT(texts(*store), ElementsAre(u"second"_s, u"first"_s, u"third"_s));
    store->update(first.id, [](Note& note) { note.updatedAt = note.updatedAt.addDays(7); });
    EXPECT_THAT(texts(*store), ElementsAre(u"first"_s, u"second"_s, u"third"_s));
    EXPECT_THAT(texts(restart(format)), ElementsAre(u"first"_s, u"second"_s, u"third"_s));
}

TEST_F(SealedStoreTest, WritesAnEncryptedPrivateDatabase)
{
    Note written = note(u"confidential"_s);
    written.id = QUuid::fromString(u"{0f8fad5b-d9cb-469f-a165-70867728950e}"_s);
    restart().save(written);

    SqliteDatabase database(path);
    SqliteStatement row(database, u"SELECT id, created_at, encrypted_data FROM notes"_s);
    ASSERT_TRUE(row.next());
    EXPECT_EQ(row.text(0), u"0F8FAD5B-D9CB-469F-A165-70867728950E"_s);
    EXPECT_EQ(row.number(1), 788'961'600.25);
    EXPECT_EQ(row.bytes(2).size(), 12 + QByteArray(R"({"text":"confidential"})").size() + 16);
    SqliteStatement schema(database, u"SELECT sql FROM sqlite_master WHERE name = 'notes'"_s);
    ASSERT_TRUE(schema.next());
    EXPECT_EQ(schema.text(0), u"CREATE TABLE notes (\n    id TEXT PRIMARY KEY,\n    created_at REAL NOT NULL,\n"
                              "    updated_at REAL NOT NULL,\n    encrypted_data BLOB NOT NULL\n)"_s);
    const QFileInfoList files = QDir(folder.path()).entryInfoList(QDir::Files);
    EXPECT_EQ(files.size(), 3);
    for (const QFileInfo& file : files)
        EXPECT_FALSE(file.permissions() & (QFile::ReadGroup | QFile::ReadOther)) << qPrintable(file.fileName());
}

TEST_F(SealedStoreTest, SavesPendingChangesAfterUnlocking)
{
    Note changed = note(u"before"_s, 1);
    const Note deleted = note(u"deleted"_s, 2);
    restart();
    for (const Note& note : {changed, deleted, note(u"untouched"_s, 3)})
        store->save(note);

    secrets.isLocked = true;
    restart();
    EXPECT_FALSE(store->isLoaded());
    EXPECT_EQ(store->state(), StoreState::locked);
    changed.text = u"after"_s;
    EXPECT_FALSE(store->save(changed));
    EXPECT_FALSE(store->save(note(u"new"_s, 4)));
    EXPECT_TRUE(store->remove(deleted.id));
    EXPECT_THAT(texts(*store), ElementsAre(u"new"_s, u"after"_s));

    int changes = 0;
    QObject::connect(&*store, &SealedTable::changed, [&] { ++changes; });
    store->tryAgain(); // lets the user unlock the keyring
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(store->state(), StoreState::fine);
    EXPECT_THAT(texts(*store), ElementsAre(u"new"_s, u"untouched"_s, u"after"_s));
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s, u"untouched"_s, u"after"_s));
}

TEST_F(SealedStoreTest, StartsWithoutWaitingForTheKeyring)
{
    SlowSecretStore slow;
    KeychainManager slowKeychain(slow);
    SealedStore<Note> early(noteFormat, folder.path(), slowKeychain);
    EXPECT_FALSE(early.save(note(u"early"_s)));
    slow.unlock();
    ASSERT_TRUE(await(happened(&early, &SealedTable::changed, patience)));
    EXPECT_TRUE(early.isLoaded());
    EXPECT_EQ(slow.writes, 1);
    secrets.secrets = slow.secrets;
    EXPECT_THAT(texts(restart()), ElementsAre(u"early"_s));

    slow.secrets.clear();
    KeychainManager otherKeychain(slow);
    std::make_unique<SealedStore<Note>>(noteFormat, QTemporaryDir().path(), otherKeychain).reset();
    ASSERT_TRUE(waitUntil([&] { return !slow.secrets.isEmpty(); }));
    turnEventLoop(); // the store no longer exists when the answer arrives
}

TEST_F(SealedStoreTest, RetriesWritesToABusyDatabase)
{
    const Note kept = note(u"kept"_s, 1);
    restart().save(kept);
    SqliteDatabase other(path);
    other.execute(u"BEGIN IMMEDIATE"_s);
    EXPECT_FALSE(store->save(note(u"late"_s, 2)));
    EXPECT_FALSE(store->remove(kept.id));
    EXPECT_FALSE(store->removeAll());
    EXPECT_THAT(texts(*store), ElementsAre(u"late"_s, u"kept"_s));
    EXPECT_THAT(logged, ElementsAre(u"[Quorin] Failed to save note: database is locked"_s,
                                    u"[Quorin] Failed to delete note: database is locked"_s,
                                    u"[Quorin] Failed to delete all notes: database is locked"_s));

    other.execute(u"COMMIT"_s);
    EXPECT_TRUE(store->save(note(u"next"_s, 3)));
    EXPECT_THAT(texts(restart()), ElementsAre(u"next"_s, u"late"_s, u"kept"_s));
}

TEST_F(SealedStoreTest, ReportsAFullDiskUntilResolved)
{
    const Note kept = note(u"kept"_s, 1);
    restart().save(kept);
    QList<StoreState> states;
    QObject::connect(&*store, &SealedTable::stateChanged, [&] { states.append(store->state()); });
    const std::function<void()> changes[] = {
        [&] { store->save(note(u"now"_s, 2)); },
        [&] { store->saveSoon(note(u"soon"_s, 3)); },
        [&] { store->remove(kept.id); },
    };
    for (const auto& change : changes) {
        {
            const FullDisk disk;
            change();
            ASSERT_TRUE(waitUntil([&] { return !states.isEmpty(); }));
        }
        store->tryAgain();
        EXPECT_THAT(std::exchange(states, {}), ElementsAre(StoreState::notSaving, StoreState::fine));
    }
    EXPECT_THAT(texts(restart()), ElementsAre(u"soon"_s, u"now"_s, u"kept"_s));
}

TEST_F(SealedStoreTest, ReportsWhyTheKeyIsMissing)
{
    secrets.refusesWrites = true;
    restart().save(note(u"waiting"_s));
    EXPECT_EQ(store->state(), StoreState::keyNotSaved);
    secrets.refusesWrites = false;
    store->tryAgain();
    EXPECT_EQ(store->state(), StoreState::fine);
    EXPECT_THAT(texts(restart()), ElementsAre(u"waiting"_s));

    writeFile(folder.filePath(u"secrets.json"_s), R"({"keeper": "fi)");
    LinuxSecretStore damaged(folder.filePath(u"secrets.json"_s));
    KeychainManager damagedKeychain(damaged);
    const SealedStore<Note> other(noteFormat, folder.path(), damagedKeychain);
    EXPECT_EQ(other.state(), StoreState::keyDamaged);
}

TEST_F(SealedStoreTest, FlushesEverythingAndErasesDeletedData)
{
    const Note deleted = note(u"deleted"_s);
    restart().save(deleted);
    store->saveSoon(note(u"kept"_s, 2));
    store->flush();
    const QTemporaryDir backup;
    ASSERT_TRUE(QFile::copy(path, backup.filePath(u"notes.db"_s)));
    EXPECT_THAT(texts(SealedStore<Note>(noteFormat, backup.path(), *keychain)), ElementsAre(u"kept"_s, u"deleted"_s));

    store->save(deleted); // now it's in the journal, too
    ASSERT_TRUE(isOnDisk(deleted));
    EXPECT_TRUE(store->remove(deleted.id));
    EXPECT_TRUE(waitUntil([&] { return !isOnDisk(deleted); }));
}

TEST_F(SealedStoreTest, LoadsRecordsWhenTheFolderReappears)
{
    restart().save(note(u"stored"_s, 1));
    store.reset();
    QDir().rename(folder.path(), folder.path() + u".away"_s);
    restart();
    EXPECT_EQ(store->state(), StoreState::unreadable);
    EXPECT_FALSE(store->save(note(u"early"_s, 2)));
    QDir().rename(folder.path() + u".away"_s, folder.path());
    EXPECT_TRUE(store->save(note(u"late"_s, 3)));
    EXPECT_EQ(store->state(), StoreState::fine);
    EXPECT_THAT(texts(*store), ElementsAre(u"late"_s, u"early"_s, u"stored"_s));
    EXPECT_THAT(texts(restart()), ElementsAre(u"late"_s, u"early"_s, u"stored"_s));
}

TEST_F(SealedStoreTest, ReplacesLostKeysAndRecoversRecords)
{
    restart().save(note(u"old"_s, 1));
    const QString former = secrets.secrets.take(u"NotesKey"_s);
    EXPECT_TRUE(restart().save(note(u"new"_s, 2)));
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s));
    EXPECT_EQ(store->state(), StoreState::otherKey);
    store->discardMissing();
    EXPECT_EQ(store->state(), StoreState::fine);
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s));
    EXPECT_EQ(store->state(), StoreState::fine);

    secrets.otherKeyrings.insert(u"NotesKey"_s, former); // in the keyring of another desktop
    restart();
    EXPECT_TRUE(waitUntil([&] { return store->records().size() == 2; }));
    secrets.otherKeyrings.clear();
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s, u"old"_s)) << "should be encrypted again with the new key";

    // The old key is still used until something new is encrypted.
    secrets.otherKeyrings.insert(u"NotesKey"_s, secrets.secrets.take(u"NotesKey"_s));
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s, u"old"_s));
}

TEST_F(SealedStoreTest, AddsRecoveredRecordsToLongLists)
{
    restart().save(note(u"old"_s));
    const QString former = secrets.secrets.take(u"NotesKey"_s);
    restart();
    for (int i = 0; i < 1000; ++i)
        store->saveSoon(note(u"text"_s.repeated(200)));
    store->flush();
    restart();
    const auto unlock = [&] {
        EXPECT_FALSE(store->isLoaded());
        secrets.otherKeyrings.insert(u"NotesKey"_s, former); // its keyring is unlocked while the list is being read
        secrets.unlock();
    };
    QObject::connect(&*store, &SealedTable::stateChanged, &secrets, unlock,
                     Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
    EXPECT_TRUE(waitUntil([&] { return store->records().size() == 1001; }));
}

TEST_F(SealedStoreTest, DistinguishesDamageFromAnUnknownKey)
{
    const QString key = QString::fromLatin1(QByteArray(32, 'k').toBase64());
    restart().save(note(u"foreign"_s, 1));
    secrets.secrets[u"NotesKey"_s] = key;
    restart().save(note(u"readable"_s, 2));
    restart();
    EXPECT_THAT(texts(*store), ElementsAre(u"readable"_s));
    EXPECT_EQ(store->state(), StoreState::otherKey);
    store->discardMissing();
    EXPECT_EQ(store->state(), StoreState::fine);

    const Note damaged = note(u"damaged"_s);
    store->save(damaged);
    sql(u"UPDATE notes SET id = 'no id' WHERE id = '%1'"_s.arg(uuidText(damaged.id)));
    logged.clear();
    restart();
    EXPECT_THAT(logged, ElementsAre(u"[Quorin] Note decryption failed: 1 rows"_s));
    EXPECT_EQ(store->state(), StoreState::incomplete);
    const auto countRows = [&] {
        SqliteDatabase database(path);
        SqliteStatement count(database, u"SELECT count(*) FROM notes"_s);
        count.next();
        return count.integer(0);
    };
    EXPECT_EQ(countRows(), 3);
    store->discardMissing();
    EXPECT_EQ(store->state(), StoreState::fine);
    EXPECT_EQ(countRows(), 2) << "rows with another key should stay";
}

TEST_F(SealedStoreTest, BacksUpDamagedFiles)
{
    const QByteArray damaged(5000, 'x');
    writeFile(path, damaged);
    EXPECT_TRUE(restart().save(note(u"new"_s)));
    EXPECT_TRUE(logged.join(u'\n').contains(u"notes.db.damaged"_s)) << qPrintable(logged.join(u'\n'));
    EXPECT_THAT(texts(restart()), ElementsAre(u"new"_s));
    EXPECT_EQ(store->state(), StoreState::incomplete);
    const QStringList aside = QDir(folder.path()).entryList({u"*damaged*"_s});
    ASSERT_EQ(aside.size(), 1);
    EXPECT_EQ(readFile(folder.filePath(aside.first())), damaged);
}

TEST_F(SealedStoreTest, LosesOnlyRowsOnDamagedPages)
{
    constexpr int count = 40;
    restart();
    for (int i = 0; i < count; ++i) // a few on each page, and every tenth row continues on other pages
        store->saveSoon(note(QString(i % 10 ? 1200 : 9000, u'x'), 1 + i % 28));
    store->flush();
    store.reset();
    const QByteArray intact = readFile(path);
    const auto expectToRecoverTheRest = [&](const QByteArray& damaged, int lost) {
        QFile::remove(path + u".damaged"_s);
        writeFile(path, damaged);
        restart();
        EXPECT_GE(store->records().size(), count - lost);
        EXPECT_TRUE(store->save(note(u"new"_s, 30)));
        const qsizetype left = store->records().size();
        EXPECT_EQ(restart().records().size(), left);
        // Damage within an encrypted row looks the same as a different key.
        EXPECT_THAT(store->state(), AnyOf(StoreState::incomplete, StoreState::otherKey));
    };
    for (qsizetype page = 4096; page < intact.size(); page += 4096) {
        SCOPED_TRACE(page / 4096 + 1);
        // A leaf has the number of rows that begin on it. All rows are below the table's root. Any other page has part
        // of one row at most.
        constexpr char tableLeaf = 13, tableRoot = 5;
        const int rows = intact[page] == tableRoot ? count : intact[page] == tableLeaf ? intact[page + 4] : 1;
        expectToRecoverTheRest(QByteArray(intact).replace(page, 4096, QByteArray(4096, 'x')), rows);
        QByteArray flipped = intact;
        flipped[page + 4] ^= 1; // on most pages, this is the number of rows
        expectToRecoverTheRest(flipped, rows);
    }
    expectToRecoverTheRest(intact.first(intact.size() / 2), count * 3 / 4);
}

TEST_F(SealedStoreTest, RecoversFromDamageFoundWhileWriting)
{
    restart().save(note(u"first"_s, 1));
    store.reset();
    {
        SqliteDatabase database(path);
        SqliteStatement index(database, u"SELECT rootpage FROM sqlite_master WHERE type = 'index'"_s);
        ASSERT_TRUE(index.next());
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        file.seek((index.integer(0) - 1) * 4096);
        file.write(QByteArray(4096, 'x'));
    }
    EXPECT_THAT(texts(restart()), ElementsAre(u"first"_s));
    EXPECT_TRUE(store->save(note(u"second"_s, 2)));
    EXPECT_THAT(texts(restart()), ElementsAre(u"second"_s, u"first"_s));
}

TEST_F(SealedStoreTest, CombinesSmallChangesIntoOneWrite)
{
    Note counted = note(u"0"_s);
    restart().save(counted);
    sql(u"CREATE TABLE writes (id TEXT)"_s);
    sql(u"CREATE TRIGGER counter AFTER INSERT ON notes BEGIN INSERT INTO writes VALUES (new.id); END"_s);
    for (const QString& text : {u"1"_s, u"2"_s, u"3"_s}) {
        counted.text = text;
        store->saveSoon(counted);
    }
    store->saveSoon(note(u"other"_s, 2));
    EXPECT_EQ(store->find(counted.id), counted);
    ASSERT_TRUE(await(happened(&*store, &SealedTable::changed, patience)));

    SqliteDatabase database(path);
    SqliteStatement writes(database, u"SELECT count(*) FROM writes"_s);
    ASSERT_TRUE(writes.next());
    EXPECT_EQ(writes.integer(0), 2);
    EXPECT_THAT(texts(restart()), ElementsAre(u"other"_s, u"3"_s));
}

TEST_F(SealedStoreTest, SavesPendingChangesAtShutdown)
{
    restart().saveSoon(note(u"last"_s));
    SealedTable::flushAll();
    EXPECT_THAT(texts(restart()), ElementsAre(u"last"_s));
}

TEST_F(SealedStoreTest, BackgroundLoadingPreservesRecentChanges)
{
    const Note deleted = note(u"deleted"_s);
    Note changed = note(u"before"_s);
    restart();
    for (int i = 0; i < 1000; ++i)
        store->saveSoon(note(u"text"_s.repeated(200)));
    store->save(deleted);
    store->save(changed);

    restart();
    ASSERT_FALSE(store->isLoaded());
    changed.text = u"after"_s;
    EXPECT_TRUE(store->save(changed));
    EXPECT_TRUE(store->remove(deleted.id));
    readOnMainThread = 0;
    while (!store->isLoaded())
        ASSERT_TRUE(await(happened(&*store, &SealedTable::changed, patience)));
    EXPECT_EQ(readOnMainThread, 0);
    EXPECT_EQ(store->records().size(), 1001);
    EXPECT_EQ(store->find(changed.id), changed);
    EXPECT_FALSE(store->find(deleted.id));
    EXPECT_TRUE(waitUntil([&] { return !isOnDisk(deleted); }));
}
