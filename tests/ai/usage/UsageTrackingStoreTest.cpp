/*
 * Checks how the store sums, prunes and protects usage records. The fixture gives each test a
 * store in a new temporary folder, and its record() returns only after the store has reported a
 * change, so totals can be read right away. Several tests go around the store and damage or lock
 * its database file, to see that records survive.
 */
#include "ai/usage/UsageTrackingStore.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
struct UsageTrackingStoreTest : testing::Test
{
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    UsageTrackingStore store{folder.path(), settings};
    const QDate today = QDate::currentDate();

    /// Returns true if the records were written.
    bool record(const QList<UsageRecord>& records)
    {
        // Hands over all records before waiting, so the batch needs just one change signal.
        for (const UsageRecord& record : records)
            store.record(record);
        return await(happened(&store, &UsageTrackingStore::changed, patience));
    }
};

// Each request has 10 + 5 = 15 tokens. Without a cost, it counts as unpriced.
UsageRecord request(const QString& model, std::optional<double> cost, QDateTime time = QDateTime::currentDateTime())
{
    return {.timestamp = std::move(time),
            .provider = AIProvider::openAI,
            .providerName = u"OpenAI (ChatGPT)"_s,
            .modelName = model,
            .requestType = u"chat"_s,
            .inputTokens = 10,
            .outputTokens = 5,
            .costUSD = cost};
}
} // namespace

TEST_F(UsageTrackingStoreTest, SumsUsageAndCountsUnpricedRequests)
{
    // Midnight is the first moment of today. The last record is one millisecond older and must not
    // count.
    const QDateTime midnight = today.startOfDay();
    ASSERT_TRUE(record({request(u"cheap"_s, 0.25, midnight), request(u"dear"_s, 2, midnight),
                        request(u"cheap"_s, 0.5, midnight), request(u"new"_s, std::nullopt, midnight),
                        request(u"cheap"_s, 1, midnight.addMSecs(-1))}));

    const UsageTotals total = store.total(today, today);
    EXPECT_EQ(total.requests, 4);
    // Four requests of 15 tokens. The unpriced one adds its tokens, but nothing to the cost: 0.25
    // + 2 + 0.5 = 2.75.
    EXPECT_EQ(total.tokens, 60);
    EXPECT_DOUBLE_EQ(total.costUSD, 2.75);
    EXPECT_EQ(total.unpricedRequests, 1);

    const QList<ModelUsage> models = store.byModel(today, today);
    ASSERT_EQ(models.size(), 3);
    // The most expensive model comes first: $2 before 0.25 + 0.5 = $0.75, and the unpriced one
    // last.
    EXPECT_EQ(models[0].modelName, u"dear"_s);
    EXPECT_EQ(models[1].modelName, u"cheap"_s);
    EXPECT_EQ(models[1].requests, 2);
    EXPECT_EQ(models[2].unpricedRequests, 1);
}

TEST_F(UsageTrackingStoreTest, WritesNothingWhileTrackingIsOff)
{
    settings.usageTrackingEnabled.set(false);
    store.record(request(u"any"_s, 1));
    // Tracking is on again before the event loop turns, so the first request is left out only if
    // the setting counts at the time of record().
    settings.usageTrackingEnabled.set(true);
    ASSERT_TRUE(record({request(u"any"_s, 1)}));
    EXPECT_EQ(store.total(today, today).requests, 1);
}

TEST_F(UsageTrackingStoreTest, DeletesRecordsAfterAYear)
{
    // Whole months are kept: on 20 May 2026, the oldest day to stay is 1 May 2025.
    const QDate oldestKept(today.year() - 1, today.month(), 1);
    ASSERT_TRUE(record({request(u"today"_s, 1), request(u"kept"_s, 1, oldestKept.startOfDay()),
                        request(u"forgotten"_s, 1, oldestKept.startOfDay().addMSecs(-1))}));
    store.prune();
    // The range starts a day early, so it would also count the forgotten record if it were still
    // there.
    EXPECT_EQ(store.total(oldestKept.addDays(-1), today).requests, 2);
    EXPECT_EQ(store.total(oldestKept, oldestKept).requests, 1);
}

TEST_F(UsageTrackingStoreTest, PreservesRecordsDespiteAWrongClock)
{
    // Both records are far older than a year, but only 300 days apart. A limit that relied on
    // today's date alone would delete them both.
    const QDate last = today.addDays(-3000);
    ASSERT_TRUE(
        record({request(u"last"_s, 1, last.startOfDay()), request(u"before"_s, 1, last.startOfDay().addDays(-300))}));
    store.prune();
    EXPECT_EQ(store.total(last.addDays(-300), today).requests, 2);
}

TEST_F(UsageTrackingStoreTest, BacksUpAndReplacesADamagedFile)
{
    writeFile(folder.filePath(u"usage-tracking.db"_s), QByteArray("no database").repeated(500));
    ASSERT_TRUE(record({request(u"any"_s, 1)}));
    EXPECT_EQ(store.total(today, today).requests, 1);
    EXPECT_TRUE(readFile(folder.filePath(u"usage-tracking.db.damaged"_s)).startsWith("no database"));
}

TEST_F(UsageTrackingStoreTest, RecoversRecordsFromADamagedDatabase)
{
    QList<UsageRecord> records;
    for (int i = 0; i < 500; ++i)
        records.append(request(u"any"_s, std::nullopt));
    ASSERT_TRUE(record(records));
    store.flush();
    const QString path = folder.filePath(u"usage-tracking.db"_s);
    QByteArray content = readFile(path);
    // Overwrites one block of 4096 bytes in the middle and leaves the file's length unchanged. The
    // division rounds down to a block's start: in a file of 100,000 bytes, 50,000 becomes 12 *
    // 4096 = 49,152.
    writeFile(path, content.replace(content.size() / 2 / 4096 * 4096, 4096, QByteArray(4096, 'x')));
    UsageTrackingStore damaged(folder.path(), settings);
    // The records in the damaged block may be lost, so not all 500 are expected. If there are
    // none, value(0) gives an empty entry and the test fails without crashing.
    EXPECT_GT(damaged.byModel(today, today).value(0).requests, 400);
}

TEST_F(UsageTrackingStoreTest, RetriesFailedWrites)
{
    ASSERT_TRUE(record({request(u"first"_s, 1)}));
    SqliteDatabase other(folder.filePath(u"usage-tracking.db"_s));
    // Takes SQLite's write lock at once, so the store can't write until the COMMIT below.
    other.execute(u"BEGIN IMMEDIATE"_s);
    store.record(request(u"second"_s, 1));
    turnEventLoop(); // lets the write fail
    other.execute(u"COMMIT"_s);
    // Writing the third record must also bring in the second, whose own write failed.
    ASSERT_TRUE(record({request(u"third"_s, 1)}));
    EXPECT_EQ(store.total(today, today).requests, 3);
}
