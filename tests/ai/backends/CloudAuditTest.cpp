/*
 * Sends one prompt to a scripted local server and tries another whose stop was requested
 * beforehand, then reads the audit log from disk to check that it holds the first prompt and no
 * trace of the second.
 */
#include "ai/backends/cloud/CloudService.h"
#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/CloudAuditLogger.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;

TEST(CloudAuditTest, LogsOnlySentPrompts)
{
    writeFile(AppPaths::supportDirectory() + u"/enterprise-config.plist"_s,
              R"(<plist version="1.0"><dict><key>cloudAuditLog</key><true/></dict></plist>)");
    HttpServer server;
    server.answer("/v1/messages", R"({"content": [{"type": "text", "text": "An answer"}]})");
    CloudVendor vendor = cloudVendor(AIProvider::anthropic);
    vendor.address = server.url();
    CloudService service(vendor, u"secret"_s, u"claude"_s);
    await(service.formatText(u"A question"_s, {.appType = TextFormat::rawPrompt}));

    std::stop_source stopped;
    stopped.request_stop();
    EXPECT_THROW(await(service.formatText(u"Never sent"_s, {}, stopped.get_token())), AIServiceError);

    // The log has to be flushed before its folder is listed, or the entry might not be on disk
    // yet.
    await(CloudAuditLogger::shared().flush());
    const QDir folder(AppPaths::supportDirectory() + u"/audit"_s);
    // If no log was written, value(0) yields an empty name instead of reading past the end of the
    // list.
    const QString log = QString::fromUtf8(readFile(folder.filePath(folder.entryList(QDir::Files).value(0))));
    EXPECT_TRUE(log.endsWith(u"] Prompt to Anthropic (Claude), model claude\n    A question\n\n"_s))
        << log.toStdString();
    EXPECT_EQ(log.count(u"Prompt to"_s), 1);
}
