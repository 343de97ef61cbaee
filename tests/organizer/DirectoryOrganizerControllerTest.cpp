/*
 * Runs the organizer from choosing a folder to the final alert, against a local HTTP server that
 * plays the model. organize() only starts a run; the test then waits for a request, an alert or
 * the end of the run. Files written for one scenario stay in the folder for the next.
 */
#include "organizer/DirectoryOrganizerController.h"
#include "panel/Controls.h"
#include "support/FolderTree.h"
#include "support/ShownAlert.h"
#include "support/ShownProgress.h"
#include "support/UseModel.h"

#include <QFileDialog>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class DirectoryOrganizerControllerTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        useModel(model);
    }

    void organize()
    {
        // Files changed just now count as in use and would be skipped, so they are aged first. The
        // check covers the scenario in which the folder has been deleted.
        if (QFileInfo::exists(folder.path()))
            makeOld(folder.path());
        controller.startOrganize();
        auto* chooser = qobject_cast<QFileDialog*>(shownAlert());
        Q_EMIT chooser->fileSelected(folder.path());
        chooser->hide();
    }

    /// The complete text of the last alert in this run.
    QString finalAlertText()
    {
        if (!waitUntil([this] { return !controller.isRunning(); }) || !shownAlert())
            return {};
        const QString text = shownText();
        press(u"OK"_s);
        return text;
    }

    bool receivesRequest() const
    {
        return waitUntil(
            [this] { return !model.requests().empty() && model.requests().back().path == "/api/generate"; });
    }

    HttpServer model;
    QTemporaryDir folder;
    // The controller outlives each test, while the server and folder do not, so a test has to wait
    // for its run to end.
    DirectoryOrganizerController& controller = DirectoryOrganizerController::shared();
};

TEST_F(DirectoryOrganizerControllerTest, DistinguishesOrganizedFoldersFromFailures)
{
    writeTree(folder.path(), {{"caf\xE9", ""}});
    organize();
    const QString nothingToDo = finalAlertText();
    EXPECT_TRUE(nothingToDo.contains(u"Already Organized"));
    EXPECT_TRUE(nothingToDo.contains(u"1 file or folder was skipped"));

    writeTree(folder.path(), {{"old/b.txt", "sorted"}, {"letter.odt", "open"}, {".~lock.letter.odt#", "anna"}});
    organize();
    EXPECT_TRUE(finalAlertText().contains(u"Nothing to Organize Yet"));
    ASSERT_TRUE(QFile::remove(folder.filePath(u"letter.odt"_s)));

    writeTree(folder.path(), {{"a.txt", "loose"}});
    model.answer("/api/generate", R"({"response": "What a nice folder!", "done": true})");
    model.answer("/api/generate", R"({"error": "out of memory"})", 500);
    for (const QString& reason : {u"usable plan"_s, u"out of memory"_s}) {
        organize();
        const QString failure = finalAlertText();
        EXPECT_TRUE(failure.contains(u"Planning Failed") && failure.contains(reason)) << failure.toStdString();
    }

    // The new file has the same content as a.txt. Duplicates are planned without the model, so
    // there is a change to preview even though another file has no place yet.
    writeTree(folder.path(), {{"mine/a.txt", "loose"}});
    organize();
    ASSERT_TRUE(waitUntil([] { return shownAlert(); }));
    EXPECT_TRUE(shows(*shownAlert(), u"1 file isn't in the plan: "_s));
    shownAlert()->close();
    ASSERT_TRUE(waitUntil([this] { return !controller.isRunning(); }));

    std::filesystem::remove_all(folder.path().toStdString());
    organize();
    EXPECT_TRUE(finalAlertText().contains(u"Scan Failed"));
}

TEST_F(DirectoryOrganizerControllerTest, AllowsOneRunAndCancelsQuietly)
{
    writeTree(folder.path(), {{"a.txt", "same"}, {"b.txt", "same"}});
    model.on("/api/generate");
    organize();
    // Once the request has arrived, the run is known to be in its planning step. A second start
    // must then open no chooser and leave the progress text alone.
    ASSERT_TRUE(receivesRequest());
    controller.startOrganize();
    EXPECT_FALSE(shownAlert());
    EXPECT_EQ(progressMessage(), u"Analyzing with AI..."_s);

    cancelProgress();
    ASSERT_TRUE(waitUntil([this] { return !controller.isRunning(); }));
    EXPECT_FALSE(shownAlert());
}
