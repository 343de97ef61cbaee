/*
 * Checks that the user hears once a month, at most, that spending has reached the limit. Costs go
 * into a real usage store in a temporary folder, the check runs for a given day, and the scripted
 * notifier collects the notices.
 */
#include "ai/usage/MonthlySpendingCheck.h"

#include "ai/usage/UsageTrackingStore.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/ScriptedNotifier.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(MonthlySpendingCheckTest, NotifiesOncePerMonth)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    settings.file().setValue(u"monthlySpendingLimit"_s, 5.0);
    UsageTrackingStore store{folder.path(), settings};
    ScriptedNotifier notifier;
    int opened = 0;
    const auto newCheck = [&] {
        return std::make_unique<MonthlySpendingCheck>(store, settings, notifier, [&opened] { ++opened; });
    };
    auto check = newCheck();
    // Waits for the store to write the record before running the check, which would otherwise miss
    // it. Returns the number of notices so far, not just the new ones.
    const auto spend = [&](double dollars, QDate day) {
        store.record({.timestamp = day.startOfDay(), .provider = AIProvider::openAI, .costUSD = dollars});
        EXPECT_TRUE(await(happened(&store, &UsageTrackingStore::changed, patience)));
        await(check->run(day));
        return notifier.shown.size();
    };

    // April's $4 doesn't count in May: 4 + 1 = 5 reaches the limit only on 31 May.
    EXPECT_EQ(spend(4, QDate(2026, 4, 30)), 0);
    EXPECT_EQ(spend(4, QDate(2026, 5, 1)), 0);
    EXPECT_EQ(spend(1, QDate(2026, 5, 31)), 1);
    EXPECT_EQ(spend(9, QDate(2026, 5, 31)), 1);
    // The new object shares just the store and the settings with the old one, so the notice given
    // in May must be remembered outside the check.
    check = newCheck(); // as if the program had been restarted
    EXPECT_EQ(spend(9, QDate(2026, 5, 31)), 1);
    EXPECT_EQ(spend(9, QDate(2026, 6, 1)), 2);

    EXPECT_TRUE(notifier.shown[0].body.contains(u"$5.00"_s)) << notifier.shown[0].body.toStdString();
    notifier.shown[0].clicked();
    EXPECT_EQ(opened, 1);

    // A limit of zero means no limit, so July's $9 adds no third notice.
    settings.file().setValue(u"monthlySpendingLimit"_s, 0.0);
    EXPECT_EQ(spend(9, QDate(2026, 7, 1)), 2);
}
