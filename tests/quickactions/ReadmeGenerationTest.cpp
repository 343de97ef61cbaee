/*
 * Runs the creation of a README from the search for the project folder to the written file. The
 * folder comes from the title of the editor's window or, failing that, from a dialog. The model's
 * answer is then saved under a free name, and the existing README.md must survive every outcome.
 * Failures are provoked at different stages, from the missing folder to the full disk, and must
 * leave no new file behind.
 */
#include "quickactions/readme/ReadmeGeneration.h"

#include "platform/KnownApplications.h"
#include "quickactions/Project.h"
#include "quickactions/QuickActionFixture.h"
#include "quickactions/QuickActions.h"
#include "quickactions/readme/ProjectDirectory.h"
#include "support/FullDisk.h"

#include <QFileDialog>

class ReadmeGenerationTest : public QuickActionFixture
{
protected:
    void SetUp() override
    {
        QuickActionFixture::SetUp();
        // createReadme has only the window to go by, so the title has to contain the path of the
        // temporary project.
        workspace->title = u"main.py - "_s + project.path();
    }

    const Project project{{"README.md", "Mine"}};
};

TEST_F(ReadmeGenerationTest, FindsOrAsksForTheProject)
{
    const QString home = QDir::homePath();
    const QString chosen = home + u"/chosen"_s;
    writeFile(chosen + u"/main.py"_s, {});
    writeFile(home + u"/shop/main.py"_s, {});
    // No title mentions the chosen folder, so rows that expect it must have asked with the dialog.
    // The row with gone.py expects no folder, which also means no dialog, since the loop would
    // have answered it with the chosen one.
    const struct
    {
        QString windowClass, title;
        std::optional<QString> folder;
    } cases[] = {
        {u"code"_s, u"main.py - ~/shop/main.py"_s, home + u"/shop"_s},
        {u"code"_s, u"main.py - ~/shop/gone.py"_s, {}},
        {u"code"_s, u"main.py - shop - Visual Studio Code"_s, chosen},
        {u"jetbrains-studio"_s, u"shop [~/shop] – main.py"_s, home + u"/shop"_s},
        {u"jetbrains-studio"_s, u"shop [~/shop] – Cart.java [core]"_s, home + u"/shop"_s},
        {u"jetbrains-pycharm"_s, u"shop – main.py [shop]"_s, chosen},
        {u"geany"_s, u"main.py - ~/shop"_s, chosen},
    };
    for (const auto& [windowClass, title, folder] : cases) {
        workspace->title = title;
        auto found = getProjectDirectory(applicationOfClass(windowClass));
        // The dialog has to be answered before the task is awaited, or the await would never end.
        // For rows without a dialog the cast gives null.
        if (auto* dialog = qobject_cast<QFileDialog*>(shownAlert())) {
            dialog->setDirectory(chosen);
            shownAlert()->accept();
        }
        EXPECT_EQ(await(std::move(found)), folder) << title.toStdString();
    }
}

TEST_F(ReadmeGenerationTest, NeverOverwritesExistingReadmes)
{
    model.answer("/api/generate", [this](const HttpServer::Request&) {
        // Takes the name README_1.md while the model is still answering, so a name picked before
        // the request would be outdated. The link leads nowhere, and a plain check for existence
        // would call the name free.
        QFile::link(u"nowhere"_s, project.filePath(u"README_1.md"_s));
        return reply("<think>hm</think># Shop");
    });
    QuickActions::createReadme(editor);
    EXPECT_EQ(takeAlertText(), u"README Generated\nSuccessfully created README_2.md in your project."_s);
    EXPECT_THAT(lastPrompt(), testing::StartsWith("Generate a professional README.md"));
    // The thinking part is removed and a final line break added.
    EXPECT_EQ(readFile(project.filePath(u"README_2.md"_s)), "# Shop\n");
    EXPECT_EQ(readFile(project.filePath(u"README.md"_s)), "Mine");
    // README_1.md is missing from this list because QDir leaves out broken links unless
    // QDir::System is given.
    EXPECT_EQ(project.entries(), (QStringList{u"README.md"_s, u"README_2.md"_s}));
}

TEST_F(ReadmeGenerationTest, DoesNotRecreateADeletedProject)
{
    model.answer("/api/generate", [this](const HttpServer::Request&) {
        // The folder vanishes between the request and the saving, which must fail rather than
        // create the folder again.
        QDir(project.path()).removeRecursively();
        return reply("# Shop");
    });
    QuickActions::createReadme(editor);
    EXPECT_TRUE(takeAlertText().startsWith(u"Generation Failed"));
    EXPECT_FALSE(QFileInfo::exists(project.path()));
}

TEST_F(ReadmeGenerationTest, ReportsFailuresWithoutCreatingFiles)
{
    // The answers are used in this order, one for each request: empty after the thinking part is
    // removed, cut off by the length limit, and finally a good one.
    model.answer("/api/generate", reply("<think>only this</think>"));
    model.answer("/api/generate", R"({"response": "# Sh", "done": true, "done_reason": "length"})");
    model.answer("/api/generate", reply("# Shop"));
    QuickActions::createReadme(editor);
    EXPECT_EQ(takeAlertText(), u"Generation Failed\nCould not generate README: The model's answer is empty."_s);
    QuickActions::createReadme(editor);
    EXPECT_TRUE(takeAlertText().contains(u"cut off"));
    {
        // The third answer is good, so this failure can only come from writing. The block ends the
        // shortage before the next case.
        const FullDisk disk;
        QuickActions::createReadme(editor);
        EXPECT_TRUE(takeAlertText().startsWith(u"Generation Failed"));
    }
    QuickActions::createReadme({});
    shownAlert()->reject(); // closes the dialog that asks for the folder
    EXPECT_TRUE(takeAlertText().startsWith(u"Project Not Found"));

    useNoModel();
    QuickActions::createReadme(editor);
    EXPECT_TRUE(takeAlertText().endsWith(u"to generate README files."));
    EXPECT_EQ(project.entries(), QStringList{u"README.md"_s});
}

TEST_F(ReadmeGenerationTest, CancelsQuietly)
{
    // No answer is given, so the request is still open when it is canceled.
    model.on("/api/generate");
    Task<> request = ReadmeGeneration::processReadmeGenerationWithProgress(editor);
    ASSERT_TRUE(receivesRequest(model));
    cancelProgress();
    // Cancellation must not throw, and TearDown checks that no alert is left either.
    await(std::move(request));
    EXPECT_EQ(project.entries(), QStringList{u"README.md"_s});
}

TEST_F(ReadmeGenerationTest, HandlesRequestsOnlyInCodeEditors)
{
    EXPECT_TRUE(ReadmeGeneration::isRequested({.text = u"Write a readme"_s, .target = editor}));
    EXPECT_FALSE(ReadmeGeneration::isRequested({.text = u"Write a readme"_s, .target = notes}));
}
