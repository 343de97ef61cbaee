/*
 * Checks where SecretStore keeps a secret on KDE: in the keyring once it has started, or in a file
 * if the user declines to create a wallet. The suite shares one session bus on which the wallet's
 * name is taken, and each test adds its own keyring, either a started one or a virtual object that
 * refuses. The tests then look into the secrets file to see what ended up there.
 */
#include "base/Files.h"
#include "platform/SecretStore.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVirtualObject>
#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {
const QString sharedName = u"org.freedesktop.secrets"_s;
const QString walletName = u"org.kde.kwalletd5"_s;

class KdeWalletTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        qputenv("XDG_CURRENT_DESKTOP", "KDE");
        s_session = std::make_unique<SessionBus>();
        s_session->bus().announce(walletName);
        QDBusConnection::sessionBus().registerService(walletName);
    }
    // The bus is a static member, so it would otherwise last until the program exits.
    static void TearDownTestSuite() { s_session.reset(); }

    // The file must exist in either case: if it can't be opened, the test fails even where the
    // value is expected to be absent.
    static bool hasFileWith(const QByteArray& value)
    {
        QFile secrets(QDir::homePath() + u"/.local/share/Quorin/secrets.json"_s);
        EXPECT_TRUE(secrets.open(QIODevice::ReadOnly));
        return secrets.readAll().contains(value);
    }

    static inline std::unique_ptr<SessionBus> s_session;
};

/// There's no wallet, and the user refuses to create one.
class RefusedWallet : public QDBusVirtualObject
{
    QString introspect(const QString&) const override { return {}; }

    bool handleMessage(const QDBusMessage& call, const QDBusConnection& bus) override
    {
        // In the Secret Service's protocol, the path "/" means that there's no such object. Here
        // it stands for the missing default collection, and for one that can't be created without
        // a prompt.
        const auto noPath = QVariant::fromValue(QDBusObjectPath(u"/"_s));
        const auto noPaths = QVariant::fromValue(QList<QDBusObjectPath>());
        const QMap<QString, QVariantList> answers{
            {u"GetAll"_s, {QVariantMap()}},
            {u"SearchItems"_s, {noPaths, noPaths}},
            {u"ReadAlias"_s, {noPath}},
            {u"CreateCollection"_s,
             {noPath, QVariant::fromValue(QDBusObjectPath(u"/org/freedesktop/secrets/question"_s))}},
        };
        questions += call.member() == u"CreateCollection";
        // Members without an entry, such as Prompt, get an empty reply. It's sent before the
        // signal, so the caller has its answer when the prompt completes.
        bus.send(call.createReply(answers.value(call.member())));
        if (call.member() == u"Prompt") {
            auto closed = QDBusMessage::createSignal(call.path(), call.interface(), u"Completed"_s);
            // This is KWallet's answer. Other services return a single path.
            closed.setArguments({true, QVariant::fromValue(QDBusVariant(noPaths))});
            bus.send(closed);
        }
        return true;
    }

public:
    // Counts over all rounds of a test, not for each store.
    int questions = 0;
};
} // namespace

TEST_F(KdeWalletTest, StartsTheWalletForTheFirstSecret)
{
    const auto store = SecretStore::forThisDesktop();
    Task<bool> isWritten = store->write(u"Key"_s, u"value"_s);
    // The write must wait for the keyring. Finishing within these 200 ms would mean that it had
    // settled for another place.
    EXPECT_TRUE(staysSo([&] { return !isWritten.isReady(); }, 200ms));
    s_session->startKeyring("pw");
    EXPECT_TRUE(await(std::move(isWritten)));
    EXPECT_FALSE(hasFileWith("value"));
    s_session->stopKeyring();
}

TEST_F(KdeWalletTest, UsesAFileIfTheUserDeclines)
{
    QDBusConnection bus = QDBusConnection::sessionBus();
    RefusedWallet wallet;
    // With SubPath the object also answers for the paths below, which the prompt at
    // `/org/freedesktop/secrets/question` needs.
    bus.registerVirtualObject(u"/org/freedesktop/secrets"_s, &wallet, QDBusConnection::SubPath);
    ASSERT_TRUE(bus.registerService(sharedName));
    const QByteArray refusal = R"("keyringDeclined": true)";
    // The order matters because the questions add up: the round with a stored refusal must leave
    // the count at 0, and the other one then raises it to 1.
    for (const bool wasAsked : {true, false}) { // in an earlier session
        // Removes the file of the previous round, whose refusal would otherwise keep the second
        // store from asking.
        QDir(QDir::homePath() + u"/.local"_s).removeRecursively();
        if (wasAsked)
            writeFile(QDir::homePath() + u"/.local/share/Quorin/secrets.json"_s,
                      R"({"keeper": "file", "secrets": {}, )" + refusal + '}');
        const auto store = SecretStore::forThisDesktop();
        EXPECT_TRUE(await(store->write(u"Key"_s, u"value"_s)));
        EXPECT_TRUE(hasFileWith("value"));
        // The write can finish before the refusal has been noted in the file, so this waits for
        // both the note and the end of the question.
        EXPECT_TRUE(waitUntil([&] { return hasFileWith(refusal) && !store->isAsking(); }));
        EXPECT_EQ(wallet.questions, wasAsked ? 0 : 1);
    }
    // The connection is shared by the whole program, while the wallet ends with this test. Other
    // tests must not find the name still taken.
    bus.unregisterService(sharedName);
}
