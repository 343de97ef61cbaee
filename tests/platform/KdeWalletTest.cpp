#include "platform/SecretStore.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

TEST(KdeWalletTest, IsStartedForTheFirstSecret)
{
    qputenv("XDG_CURRENT_DESKTOP", "KDE");
    SessionBus session;
    session.bus().announce(u"org.kde.kwalletd5"_s);
    QDBusConnection::sessionBus().registerService(u"org.kde.kwalletd5"_s);
    const auto store = SecretStore::forThisDesktop();
    Task<bool> isWritten = store->write(u"Key"_s, u"value"_s);
    EXPECT_TRUE(staysSo([&] { return !isWritten.isReady(); }, 200ms));
    session.startKeyring("pw");
    EXPECT_TRUE(await(std::move(isWritten)));
    QFile keeper(QDir::homePath() + u"/.local/share/Quorin/secrets.json"_s);
    ASSERT_TRUE(keeper.open(QIODevice::ReadOnly));
    EXPECT_FALSE(keeper.readAll().contains("value"));
}
