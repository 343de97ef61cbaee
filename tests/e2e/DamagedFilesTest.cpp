/*
 * Starts the program with a settings or secrets file that breaks off in the middle, and waits for
 * a notification about it. Each case gets its own home folder, and the files are written before
 * the start because the program reads them then.
 */
#include "base/Files.h"
#include "e2e/Program.h"
#include "support/Await.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(DamagedFilesTest, ReportsDamageWithoutAddingALoginItem)
{
    const SessionBus session;
    NotificationServer notifications;
    ASSERT_TRUE(notifications.serve());
    // In each case one file is cut off and the other is complete, so the message has to name the
    // right one.
    const struct
    {
        QByteArray settings;
        QByteArray secrets;
        QString told;
    } cases[] = {
        {R"({"aiProvider": 5, "ollamaMo)", R"({"keeper": "file", "secrets": {}})", u"settings were damaged"_s},
        {R"({"aiProvider": 6, "hasShownSettingsOnFirstLaunch": true, "hasRegisteredLoginItem": true})",
         R"({"keeper": "fi)", u"Restore secrets.json"_s},
    };
    for (const auto& damage : cases) {
        SCOPED_TRACE(damage.told.toStdString());
        Program quorin;
        writeFile(quorin.home() + u"/.local/share/Quorin/settings.json"_s, damage.settings);
        writeFile(quorin.home() + u"/.local/share/Quorin/secrets.json"_s, damage.secrets);
        quorin.start();
        EXPECT_TRUE(waitUntil([&] { return notifications.body.contains(damage.told); }));
        EXPECT_FALSE(QFile::exists(quorin.home() + u"/.config/autostart"_s));
    }
}
