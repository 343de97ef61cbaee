/*
 * Checks that an open usage window picks up new records and tells free, priced and unpriced models
 * apart. Three requests go through the store, and the test then reads the chart's description and
 * the table's cells.
 */
#include "ai/usage/UsageDashboardWindowController.h"

#include "config/Settings.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTableWidget>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(UsageDashboardWindowControllerTest, ShowsNewRequestsAndUnknownPrices)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    UsageTrackingStore store{folder.path(), settings};
    UsageDashboardWindowController dashboard(store);
    dashboard.show();
    const auto* table = dashboard.findChild<QTableWidget*>();
    const auto* chart = dashboard.findChild<UsageChart*>();
    // Without records, there is nothing to draw, so the chart stays hidden until the first ones
    // arrive.
    EXPECT_FALSE(chart->isVisible());

    store.record(UsageRecord::forReply(AIProvider::ollama, u"llama3.2"_s, u"chat"_s, 100, 20, 900));
    // 100,000 input tokens cost $0.25 here. The third model has no known price, so the total can
    // only say "Over $0.25".
    store.record(UsageRecord::forReply(AIProvider::openAI, u"gpt-4o"_s, u"chat"_s, 100'000, 0, 900));
    store.record(UsageRecord::forReply(AIProvider::openAI, u"next-year"_s, u"chat"_s, 100, 20, 900));
    EXPECT_TRUE(await(happened(table->model(), &QAbstractItemModel::rowsInserted, patience)));

    EXPECT_TRUE(chart->isVisible());
    EXPECT_TRUE(chart->accessibleDescription().endsWith(u"Over $0.25, 3 requests"_s))
        << chart->accessibleDescription().toStdString();
    QStringList costs;
    for (int row = 0; row < table->rowCount(); ++row)
        costs.append(table->item(row, 0)->text() + u' ' + table->item(row, 4)->text());
    // Sorting makes the comparison independent of the order of the table's rows.
    costs.sort();
    EXPECT_EQ(costs, QStringList({u"gpt-4o $0.25"_s, u"llama3.2 Free"_s, u"next-year Price unknown"_s}));
}
