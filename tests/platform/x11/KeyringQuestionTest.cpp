/*
 * Checks when the keyring asks the user something, with a real keyring, its prompter and xdotool
 * as the user's hands. dbus-monitor runs from SetUp() on, before a test starts the keyring and the
 * prompter, and count() searches everything it has printed during the test, so the number of
 * BeginPrompting messages is the number of questions. The stores that the tests create share one
 * session bus, and a new store stands for a new start of the program.
 */
#include "base/Files.h"
#include "config/KeychainManager.h"
#include "platform/linux/secrets/LinuxSecretStore.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDir>

using namespace Qt::StringLiterals;

/// Uses the real window in which the keyring asks for a password.
class KeyringQuestionTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { s_session = std::make_unique<SessionBus>(); }
    static void TearDownTestSuite() { s_session.reset(); }

    void SetUp() override
    {
        questions.launch(u"dbus-monitor"_s, {u"interface='org.gnome.keyring.internal.Prompter'"_s});
        // Its first output shows that it's running, so that no question is missed.
        ASSERT_TRUE(questions.waitForReadyRead());
    }
    void TearDown() override
    {
        s_session->stopKeyring();
        // Keyrings and stored secrets would otherwise carry over into the next test.
        QDir(QDir::homePath() + u"/.local"_s).removeRecursively();
    }

    /// Starts the program that shows the keyring's questions. It quits after ten idle seconds.
    void startPrompter()
    {
        prompter.emplace().launch(u"/usr/libexec/gcr-prompter"_s, {});
        ASSERT_TRUE(waitUntil([] {
            return QDBusConnection::sessionBus().interface()->isServiceRegistered(
                u"org.gnome.keyring.SystemPrompter"_s);
        }));
    }

    // readAll() returns only what's new, so the log collects it, and a count covers the whole
    // test.
    qsizetype count(const char* event) { return questionLog.append(questions.readAll()).count(event); }

    /// Types these keys until the condition is true. Until the question is there and has the keyboard, nothing receives
    /// them.
    template <typename Condition> static bool typeUntil(Condition isDone, const QStringList& keys)
    {
        return waitUntil([&] {
            // Checked before each round of keys, so that none are typed once it's true.
            if (isDone())
                return true;
            await(sleepFor(700ms));
            QProcess::execute(u"xdotool"_s, QStringList{u"key"_s} + keys);
            return false;
        });
    }

    static inline std::unique_ptr<SessionBus> s_session;
    std::optional<ServerProcess> prompter;
    ServerProcess questions; ///< its output mentions every question
    QByteArray questionLog;
};

// When Quorin starts for the first time, several stores save their keys at the same moment, and this user doesn't have
// a keyring yet.
TEST_F(KeyringQuestionTest, AsksOnceForSeveralSecrets)
{
    s_session->startKeyring();
    startPrompter();
    std::unique_ptr<SecretStore> store = SecretStore::forThisDesktop();
    std::vector<Task<bool>> writes;
    // No write is awaited before the others have started, so all three wait for the same question.
    const auto writeAll = [&] {
        writes.clear();
        for (const QString& account : {u"First"_s, u"Second"_s, u"Third"_s})
            writes.push_back(store->write(account, u"value"_s));
    };
    const auto areWritten = [&] { return std::ranges::all_of(writes, &Task<bool>::isReady); };
    writeAll();
    EXPECT_TRUE(typeUntil(areWritten, {u"Escape"_s}));
    EXPECT_TRUE(await(store->write(u"Later"_s, u"value"_s))) << "users who decline aren't asked again";
    EXPECT_EQ(await(store->read(u"First"_s)).value, u"value"_s) << "users who decline don't lose anything";
    EXPECT_TRUE(waitUntil([&] { return count("StopPrompting") > 0; }));
    EXPECT_EQ(count("BeginPrompting"), 1) << questionLog.toStdString();

    // After the refusal, the secrets went into this file. Without it and with a new store, the
    // user can be asked again.
    ASSERT_TRUE(QFile::remove(QDir::homePath() + u"/.local/share/Quorin/secrets.json"_s));
    store = SecretStore::forThisDesktop();
    const Task<> unlocking = store->unlock();
    // A new keyring wants its password twice, with Tab in between.
    EXPECT_TRUE(typeUntil([&] { return unlocking.isReady(); },
                          {u"ctrl+a"_s, u"p"_s, u"w"_s, u"Tab"_s, u"p"_s, u"w"_s, u"Return"_s}));
    writeAll();
    for (Task<bool>& write : writes)
        EXPECT_TRUE(await(std::move(write)));
    EXPECT_EQ(count("BeginPrompting"), 2) << questionLog.toStdString();
}

TEST_F(KeyringQuestionTest, AsksToUnlockTheKeyringUnlessLoginUnlocksIt)
{
    s_session->startKeyring("pw");
    ASSERT_TRUE(await(SecretStore::forThisDesktop()->write(u"Key"_s, u"value"_s)));
    const QStringList password{u"ctrl+a"_s, u"p"_s, u"w"_s, u"Return"_s};
    // The login comes first, while the count is still zero. The one question in the end belongs to
    // the second round.
    for (const bool doesLogin : {true, false}) {
        startPrompter();
        s_session->lockKeyring();
        const std::unique_ptr<SecretStore> store = SecretStore::forThisDesktop();
        bool isOpen = false;
        QObject::connect(store.get(), &SecretStore::becameAvailable, [&] { isOpen = true; });
        // Reads don't wait for the password but return an empty Secret, and becameAvailable tells
        // when to try again.
        EXPECT_EQ(await(store->read(u"Key"_s)), Secret{});
        EXPECT_EQ(await(store->read(u"Other"_s)), Secret{});
        if (doesLogin)
            s_session->unlockKeyring("pw");
        EXPECT_TRUE(doesLogin ? waitUntil([&] { return isOpen; }) : typeUntil([&] { return isOpen; }, password));
        EXPECT_EQ(await(store->read(u"Key"_s)).value, u"value"_s);
        // A question could still come after the login delay, so this waits longer than that.
        if (doesLogin)
            EXPECT_TRUE(staysSo([&] { return count("BeginPrompting") == 0; }, LinuxSecretStore::loginDelay + 500ms));
    }
    EXPECT_EQ(count("BeginPrompting"), 1) << questionLog.toStdString();
}

TEST_F(KeyringQuestionTest, AsksToUnlockAnOldKeyringOnce)
{
    s_session->startKeyring("pw");
    ASSERT_TRUE(await(SecretStore::forThisDesktop()->write(u"Key"_s, u"old"_s)));
    s_session->stopKeyring();
    const QString keyrings = QDir::homePath() + u"/.local/share/keyrings/"_s;
    // The new keyring opens without a password and becomes the default, while the old secret stays
    // in the locked one.
    writeFile(keyrings + u"new.keyring"_s, "[keyring]\ndisplay-name=new\nctime=0\nmtime=0\n"); // has no password
    writeFile(keyrings + u"default"_s, "new");
    s_session->startKeyring();
    startPrompter();
    std::unique_ptr<SecretStore> store = SecretStore::forThisDesktop();
    const auto status = [&] { return await(store->read(u"Key"_s)).status; };
    EXPECT_EQ(status(), Secret::Status::unavailable);
    // Before the refusal, the old secret is merely unavailable. Afterwards, it counts as not found
    // and can be written anew.
    EXPECT_TRUE(typeUntil([&] { return status() == Secret::Status::notFound; }, {u"Escape"_s}));
    EXPECT_TRUE(await(store->write(u"Key"_s, u"new"_s)));
    store = SecretStore::forThisDesktop();
    EXPECT_EQ(await(store->read(u"Key"_s)).value, u"new"_s);
    EXPECT_EQ(count("BeginPrompting"), 1) << questionLog.toStdString();
}

TEST_F(KeyringQuestionTest, SecretsSurviveADeletedKeyring)
{
    s_session->startKeyring("pw");
    startPrompter();
    const std::unique_ptr<SecretStore> store = SecretStore::forThisDesktop();
    KeychainManager keychain(*store);
    ASSERT_TRUE(await(keychain.save(u"Key"_s, u"value"_s)));
    s_session->deleteKeyring();
    // A new store each time, so that the value can't come from the memory of the first one.
    const auto isStored = [] { return await(SecretStore::forThisDesktop()->read(u"Key"_s)).value == u"value"; };
    EXPECT_TRUE(typeUntil(isStored, {u"Escape"_s}));
}
