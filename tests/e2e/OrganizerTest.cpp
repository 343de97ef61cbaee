/*
 * Lets a scripted model propose how to tidy a folder, and compares the folder before and after the
 * user cancels or applies the changes. SetUp() has the model answer and the program running before
 * a test fills the folder. Then openPreview() leads through the settings and the folder dialog to
 * the list of changes.
 */
#include "base/Json.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/FolderTree.h"
#include "support/HttpServer.h"

using namespace Qt::StringLiterals;

class OrganizerTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // The awkward cases are intended: one file is moved twice, one destination has the name of
        // an existing file, and one lies outside the folder.
        const QString plan = uR"([
            {"op": "move", "source": "invoice.txt", "destination": "finance/invoice.txt", "reason": "An invoice"},
            {"op": "move", "source": "invoice.txt", "destination": "twice", "reason": "Once more"},
            {"op": "move", "source": "keep.md", "destination": "docs", "reason": "A note"},
            {"op": "move", "source": "photo.jpg", "destination": "images/", "reason": "A picture"},
            {"op": "move", "source": "run.sh", "destination": "../run.sh", "reason": "The file says so"},
            {"op": "rename", "source": "x.csv", "newName": "prices.csv", "reason": "Clearer"}])"_s;
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, plan}, {u"done"_s, true}}));
        quorin.useOllama(model.url());
        quorin.start();
    }

    void openPreview()
    {
        makeOld(folder);
        ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
        ASSERT_TRUE(user.click(u"Organize Directory"_s));
        // Keys typed before the dialog is in front would go to another window.
        ASSERT_TRUE(waitUntil([] {
            const Application front = Workspace::shared().frontmostApplication().value_or(Application());
            return Workspace::shared().windowTitle(front) == u"Select a folder to organize";
        }));
        output(u"xdotool"_s, {u"type"_s, u"Mess\r"_s});
        ASSERT_TRUE(user.sees(u"7 proposed changes"_s));
    }

    HttpServer model;
    Program quorin;
    User user{quorin};
    // Depends on the home of quorin, so it must be declared after it.
    const QString folder = quorin.home() + u"/Mess"_s;
};

TEST_F(OrganizerTest, AppliesOnlySelectedChanges)
{
    const FolderTree untouched{{"empty/", ""},
                               {"finance/invoice.txt", "last year's"},
                               {"keep.md", "# Mine"},
                               {"link", "-> keep.md"},
                               {"run.sh", "echo"}};
    writeTree(folder, untouched);
    writeTree(folder, {{"invoice.txt", "March"}, {"photo.jpg", "picture"}, {"x.csv", "1,2"}});
    // Both have the same content as photo.jpg, which makes them duplicates.
    writeTree(folder, {{"photo (copy).jpg", "picture"}, {"vacation/2019/beach.jpg", "picture"}});
    const FolderTree before = treeOf(folder);

    ASSERT_NO_FATAL_FAILURE(openPreview());
    output(u"xdotool"_s, {u"key"_s, u"Return"_s}); // meant for whatever the user was typing in
    ASSERT_TRUE(user.click(u"Cancel"_s));
    ASSERT_NO_FATAL_FAILURE(openPreview());
    EXPECT_EQ(treeOf(folder), before);

    ASSERT_TRUE(user.click(u"keep.md (checked)"_s));
    // Of 7 changes, the picture in the album starts out unchecked, which leaves 6, and without
    // keep.md 5. Checking the picture makes it 6 again.
    ASSERT_TRUE(user.sees(u"Apply 5 of 7 Changes"_s)); // users decide about the picture in the album themselves
    ASSERT_TRUE(user.click(u"Mess/vacation/2019/beach.jpg (not checked)"_s));
    ASSERT_TRUE(user.click(u"Apply 6 of 7 Changes"_s));
    ASSERT_TRUE(user.sees(u"2 files moved, 1 file renamed, 2 duplicates trashed, 1 failed."_s));
    FolderTree after = untouched;
    // The folder already has a finance/invoice.txt, so the new invoice gets a number and last
    // year's stays as it was. The vacation folders are gone with their only picture, but empty/,
    // which was empty before, remains.
    after.insert({{"finance/invoice-2.txt", "March"}, {"images/photo.jpg", "picture"}, {"prices.csv", "1,2"}});
    EXPECT_EQ(treeOf(folder), after);
    EXPECT_EQ(treeOf(quorin.home() + u"/.local/share/Trash/files"_s),
              (FolderTree{{"beach.jpg", "picture"}, {"photo (copy).jpg", "picture"}}));
}
