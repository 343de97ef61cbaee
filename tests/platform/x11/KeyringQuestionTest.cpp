#include "platform/SecretStore.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusConnectionInterface>

using namespace Qt::StringLiterals;

// At the first start several stores save their keys at the same moment, and this user has no keyring yet.
TEST(KeyringQuestionTest, SecretsWrittenTogetherAskTheUserOnce)
{
    SessionBus session;
    session.startKeyring();
    ServerProcess desktop;
    desktop.launch(u"/usr/libexec/gcr-prompter"_s, {});
    ASSERT_TRUE(waitUntil([] {
        return QDBusConnection::sessionBus().interface()->isServiceRegistered(u"org.gnome.keyring.SystemPrompter"_s);
    }));

    ServerProcess questions; // its output tells of each
    questions.launch(u"dbus-monitor"_s, {u"interface='org.gnome.keyring.internal.Prompter'"_s});
    ASSERT_TRUE(questions.waitForReadyRead());

    SecretStore& store = SecretStore::shared();
    Task<bool> first = store.write(u"First"_s, u"value"_s);
    Task<bool> second = store.write(u"Second"_s, u"value"_s);
    Task<bool> third = store.write(u"Third"_s, u"value"_s);
    // Until the question is there, and has the keyboard, what is typed goes nowhere.
    for (int i = 0; i < 20 && !(first.isReady() && second.isReady() && third.isReady()); ++i) {
        await(sleepFor(700ms));
        QProcess::execute(u"xdotool"_s, {u"key"_s, u"ctrl+a"_s, u"p"_s, u"w"_s, u"Tab"_s, u"p"_s, u"w"_s, u"Return"_s});
    }
    EXPECT_TRUE(first.isReady() && await(std::move(first)));
    EXPECT_TRUE(second.isReady() && await(std::move(second)));
    EXPECT_TRUE(third.isReady() && await(std::move(third)));
    QByteArray told;
    EXPECT_TRUE(waitUntil([&] { return told.append(questions.readAll()).contains("StopPrompting"); }));
    EXPECT_EQ(told.count("BeginPrompting"), 1) << told.toStdString();
}
