/*
 * Compares the texts that RunQuestions builds, and the durations GenerationStats writes, with the
 * exact wording expected. Plain values go in and strings come back, so no window is opened.
 */
#include "codegen/GenerationStats.h"
#include "wizard/run/RunQuestions.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(RunTextsTest, ListsUpToFiveFailedFiles)
{
    // Six files are one more than the list shows, hence "... and 1 more"; first(5) below must not
    // add that line.
    QList<FileValidationResult> files(6, {.filePath = u"b"_s});
    // The path "%2" must appear unchanged, so text already inserted may not be taken for a
    // placeholder. Only the first error is shown, its 201 characters cut to 200 and an ellipsis.
    files.first() = {.filePath = u"%2"_s, .errors = {QString(201, u'x'), u"second"_s}};
    EXPECT_EQ(RunQuestions::aboutFailedFiles(files).alert.message,
              u"6 file(s) could not be fixed after multiple attempts:\n\n• %2\n  "_s + QString(200, u'x') +
                  u"…\n• b\n• b\n• b\n• b\n  ... and 1 more\n\n"
                  "Would you like to try fixing these files with a different AI model?"_s);
    EXPECT_FALSE(RunQuestions::aboutFailedFiles(files.first(5)).alert.message.contains(u"more"));
}

TEST(RunTextsTest, ShortensRepliesAndOffersToRetry)
{
    using enum UnusableResponse::Kind;
    const QString text(300, u'x');
    EXPECT_TRUE(RunQuestions::aboutInvalidResponse(u"a"_s, {reply, text}).alert.message.contains(text + u"\n\n"_s));
    // A reply of 300 characters is shown whole; the 301st is replaced by dots.
    EXPECT_TRUE(
        RunQuestions::aboutInvalidResponse(u"a"_s, {reply, text + u'y'}).alert.message.contains(text + u"...\n"_s));

    const RunQuestion lost = RunQuestions::aboutInvalidResponse(u"a"_s, {lostConnection, u"offline"_s});
    EXPECT_TRUE(lost.alert.message.startsWith(u"Could not connect to the AI service:\n\noffline\n\n"));
    EXPECT_EQ(lost.otherModel, u"Switch Model…"_s);
    EXPECT_EQ(lost.proceed, u"Retry"_s);
}

TEST(RunTextsTest, FormatsDurations)
{
    // Started seconds are dropped, not rounded: 59'999 ms is still "59 seconds".
    for (const auto& [milliseconds, text] : {std::pair(1'999, "1 second"),
                                             {59'999, "59 seconds"},
                                             {60'000, "1 minute"},
                                             {120'000, "2 minutes"},
                                             {125'000, "2m 5s"}}) {
        GenerationStats stats;
        stats.endTime = stats.startTime.addMSecs(milliseconds);
        EXPECT_EQ(stats.formattedDuration().toStdString(), text);
    }
}
