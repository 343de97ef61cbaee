/*
 * Checks how text files are found, read and cut into overlapping chunks, using temporary files and
 * literal text. Failures are RAGError exceptions, whose messages failureOf() returns for
 * comparison. Chunk positions count characters as people see them, so an emoji made of several
 * code points counts as one.
 */
#include "knowledge/RAGFileProcessor.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "knowledge/RAGError.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>
#include <sys/stat.h>

using namespace Qt::StringLiterals;
using RAGFileProcessor::chunkText;
using RAGFileProcessor::discoverFiles;

namespace {
QString letters(qsizetype count)
{
    return QString(count, u'a');
}

// Returns an empty string if nothing was thrown, so a comparison with a message also proves that
// the work failed.
QString failureOf(auto work)
{
    try {
        work();
    } catch (const RAGError& error) {
        return error.message();
    }
    return {};
}
} // namespace

TEST(RAGFileProcessorTest, SkipsHiddenAndGeneratedFiles)
{
    const QTemporaryDir folder;
    for (const char* name : {"README.MD", "build.md", "notes/plan.md", "node_modules/a/index.js", ".git/x.txt",
                             "notes/build/x.txt", ".hidden.md", "package-lock.json", "report.PDF"})
        writeFile(folder.filePath(QLatin1String(name)), "text");
    // The link leads back to the folder that contains it. Following it would find the same files
    // again and again.
    ASSERT_TRUE(QFile::link(folder.path(), folder.filePath(u"notes/loop"_s)));

    const RAGFileProcessor::SourceFiles files = discoverFiles(folder.path());
    QStringList names;
    for (const RAGFileProcessor::TextFile& file : files.textFiles)
        names << file.path.sliced(folder.path().size());
    EXPECT_EQ(names, (QStringList{u"/README.MD"_s, u"/build.md"_s, u"/notes/plan.md"_s}));
    // Only report.PDF is counted. Hidden and generated files are left out of this number too.
    EXPECT_EQ(files.otherFileCount, 1);
    // A file that is skipped inside a folder is accepted when it is chosen itself.
    EXPECT_EQ(discoverFiles(folder.filePath(u"package-lock.json"_s)).textFiles.size(), 1);
    EXPECT_EQ(failureOf([&] { discoverFiles(folder.filePath(u"report.PDF"_s)); }), u"Unsupported file type: PDF"_s);
    EXPECT_EQ(failureOf([] { discoverFiles(u"/no/such"_s); }), u"File not found: /no/such"_s);
}

TEST(RAGFileProcessorTest, RejectsBinaryAndHugeFiles)
{
    const QTemporaryDir folder;
    const auto failure = [&](const QString& name) {
        return failureOf([&] { RAGFileProcessor::readFile(folder.filePath(name)); });
    };
    // The length is given because the constructor would otherwise stop at the null byte, which is
    // what makes this file binary despite its extension.
    writeFile(folder.filePath(u"film.ts"_s), QByteArray("G@\0\x10", 4));
    // Opening a pipe for reading normally blocks until somebody writes to it, so it has to be
    // recognized without that.
    ASSERT_EQ(::mkfifo(qPrintable(folder.filePath(u"pipe.txt"_s)), 0600), 0);
    writeFile(folder.filePath(u"dump.sql"_s), "insert");
    ASSERT_TRUE(QFile::resize(folder.filePath(u"dump.sql"_s), 100'000'001));

    EXPECT_EQ(failure(u"film.ts"_s), u"Unsupported file type: Unable to read file encoding"_s);
    EXPECT_EQ(failure(u"pipe.txt"_s), u"Unsupported file type: Unable to read file encoding"_s);
    EXPECT_TRUE(failure(u"dump.sql"_s).startsWith(u"File is larger than 100 MB"));
}

TEST(RAGFileProcessorTest, SplitsAtNaturalBreaksWithOverlap)
{
    using Windows = std::vector<std::pair<qsizetype, qsizetype>>;
    // Up to 1000 characters stay whole. Longer text is cut after at most 750, and the next chunk
    // starts 150 earlier: 1001 letters give 0 to 750 and 600 to 1001. A paragraph break at 400 is
    // used, one at 150 is too early, and a sentence end at 822 lies beyond the first 750. A
    // remainder of 799 stays whole, while one of 800 is cut again.
    const struct
    {
        const char* name;
        QString text;
        Windows windows;
    } cases[] = {
        {"only white space", u" \n\t"_s, {}},
        {"short", letters(50), {{0, 50}}},
        {"longest text that fits into one chunk", letters(1000), {{0, 1000}}},
        {"no break", letters(1001), {{0, 750}, {600, 1001}}},
        {"characters as people see them", u"👩‍👩‍👧"_s.repeated(1001), {{0, 750}, {600, 1001}}},
        {"paragraph before sentence",
         letters(400) + u"\n\n"_s + letters(300) + u". "_s + letters(297),
         {{0, 400}, {250, 704}, {554, 1001}}},
        {"a break too early", letters(150) + u"\n\n"_s + letters(849), {{0, 750}, {600, 1001}}},
        {"a sentence end too late",
         letters(500) + u"\n"_s + letters(319) + u". "_s + letters(228),
         {{0, 500}, {350, 1050}}},
        {"short ending joins the last chunk", letters(1399), {{0, 750}, {600, 1399}}},
        {"short ending after a space", letters(1200) + u" "_s + letters(199), {{0, 750}, {600, 1350}, {1200, 1400}}},
    };
    for (const auto& [name, text, expected] : cases) {
        Windows windows;
        for (const auto& [content, start, end] : chunkText(text)) {
            windows.emplace_back(start, end);
            // Turns the two character positions into lengths in QChars by measuring the prefixes,
            // then cuts out what lies between them.
            const QString window = firstCharacters(text, end).sliced(firstCharacters(text, start).size());
            EXPECT_EQ(content, window.trimmed()) << name;
        }
        EXPECT_EQ(windows, expected) << name;
    }
}

TEST(RAGFileProcessorTest, CollapsesWhitespace)
{
    // Four line ends shrink to one empty line, a lone carriage return becomes a line end, and four
    // spaces become one. Tabs are kept, and white space at both ends goes.
    EXPECT_EQ(chunkText(u" a\r\n\r\n\r\n\r\nb\rc\n    d\t\te\n"_s).at(0).content, u"a\n\nb\nc\n d\t\te"_s);
}
