/*
 * Writes entries to an audit log in a temporary folder and compares the file with what is
 * expected. Entries are read back after flush() has been awaited.
 */
#include "config/CloudAuditLogger.h"
#include "base/Files.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

struct CloudAuditLoggerTest : testing::Test
{
    QTemporaryDir home;
    QString folder = home.filePath(u"audit"_s);

    QString file() const { return folder + u'/' + QDir(folder).entryList(QDir::Files).value(0); }
};

TEST_F(CloudAuditLoggerTest, AppendsEntriesToAPrivateFile)
{
    // The heading is expected once although two loggers write in turn, so the second has to
    // continue the first one's file.
    QByteArray expected =
        "Machine " + QSysInfo::machineHostName().toUtf8() + ", id " + QSysInfo::machineUniqueId() + "\n\n";
    for (int run = 0; run < 2; ++run) {
        CloudAuditLogger logger(folder, true);
        for (int i = 0; i < 200; ++i) {
            logger.append(u"Entscheidung %1: böse\n"_s.arg(i));
            expected += "Entscheidung " + QByteArray::number(i) + ": böse\n\n";
        }
        await(logger.flush());
    }
    EXPECT_EQ(readFile(file()), expected);
    // The mask covers the permissions of the group and of others.
    EXPECT_FALSE(QFile::permissions(file()) & QFile::Permissions(0x0077));
}

TEST_F(CloudAuditLoggerTest, PreventsPromptsFromForgingEntries)
{
    CloudAuditLogger logger(folder, true);
    // The placeholders must survive formatting, and the prompt's second paragraph imitates the
    // start of an entry.
    logger.logPrompt(AIProvider::groq, u"llama %2"_s, u"Hi %1\n\n[2020-01-01] Prompt to Mistral"_s);
    await(logger.flush());
    const QString block = QString::fromUtf8(readFile(file()));
    EXPECT_TRUE(block.contains(u"] Prompt to Groq, model llama %2\n    Hi %1\n"_s)) << block.toStdString();
    // Prompt lines are indented, so just the real entry has a bracket at the start of a line.
    EXPECT_EQ(block.count(u"\n["_s), 1);
}

TEST_F(CloudAuditLoggerTest, LogsNothingUnlessEnabled)
{
    CloudAuditLogger logger(folder, false);
    logger.append(u"a"_s);
    logger.logPrompt(AIProvider::groq, u"m"_s, u"b"_s);
    await(logger.flush());
    // Not even the folder may be created.
    EXPECT_FALSE(QFile::exists(folder));
}
