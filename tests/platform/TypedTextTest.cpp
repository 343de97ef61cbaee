/*
 * Checks when a space is needed between existing text and text that is pasted. TypedText decides
 * it from the text it knows, and on GNOME a script does, so one table of cases is run through
 * both, the script in Node.js. The last test checks what TypedText still knows after undo.
 */
#include "platform/linux/x11/TypedText.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QJsonArray>

using namespace Qt::StringLiterals;

TEST(TypedTextTest, NeedsASpaceOnlyAfterWords)
{
    const std::pair<QString, bool> cases[] = {
        {u"I think that"_s, true},
        {u"I think that "_s, false},
        {u"Dear Anna,"_s, true},
        {u"Dear Anna,\r"_s, false},
        {u"at 5"_s, true},
        {u"the parcel ("_s, false},
        {u"the parcel (a big one)"_s, true},
        {u"She said \""_s, false},
        {u"She said \"yes\""_s, true},
        {u"Er sagte „ja“"_s, true},
        {u"l'"_s, false},
        {u"self-"_s, false},
        {u"on Monday –"_s, true},
        {u"and/"_s, false},
        {u"anna@"_s, false},
        {u"สวัสดี"_s, false},
        {u"안녕"_s, true},
    };
    // On GNOME, the extension decides.
    QJsonArray texts;
    for (const auto& [text, needsSpace] : cases)
        texts << text;
    // Prints three lines, which are checked one by one below. The script counts positions in
    // characters, not UTF-16 units: in "😀 wonder ful", 8 is right after "wonder", so a space is
    // needed before the new text but not after it. A "|" marks the caret and is removed first.
    const QString script =
        QString::fromUtf8(readFile(u":/platform/gnome/text.js"_s) + "const ends = " + Json::compact(texts) +
                          R"(.map(text => [text, [...text].length]);
        console.log(JSON.stringify(ends.map(([text, end]) => neededSpaces(text, end, end)[0])));
        const around = text => neededSpaces(text.replace('|', ''), text.indexOf('|'), text.indexOf('|'));
        console.log(JSON.stringify(['wonder|ful', 'Hi |you', 'Hi| you', 'Hi.|You', '|你好'].map(around)));
        console.log(...neededSpaces('wonder', 6, 0), ...neededSpaces('😀 wonder ful', 8, 8));)");
    const ProcessResult result = await(runProcess({u"node"_s, {u"--input-type=module"_s, u"--eval"_s, script}}));
    ASSERT_TRUE(result.succeeded()) << result.errors.toStdString();
    const QList<QByteArray> lines = result.output.split('\n');
    const QJsonArray spaces = Json::parse(lines[0]).toArray();
    EXPECT_EQ(lines[1], "[[false,false],[false,true],[true,false],[true,true],[false,false]]");
    EXPECT_EQ(lines[2], "false false true false") << "not if a word is selected";

    for (qsizetype i = 0; const auto& [text, needsSpace] : cases) {
        EXPECT_EQ(TypedText(text).needsSpace(), needsSpace) << text.toStdString();
        // The results have no names, so they must be in the order of the cases.
        EXPECT_EQ(spaces[i++].toBool(), needsSpace) << text.toStdString();
    }
}

TEST(TypedTextTest, UndoRevertsAPaste)
{
    TypedText text(u"Dear Anna,"_s);
    text.paste(u" the train leaves at nine.\n"_s);
    text.paste(u"See you."_s);
    // The first two undos take back one paste each, leaving the line break and then "Dear Anna,".
    // The third goes beyond the known pastes.
    text.undo();
    EXPECT_FALSE(text.needsSpace());
    text.undo();
    EXPECT_TRUE(text.needsSpace());
    text.undo();
    EXPECT_FALSE(text.needsSpace()) << "any letters may have been undone";

    text.paste(u"See you."_s);
    text.add(U'!');
    text.undo();
    EXPECT_FALSE(text.needsSpace());
}
