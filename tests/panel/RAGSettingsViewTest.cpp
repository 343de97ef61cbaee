/*
 * Runs the knowledge settings view against a real RAGManager, a temporary folder of small files
 * and a scripted Ollama server. Tests switch the feature on, add sources through the actual file
 * dialog, and read the results back from the table and the labels. Indexing goes on in the event
 * loop, so most results are awaited. The feature must be switched on before sources are added,
 * because the Add button is disabled until then.
 */
#include "panel/knowledge/RAGSettingsView.h"

#include "base/Files.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/ScriptedOllama.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/controls/Switch.h"

#include <gtest/gtest.h>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QTemporaryDir>
#include <QTreeWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
class RAGSettingsViewTest : public testing::Test
{
protected:
    RAGSettingsViewTest()
    {
        // The manager and the view exist before this body runs, so they have to pick up these
        // values later. The view is shown last, when the server address and the files are ready.
        Settings::shared().ollamaBaseURL.set(ollama.server.url());
        Settings::shared().ragEnabled.set(false);
        Settings::shared().ragPrivacyMode.set(true);
        for (const QString& name :
             {u"garden/beans.md"_s, u"garden/roses.md"_s, u"bread.txt"_s, u"report.pdf"_s, u"scans/1.pdf"_s})
            writeFile(folder.filePath(name), name.toUtf8());
        view.show();
    }

    // Waits for the manager while the folder and the server it works with still exist.
    void TearDown() override { await(manager.shutDown()); }

    void switchOn() const { controlNamed<Switch>(view, u"Enabled"_s)->click(); }
    bool eventuallyShows(const QString& text) const
    {
        return waitUntil([&] { return shows(view, text); });
    }

    /// Selects these files in the dialog's list, and confirms.
    void add(const QStringList& names)
    {
        controlNamed<IconButton>(view, u"Add"_s)->click();
        // The dialog is searched from the window, since a test may have put the view inside
        // another page.
        auto* dialog = view.window()->findChild<QFileDialog*>();
        dialog->setDirectory(folder.path());
        // Lets files of other types be picked too, such as report.pdf.
        dialog->setNameFilter(u"*"_s);
        auto* list = dialog->findChild<QTreeView*>();
        list->setFocus();
        for (const QString& name : names) {
            const QModelIndex entry = dialog->findChild<QFileSystemModel*>()->index(folder.filePath(name));
            // Select adds to the selection, so the names from earlier rounds stay selected.
            list->selectionModel()->select(entry, QItemSelectionModel::Select | QItemSelectionModel::Rows);
        }
        dialog->findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Open)->click();
    }

    // Gives each row as its name and status, for example "garden 2, bread.txt 1", so that one
    // comparison covers order, names and results.
    std::string rows() const
    {
        QStringList rows;
        for (QTreeWidgetItemIterator row(table); *row; ++row)
            rows << (*row)->text(0) + u' ' + (*row)->text(1);
        return rows.join(u", ").toStdString();
    }

    // The order of these members matters: the manager keeps its index in the folder, the view uses
    // the manager, and the table is found in the view. They are destroyed in reverse.
    const QTemporaryDir folder;
    ScriptedOllama ollama;
    RAGManager manager{folder.filePath(u"index.json"_s)};
    RAGSettingsView view{manager};
    QTreeWidget* const table = view.findChild<QTreeWidget*>();
};
} // namespace

TEST_F(RAGSettingsViewTest, AddsAndRemovesFilesAndFolders)
{
    switchOn();
    add({u"garden"_s, u"report.pdf"_s, u"bread.txt"_s, u"scans"_s});
    // Each file holds just its own name and makes one chunk: two from garden and one from
    // bread.txt. The PDF files add none.
    ASSERT_TRUE(eventuallyShows(u"4 sources, 3 chunks indexed"_s));
    ASSERT_TRUE(waitUntil([this] { return rows() == "garden 2, report.pdf Error, bread.txt 1, scans No text files"; }))
        << rows();
    EXPECT_TRUE(shows(view, u"3 of 4 files read"_s)) << "should skip PDF files in folders";
    EXPECT_TRUE(table->topLevelItem(1)->toolTip(1).contains(u"Unsupported file type: pdf"));

    auto* remove = controlNamed<IconButton>(view, u"Remove"_s);
    EXPECT_FALSE(remove->isEnabled());
    table->topLevelItem(0)->setSelected(true);
    table->topLevelItem(1)->setSelected(true);
    remove->click();
    EXPECT_EQ(rows(), "bread.txt 1, scans No text files");
    EXPECT_TRUE(shows(view, u"2 sources, 1 chunk indexed"_s));

    EXPECT_TRUE(shows(view, u"1 of 2 files read"_s));
    QDir(folder.filePath(u"scans"_s)).removeRecursively();
    // The last button starts reindexing. A folder that no longer exists must become an error,
    // unlike one that merely has no text files.
    view.findChildren<Button*>().last()->click();
    EXPECT_TRUE(waitUntil([this] { return rows() == "bread.txt 1, scans Error"; })) << rows();
    EXPECT_FALSE(shows(view, u"files read"_s));
}

TEST_F(RAGSettingsViewTest, ShowsProgressWhileReindexing)
{
    switchOn();
    add({u"garden"_s});
    ASSERT_TRUE(eventuallyShows(u"2 chunks"_s));
    auto* reindex = view.findChildren<Button*>().last();
    bool showedProgress = false;
    // Runs in the middle of indexing, whenever the server is asked for vectors. The progress text
    // need not be there at every request, so the results are combined with |=.
    ollama.vectorReply = [&](const QString&) {
        EXPECT_FALSE(reindex->isEnabled());
        showedProgress |= shows(view, u"Indexing: 1/2 files"_s);
        return QByteArray();
    };
    // New contents give the reindexing new texts to get vectors for.
    for (const char* const writeTree : {"garden/beans.md", "garden/roses.md"})
        writeFile(folder.filePath(QLatin1String(writeTree)), QByteArray("new ") + writeTree);
    reindex->click();
    // The button is enabled again when indexing ends, so the checks below see the final state.
    EXPECT_TRUE(waitUntil([&] { return reindex->isEnabled(); }));
    EXPECT_TRUE(showedProgress);
    EXPECT_TRUE(shows(view, u"1 source, 2 chunks indexed"_s));
}

TEST_F(RAGSettingsViewTest, KeepsItsButtonsInPlace)
{
    QWidget page;
    QVBoxLayout column(&page);
    column.addWidget(&view);
    // The stretch takes the spare height, so a view that grew or shrank would not be hidden by
    // filling the page.
    column.addStretch();
    page.resize(500, 700);
    page.show();
    switchOn();
    add({u"garden"_s});
    ASSERT_TRUE(eventuallyShows(u"Last checked"_s));
    // Lets the layout settle before the button's place is measured.
    turnEventLoop();

    const auto* button = controlNamed<IconButton>(view, u"Add"_s);
    const int place = button->mapTo(&page, QPoint()).y();
    Q_EMIT manager.ragIndexingProgress({.processedFiles = 1, .totalFiles = 2}); // one line instead of two
    QCoreApplication::sendPostedEvents();                                       // after this, the user could click
    EXPECT_EQ(button->mapTo(&page, QPoint()).y(), place);
    // The layout made the page the view's parent. Without this, the page would delete the view,
    // which is a member of the fixture.
    view.setParent(nullptr);
}

TEST_F(RAGSettingsViewTest, ShowsWhichModelToInstall)
{
    // Leaves the server without models and keeps the list to put back later.
    const QStringList installed = std::exchange(ollama.models, {});
    auto* privacy = controlNamed<Switch>(view, u"Privacy Mode"_s);
    EXPECT_FALSE(privacy->isEnabled());
    EXPECT_FALSE(controlNamed<IconButton>(view, u"Add"_s)->isEnabled());
    switchOn();
    EXPECT_TRUE(eventuallyShows(u"ollama pull nomic-embed-text"_s));

    // Showing the view again makes it look for models again, so it notices the one that is now
    // installed.
    view.hide();
    ollama.models = installed;
    view.show();
    EXPECT_TRUE(eventuallyShows(u"No sources added"_s));

    EXPECT_FALSE(shows(view, u"sent to cloud"_s));
    // Privacy mode was on from the constructor, so this click turns it off and brings up the
    // warning.
    privacy->click();
    EXPECT_TRUE(shows(view, u"sent to cloud"_s));

    view.hide();
    Settings::shared().ollamaBaseURL.set(u"http://[::ffff:127.0.0.1]:1"_s); // counts as another computer
    view.show();
    EXPECT_TRUE(eventuallyShows(u"can't reach Ollama at http://["_s));
}
