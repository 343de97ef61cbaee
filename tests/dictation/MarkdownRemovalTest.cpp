/*
 * Checks when Markdown marks are stripped from a text on its way to an application and when they
 * stay. Nearly all the cases call pasted(), which wraps the spoken words, the target and the
 * selection in a transcript and hands it to withoutMarkdown() with a formatting context for the
 * same target. The window title comes from the scripted workspace, which the suite shares, so
 * SetUp() clears it before each test.
 */
#include "dictation/MarkdownRemoval.h"

#include "dictation/TargetContext.h"
#include "support/Installed.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const Application writer{.bundleIdentifier = u"libreoffice-writer"_s};
const QString minutes = u"# Minutes\n\n**Decisions**\n- **Tom:** brings ***cake***\n\n## Next meeting\nMonday"_s;

QString pasted(const QString& text, const Application& target, const QString& said = {}, const QString& selection = {})
{
    return withoutMarkdown(text, {.text = said, .target = target, .selection = selection},
                           createFormattingContext(target, {}));
}
} // namespace

class MarkdownRemovalTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { workspace = install<Workspace, ScriptedWorkspace>(); }
    void SetUp() override { workspace->title.clear(); }

    static inline ScriptedWorkspace* workspace;
};

TEST_F(MarkdownRemovalTest, RemovesMarkdownFromDocuments)
{
    const QString plain = u"Minutes\n\nDecisions\n- Tom: brings cake\n\nNext meeting\nMonday"_s;
    // An application with neither a kind nor an identifier is treated like a word processor, so
    // removal is the default.
    for (const Application& target : {writer, Application{.kind = ApplicationKind::mail}, Application()})
        EXPECT_EQ(pasted(minutes, target).toStdString(), plain.toStdString());
}

TEST_F(MarkdownRemovalTest, RemovesSmallMarksNextToLargeOnes)
{
    const QString notes = u"\n\n[^1]: Including VAT.\n[^2]: By mail."_s;
    const QString plainNotes = u"\n\n¹ Including VAT.\n² By mail."_s;
    // In "* 4 * 5 euros" the first asterisk is a bullet and becomes a hyphen, while the second one
    // means multiplication and stays.
    EXPECT_EQ(pasted(u"**Budget**\n\n---\n\n* 4 * 5 euros[^1]\n    * *No* banner[^2]"_s + notes, writer).toStdString(),
              (u"Budget\n\n- 4 * 5 euros¹\n    - No banner²"_s + plainNotes).toStdString());
    // The bold heading and the pipes survive in a table, but its footnote mark still becomes ¹.
    const QString table = u"| **Fair** |\n|---|\n| 20 euros%1 |"_s;
    EXPECT_EQ(pasted(table.arg(u"[^1]"_s) + notes, writer).toStdString(),
              (table.arg(u"¹"_s) + plainNotes).toStdString());
}

TEST_F(MarkdownRemovalTest, KeepsMarkdownWhereItIsWanted)
{
    for (const ApplicationKind kind : {ApplicationKind::editor, ApplicationKind::notes, ApplicationKind::message})
        EXPECT_EQ(pasted(minutes, {.kind = kind}), minutes);
    EXPECT_EQ(pasted(minutes, {.nativeIdentifier = u"firefox"_s}), minutes);
    EXPECT_EQ(pasted(minutes, writer, u"the minutes in markdown"_s), minutes);
    EXPECT_EQ(pasted(minutes, writer, u"make this shorter"_s, u"**Decisions:** none"_s), minutes);
    // The wish for bold text is in the instructions, which pasted() can't pass on, so
    // withoutMarkdown() is called directly.
    const Transcript command{.text = u"minutes"_s, .target = writer, .instructions = u"Use **bold** names."_s};
    EXPECT_EQ(withoutMarkdown(minutes, command, createFormattingContext(writer, {})), minutes);
    // Application() alone would lose the marks; the file name in the title is what keeps them.
    for (const QString& title : {u"notes.md - gedit"_s, u"notes.rst - gedit"_s, u"notes.py - gedit"_s}) {
        workspace->title = title;
        EXPECT_EQ(pasted(minutes, Application()), minutes) << title.toStdString();
    }
}

TEST_F(MarkdownRemovalTest, KeepsOtherAsterisksAndHashes)
{
    for (const QString& text : {
             u"2 ** 3 ** 2 is 512, and 2**3**2, too."_s,
             u"int main(int argc, char **argv, char **envp)"_s,
             u"f(**a, **b), src/**/test/**, and x**2 + y**2"_s,
             u"Rent** and heating**\n** including tax"_s,
             u"* Milk\n* Bread\n\n***"_s,
             u"[^1] matches everything but 1."_s,
             u"The password is Tr**ub4**dor."_s,
             u"# of guests: 12\n\n# of rooms: 5"_s,
             u"# Install it\napt install vim\n#1 is Anna, and C# is a note."_s,
             u"Use this:\n```\n## Title\n**bold**\n```"_s,
             u"| **Name** | Age |\n|---|---|\n| Tom | 5 |"_s,
         })
        EXPECT_EQ(pasted(text, writer).toStdString(), text.toStdString());
}
