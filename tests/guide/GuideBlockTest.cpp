/*
 * Tests the parser for the guide's text format with good and bad lines, and then the guide's real
 * files. The names of shortcuts depend on the hold key in the shared KeyWatcher, so the test sets
 * it before each parse.
 */
#include "guide/GuideBlock.h"

#include "base/Error.h"
#include "guide/UserGuideSection.h"
#include "platform/KeyWatcher.h"

#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;
using enum GuideBlock::Kind;

TEST(GuideBlockTest, ReplacesOnlyShortcutPlaceholders)
{
    // In this raw string, \n is a backslash and an n, not a line break. Code keeps its bar and its
    // braces, while a command is split at the first bar only, so the one before `sort` stays in
    // the text.
    const QString file = uR"(code: \b\d{3}\n   a | b {{app_name}}

command: by size | → du -sh * | sort -rh
shortcut: {rewrite} | Tap both, or {type}
)"_s;
    const QList<GuideBlock> expected = {
        {code, {}, uR"(\b\d{3}\n   a | b {{app_name}})"_s},
        {command, u"by size"_s, u"→ du -sh * | sort -rh"_s},
        {shortcut, u"Menu + Alt"_s, u"Tap both, or Menu + Ctrl"_s},
    };
    KeyWatcher::shared().setHoldKey(u"Menu"_s);
    EXPECT_EQ(parseGuideBlocks(file), expected);
    // With a Ctrl key as the hold key, {type} can't be "right Ctrl + Ctrl", so it gets a wording
    // of its own.
    KeyWatcher::shared().setHoldKey(u"Control_R"_s);
    EXPECT_EQ(parseGuideBlocks(u"body: {type}, {rewrite}"_s).at(0).text, u"both Ctrl keys, right Ctrl + Alt"_s);
}

TEST(GuideBlockTest, RejectsInvalidLines)
{
    // In order: no colon, an unknown kind, two empty texts, a tip without a bar, one without a
    // text, and a command without a label.
    for (const char* line : {"no kind", "bulet: typo", "body:", "body:  ", "tip: Tip", "tip: Tip | ", "command:  | a"})
        EXPECT_THROW(parseGuideBlocks(QString::fromUtf8(line)), Error) << line;
}

TEST(GuideBlockTest, EveryGuideFileStartsWithATitle)
{
    QStringList files;
    for (const UserGuideSection& section : userGuideSections()) {
        files << u"%1.txt"_s.arg(section.file);
        SCOPED_TRACE(files.last().toStdString());
        const QList<GuideBlock> blocks = section.blocks();
        // Fatal, because first() and last() need a block. It also requires something below the
        // title.
        ASSERT_GT(blocks.size(), 1);
        EXPECT_EQ(blocks.first(), (GuideBlock{heading, {}, qtTrId(section.title)}));
        // A subheading at the end would have no content.
        EXPECT_NE(blocks.last().kind, subheading);
    }
    files.sort();
    // entryList is sorted by name, hence the sort above. The comparison finds files without a
    // section as well as sections without a file.
    EXPECT_EQ(files, QDir(u":/guide"_s).entryList());
}
