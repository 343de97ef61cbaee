/*
 * Checks that the audit log sets a damaged file aside, still saves entries recorded during a write
 * problem, and keeps the newest thousand.
 */
#include "companion/CompanionAuditLog.h"

#include "base/Files.h"
#include "base/Json.h"
#include "support/Await.h"
#include "support/FullDisk.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(CompanionAuditLogTest, KeepsTheNewestThousandEntries)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"audit.json"_s);
    writeFile(path, "[{");
    CompanionAuditLog log(path);
    log.record({}, u"GET /"_s, 200, 0);
    EXPECT_TRUE(waitUntil([&] { return wasSetAside(path); }));
    await(log.flush());
    {
        const FullDisk full;
        for (int size = 1; size <= 1000; ++size)
            log.record({}, u"GET /"_s, 200, size);
        await(log.flush());
    }
    // Flushes again once full is gone, to store what was recorded meanwhile. Of 1001 entries, the
    // one with size 0 has to drop out.
    await(log.flush());
    const QJsonArray entries = Json::parse(readFile(path)).toArray();
    ASSERT_EQ(entries.size(), 1000);
    EXPECT_EQ(entries.first()[u"byteCount"].toInt(), 1);
    EXPECT_EQ(entries.last()[u"byteCount"].toInt(), 1000);
}
