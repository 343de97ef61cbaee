/*
 * Carries out planned operations on real files and compares the resulting tree, the summary text
 * and the map of new paths. execute() passes a stop token and a callback that receives file names;
 * a file called "last" requests the stop. The root lies inside a second temporary folder, so
 * changes that escape it can be seen.
 */
#include "organizer/DirectoryOrganizerExecutor.h"
#include "support/Await.h"
#include "support/FolderTree.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QSettings>
#include <QTemporaryDir>
#include <QUrl>

using namespace Qt::StringLiterals;

class DirectoryOrganizerExecutorTest : public testing::Test
{
protected:
    QString path(const QString& name) const { return root + u'/' + name; }
    OrganizerOperation move(const QString& from, const QString& to) const
    {
        return OrganizerOperation::move(path(from), path(to), {});
    }

    OrganizerOperation trash(const QString& duplicate, const QString& original) const
    {
        return OrganizerOperation::trash(path(duplicate), path(original), {});
    }

    QString execute(const QList<OrganizerOperation>& operations)
    {
        const auto stopAtLast = [this](const QString& name) {
            if (name == u"last")
                stop.request_stop();
        };
        const ExecutorResult result =
            await(DirectoryOrganizerExecutor::execute(operations, root, stopAtLast, stop.get_token()));
        newPaths = result.newPaths;
        return result.summary();
    }

    // Created in the home directory because a test looks for its trashed file in the home trash;
    // another file system may use a trash folder of its own.
    QTemporaryDir outside{QDir::home().filePath(u"XXXXXX"_s)};
    const QString root = outside.filePath(u"root"_s);
    std::stop_source stop;
    QHash<QString, QString> newPaths;
};

TEST_F(DirectoryOrganizerExecutorTest, PreservesFilesAndRemovesEmptiedFolders)
{
    writeTree(root, {{"a", "1"},
                     {"b", "2"},
                     {"c.txt", "3"},
                     {"d.txt", "-> /nowhere"},
                     {"old/2019/ä 100%25.jpg", "3"},
                     {"mail/new/", ""}});
    // The operations build on each other: this copy is trashed in favour of c.txt, which is then
    // renamed. A link occupies d.txt, though its target doesn't exist, so c.txt becomes d-2.txt,
    // and newPaths must lead from the trashed copy to that final name. The emptied old/2019 goes;
    // mail/new was empty before and stays.
    const QString duplicate = u"old/2019/ä 100%25.jpg"_s;
    EXPECT_EQ(execute({trash(duplicate, u"c.txt"_s), move(u"a"_s, u"images/a.png"_s), move(u"b"_s, u"images/a.png"_s),
                       OrganizerOperation::rename(path(u"c.txt"_s), u"d.txt"_s, {})}),
              u"2 files moved, 1 file renamed, 1 duplicate trashed."_s);
    EXPECT_EQ(treeOf(root), (FolderTree{{"images/a.png", "1"},
                                        {"images/a-2.png", "2"},
                                        {"d-2.txt", "3"},
                                        {"d.txt", "-> /nowhere"},
                                        {"mail/new/", ""}}));

    EXPECT_EQ(newPaths, (QHash<QString, QString>{{path(duplicate), path(u"d-2.txt"_s)},
                                                 {path(u"a"_s), path(u"images/a.png"_s)},
                                                 {path(u"b"_s), path(u"images/a-2.png"_s)},
                                                 {path(u"c.txt"_s), path(u"d-2.txt"_s)}}));

    // With the note, a file manager can restore it.
    const QString trash = QDir::home().filePath(u".local/share/Trash"_s);
    EXPECT_EQ(treeOf(trash + u"/files"_s), (FolderTree{{"ä 100%25.jpg", "3"}}));
    const QSettings note(trash + u"/info/ä 100%25.jpg.trashinfo"_s, QSettings::IniFormat);
    // The name itself contains %25, so the note has to escape the percent sign; written as is, it
    // would decode to "100%.jpg", a different file.
    EXPECT_EQ(QUrl::fromPercentEncoding(note.value("Trash Info/Path").toByteArray()), path(duplicate));
}

TEST_F(DirectoryOrganizerExecutorTest, ReportsFailuresWithoutChangingAnything)
{
    // root/link leads out of root, so link/a and link/b look local but are not. The last two trash
    // requests fail because one original has other content and the other doesn't exist: trashing
    // could lose the last copy. No folder "new" may remain from the missing file.
    writeTree(outside.path(), {{"root/a", "1"}, {"root/file", "2"}, {"root/link", "-> ../other"}, {"other/b", "1"}});
    const FolderTree before = treeOf(outside.path());
    EXPECT_EQ(
        execute({move(u"a"_s, u"../a"_s), move(u"a"_s, u"link/a"_s), move(u"a"_s, QString(300, u'x')),
                 move(u"gone"_s, u"new/gone"_s), OrganizerOperation::rename(path(u"a"_s), u"../x"_s, {}),
                 trash(u"link/b"_s, u"a"_s), trash(u"a"_s, u"file"_s), trash(u"a"_s, u"gone"_s)}),
        u"8 failed.\n\nMain cause: The new location is outside the folder\n\nNot changed: a, a, a, gone, a, b, a, a"_s);
    EXPECT_EQ(treeOf(outside.path()), before);
}

TEST_F(DirectoryOrganizerExecutorTest, ReportsFilesNamedLikeTargetFolders)
{
    // A file called documents prevents a folder of that name, but the next operation must still
    // run.
    writeTree(root, {{"a", "1"}, {"b", "2"}, {"documents", "3"}});
    EXPECT_TRUE(execute({move(u"a"_s, u"documents/a"_s), move(u"b"_s, u"texts/b"_s)})
                    .startsWith(u"1 file moved, 1 failed.\n\nMain cause: "));
    EXPECT_EQ(treeOf(root), (FolderTree{{"a", "1"}, {"documents", "3"}, {"texts/b", "2"}}));
}

TEST_F(DirectoryOrganizerExecutorTest, FinishesTheCurrentFileWhenStopped)
{
    writeTree(root, {{"last", "1"}, {"next", "2"}});
    EXPECT_EQ(execute({move(u"last"_s, u"to/last"_s), move(u"next"_s, u"to/next"_s)}), u"1 file moved."_s);
    EXPECT_EQ(treeOf(root), (FolderTree{{"to/last", "1"}, {"next", "2"}}));
    // The stop request from the first call still holds, so this run ends before its first file.
    EXPECT_EQ(execute({move(u"next"_s, u"to/next"_s)}), u"No changes were made."_s);
}
