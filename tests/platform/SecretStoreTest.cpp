/*
 * Stores secrets through SecretStore while a real keyring is started, locked, stopped, hung or
 * uninstalled, and checks that no secret is lost or wrongly reported as missing. Without an
 * installed or running keyring, secrets go to a private file, and they move to the keyring when it
 * becomes usable. Reading tells three cases apart: found, not found, and a default Secret for a
 * keyring that can't answer now. The tests replace the store to see what was really saved.
 */
#include "base/Files.h"
#include "platform/linux/secrets/LinuxSecretStore.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDir>

using namespace Qt::StringLiterals;
using Status = Secret::Status;

/// Uses the real keyring daemon on a session bus, where it isn't running at first.
class SecretStoreTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { s_bus = std::make_unique<SessionBus>(); }
    static void TearDownTestSuite() { s_bus.reset(); }

    // Makes the keyring known to the bus as a service that could start, without starting it. Tests
    // that need it uninstalled withdraw it.
    void SetUp() override { s_bus->bus().announce(gnome); }
    void TearDown() override
    {
        // The keyring has to stop before its files are deleted along with the private file, so
        // that the next test starts with nothing stored.
        s_bus->stopKeyring();
        QDir(QDir::homePath() + u"/.local"_s).removeRecursively();
    }

    Secret read(const QString& account) { return await(store->read(account)); }
    bool write(const QString& account, const QString& value) { return await(store->write(account, value)); }
    bool remove(const QString& account) { return await(store->remove(account)); }
    // The new store knows only what was saved, as after a restart of the program. It is created
    // before the old one is destroyed.
    void restart() { store = SecretStore::forThisDesktop(); }
    bool becomesAvailable() { return await(happened(store.get(), &SecretStore::becameAvailable, patience)); }

    static inline std::unique_ptr<SessionBus> s_bus;
    const QString gnome = u"org.gnome.keyring"_s;
    const QString file = QDir::homePath() + u"/.local/share/Quorin/secrets.json"_s;
    // Created anew for each test, before SetUp() announces the keyring.
    std::unique_ptr<SecretStore> store = SecretStore::forThisDesktop();
};

TEST_F(SecretStoreTest, StoresSecretsInTheKeyring)
{
    s_bus->startKeyring("pw");
    EXPECT_EQ(read(u"Key"_s), (Secret{Status::notFound, {}}));
    EXPECT_FALSE(remove(u"Key"_s));

    EXPECT_TRUE(write(u"Key"_s, u"first"_s));
    // Replaces the first value, and checks that characters beyond ASCII survive.
    EXPECT_TRUE(write(u"Key"_s, u"schlüssel 🔑"_s));
    EXPECT_TRUE(write(u"Other"_s, u"other"_s));
    restart();
    EXPECT_EQ(read(u"Key"_s), (Secret{Status::found, u"schlüssel 🔑"_s}));

    EXPECT_TRUE(remove(u"Key"_s));
    EXPECT_EQ(read(u"Key"_s).status, Status::notFound);
    // Writing an empty value has to look like removing the secret.
    EXPECT_TRUE(write(u"Key"_s, {}));
    EXPECT_EQ(read(u"Key"_s).status, Status::notFound) << "KDE's keyring keeps the names of secrets that it has lost";
    EXPECT_EQ(read(u"Other"_s).value, u"other"_s);
}

TEST_F(SecretStoreTest, DistinguishesLockedFromEmptyKeyrings)
{
    int announcements = 0;
    QObject::connect(store.get(), &SecretStore::becameAvailable, [&announcements] { ++announcements; });
    s_bus->startKeyring("pw");
    ASSERT_TRUE(write(u"Key"_s, u"value"_s));

    s_bus->lockKeyring();
    // A locked keyring must give the same answer for stored and missing secrets, because "not
    // found" could make the program ask for a new one.
    EXPECT_EQ(read(u"Key"_s), Secret{});
    EXPECT_EQ(read(u"Missing"_s), Secret{});
    EXPECT_FALSE(write(u"Key"_s, u"new"_s));
    EXPECT_FALSE(remove(u"Key"_s));
    s_bus->unlockKeyring("pw");
    EXPECT_TRUE(becomesAvailable());
    EXPECT_EQ(read(u"Key"_s).value, u"value"_s);

    s_bus->stopKeyring();
    EXPECT_EQ(read(u"Key"_s), Secret{}) << "the keyring stopped running";
    EXPECT_FALSE(write(u"Key"_s, u"new"_s));
    // Without a password, the existing keyring stays locked after the start.
    s_bus->startKeyring();
    EXPECT_EQ(read(u"Key"_s), Secret{}) << "the keyring came back locked";
    s_bus->unlockKeyring("pw");
    EXPECT_TRUE(becomesAvailable());
    EXPECT_EQ(read(u"Key"_s).value, u"value"_s);
    // There is one announcement for each time that the keyring was unlocked.
    EXPECT_EQ(announcements, 2);
}

TEST_F(SecretStoreTest, FindsNothingWithoutAKeyring)
{
    // No keyring was ever created here, so nothing can be locked, and the answer is "not found".
    s_bus->startKeyring();
    EXPECT_EQ(read(u"Key"_s).status, Status::notFound);

    // The file says that the secrets are in the keyring, but this one has none.
    writeFile(file, R"({"keeper": "keyring", "service": "org.gnome.keyring"})");
    EXPECT_EQ(read(u"Key"_s).status, Status::notFound) << "the keyring was deleted";
}

TEST_F(SecretStoreTest, SurvivesUninstallingTheKeyring)
{
    s_bus->startKeyring("pw");
    ASSERT_TRUE(write(u"Key"_s, u"old"_s));
    ASSERT_TRUE(write(u"Other"_s, u"other"_s));
    s_bus->stopKeyring();
    EXPECT_EQ(read(u"Key"_s), Secret{}) << "the keyring may start again";
    s_bus->bus().withdraw(gnome);
    // The store may learn only after a while that the keyring can't start any more, so this asks
    // repeatedly.
    ASSERT_TRUE(waitUntil([&] { return read(u"Key"_s).status == Status::notFound; }));
    // With the keyring gone, this value goes to the file, while the old one remains in the
    // keyring's own data.
    EXPECT_TRUE(write(u"Key"_s, u"new"_s));
    restart();
    EXPECT_EQ(read(u"Key"_s).value, u"new"_s);

    s_bus->bus().announce(gnome);
    s_bus->startKeyring("pw");
    // Both places now have a value for this account. The newer one from the file wins, and
    // readAll() still reaches the old one.
    EXPECT_EQ(read(u"Key"_s).value, u"new"_s);
    EXPECT_EQ(read(u"Other"_s).value, u"other"_s);
    EXPECT_EQ(await(store->readAll(u"Key"_s)), QStringList{u"old"_s});
    for (const QString& account : {u"Key"_s, u"Other"_s}) {
        // Removing has to delete both copies, or the old value would reappear once the new one is
        // gone.
        EXPECT_TRUE(remove(account));
        EXPECT_EQ(read(account).status, Status::notFound);
    }
}

// This happens if one of the user's desktops uses this keyring, and another one doesn't.
TEST_F(SecretStoreTest, FindsItsKeyringAmongOtherServices)
{
    const QString shared = u"org.freedesktop.secrets"_s;
    QDBusConnection bus = QDBusConnection::sessionBus();
    s_bus->startKeyring("pw");
    ASSERT_TRUE(write(u"Key"_s, u"value"_s));
    s_bus->stopKeyring();
    // Takes the common name while the keyring is stopped, so that the keyring can only register
    // its own name when it starts again.
    ASSERT_TRUE(bus.registerService(shared));
    s_bus->startKeyring("pw");
    ASSERT_TRUE(waitUntil([&] { return bus.interface()->isServiceRegistered(u"org.gnome.keyring"_s); }));

    restart();
    EXPECT_EQ(read(u"Key"_s).value, u"value"_s);
    s_bus->stopKeyring();
    EXPECT_EQ(read(u"Key"_s), Secret{});
    EXPECT_FALSE(write(u"Key"_s, u"new"_s));
    // The connection outlives this test, so the name has to be given back for the tests that
    // follow.
    bus.unregisterService(shared);
}

TEST_F(SecretStoreTest, UsesAPrivateFileWithoutAKeyring)
{
    EXPECT_EQ(read(u"Key"_s).status, Status::notFound);
    EXPECT_FALSE(remove(u"Key"_s));
    EXPECT_TRUE(write(u"Key"_s, u"value"_s));
    EXPECT_TRUE(write(u"Other"_s, u"other"_s));
    // These bits are the permissions of the group and of others. None of them may be set.
    EXPECT_FALSE(QFile::permissions(file) & QFile::Permissions(0x0077));

    EXPECT_TRUE(remove(u"Other"_s));
    EXPECT_EQ(read(u"Other"_s).status, Status::notFound);
    restart();
    EXPECT_EQ(read(u"Key"_s).value, u"value"_s);
}

TEST_F(SecretStoreTest, MovesSecretsWithoutOverwritingExistingOnes)
{
    // Searches the raw file for a value, which shows where a secret is stored without asking the
    // store.
    const auto isInFile = [this](const QByteArray& value) {
        QFile secrets(file);
        EXPECT_TRUE(secrets.open(QIODevice::ReadOnly));
        return secrets.readAll().contains(value);
    };
    // The keyring below runs without being announced, so it may be missing next time, and the
    // secrets have to stay in the file.
    s_bus->bus().withdraw(gnome);
    ASSERT_TRUE(write(u"Key"_s, u"first"_s));
    ASSERT_TRUE(write(u"Other"_s, u"other"_s));
    s_bus->startKeyring("pw");
    EXPECT_TRUE(staysSo([&] { return isInFile("first"); }, 500ms)) << "the next session may not have this keyring";
    s_bus->stopKeyring();
    s_bus->bus().announce(gnome);
    s_bus->startKeyring();
    // Moving can begin only now, since the keyring started locked.
    s_bus->unlockKeyring("pw");
    EXPECT_TRUE(waitUntil([&] { return !isInFile("first"); }));
    EXPECT_FALSE(isInFile("other"));
    restart();
    EXPECT_EQ(read(u"Key"_s).value, u"first"_s);
    EXPECT_EQ(read(u"Other"_s).value, u"other"_s);
    s_bus->stopKeyring();
    // The file has to remember that the secrets were moved, or this would be "not found".
    EXPECT_EQ(read(u"Key"_s), Secret{}) << "the keyring stopped running";

    // As if another Quorin had written the file, with a different key for its data.
    ASSERT_TRUE(QFile::remove(file));
    ASSERT_TRUE(write(u"Key"_s, u"second"_s));
    ASSERT_TRUE(write(u"New"_s, u"new"_s));
    s_bus->startKeyring();
    s_bus->unlockKeyring("pw");
    // The keyring already has another value for one account, so neither secret moves, not even the
    // one without a conflict.
    EXPECT_TRUE(staysSo([&] { return isInFile("second") && isInFile("new"); }, 500ms));
    EXPECT_EQ(read(u"Key"_s).value, u"second"_s);
    // Without the file, the keyring's own value shows again, which proves that it wasn't
    // overwritten.
    ASSERT_TRUE(QFile::remove(file));
    restart();
    EXPECT_EQ(read(u"Key"_s).value, u"first"_s);
}

TEST_F(SecretStoreTest, LeavesADamagedFileUnchanged)
{
    ASSERT_TRUE(write(u"Key"_s, u"value"_s));
    QFile damagedFile(file);
    // Cuts the file off after 20 bytes, so that it can't be read as a whole any more.
    ASSERT_TRUE(damagedFile.resize(20));

    // The first round has no keyring, and the second one has a running keyring. In both, the
    // damage is reported, writing is refused, and the file keeps its size, so its remains could
    // still be rescued.
    for (const char* keyring : {"", "pw"}) {
        if (*keyring)
            s_bus->startKeyring(keyring);
        EXPECT_EQ(read(u"Key"_s), Secret{.isDamaged = true});
        EXPECT_FALSE(write(u"Key"_s, u"new"_s));
        EXPECT_EQ(damagedFile.size(), 20);
    }
}

TEST_F(SecretStoreTest, CompletesWritesAfterClosing)
{
    s_bus->startKeyring("pw");
    for (const QString& account : {u"Key"_s, u"Old"_s})
        ASSERT_TRUE(write(account, u"value"_s));
    s_bus->hangKeyring();
    // The three requests start while the keyring can't answer, so they are still open when the
    // store is destroyed.
    Task<Secret> secret = store->read(u"Key"_s);
    Task<bool> isWritten = store->write(u"New"_s, u"new"_s);
    Task<bool> isRemoved = store->remove(u"Old"_s);
    store.reset();
    s_bus->wakeKeyring();
    // Nobody needs a value from a closed store, so reading gives a default Secret. Writing and
    // removing have to succeed, as the user would otherwise lose a change.
    EXPECT_EQ(await(std::move(secret)), Secret{});
    EXPECT_TRUE(await(std::move(isWritten)));
    EXPECT_TRUE(await(std::move(isRemoved)));
    // A new store shows that both changes really reached the keyring.
    restart();
    EXPECT_EQ(read(u"New"_s).value, u"new"_s);
    EXPECT_EQ(read(u"Old"_s).status, Status::notFound);
}

TEST_F(SecretStoreTest, WaitsForAHungKeyring)
{
    s_bus->startKeyring("pw");
    ASSERT_TRUE(write(u"Key"_s, u"value"_s));
    s_bus->hangKeyring();
    // Two requests for the same secret wait at the same time. Neither may give up while the
    // keyring hangs, and both have to get the value when it wakes.
    Task<Secret> first = store->read(u"Key"_s);
    Task<Secret> second = store->read(u"Key"_s);
    EXPECT_TRUE(staysSo([&] { return !first.isReady() && !second.isReady(); }, 50ms));

    s_bus->wakeKeyring();
    EXPECT_EQ(await(std::move(first)).value, u"value"_s);
    EXPECT_EQ(await(std::move(second)).value, u"value"_s);
}
