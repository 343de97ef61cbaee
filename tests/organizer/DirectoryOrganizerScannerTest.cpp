/*
 * Scans small folder trees and checks which files are listed, what is read from them, and which
 * count as duplicates or clutter. entries() ages the files and scans the folder; duplicates()
 * passes such a list to the detector and writes each group as one string, original first. The
 * tests rely on scan entries coming in path order when they use fixed indexes.
 */
#include "organizer/DirectoryOrganizerScanner.h"
#include "base/Files.h"
#include "organizer/DuplicateDetector.h"
#include "support/Await.h"
#include "support/FolderTree.h"

#include <gtest/gtest.h>
#include <QDateTime>
#include <QTemporaryDir>
#include <set>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

class DirectoryOrganizerScannerTest : public testing::Test
{
protected:
    QList<DirectoryFileEntry> entries()
    {
        makeOld(folder.path());
        return await(DirectoryOrganizerScanner::scan(folder.path())).entries;
    }

    /// Each group as "original < duplicate < duplicate".
    static std::vector<std::string> duplicates(const QList<DirectoryFileEntry>& entries)
    {
        std::vector<std::string> groups;
        for (const DuplicateGroup& group : await(DuplicateDetector::findDuplicates(entries))) {
            groups.push_back(group.canonical.relativePath.toStdString());
            for (const DirectoryFileEntry& duplicate : group.duplicates)
                groups.back() += " < " + duplicate.relativePath.toStdString();
        }
        return groups;
    }

    QTemporaryDir folder;
};

TEST_F(DirectoryOrganizerScannerTest, SkipsProgramsProjectsAndHiddenFiles)
{
    writeTree(folder.path(), {{"link", "-> real"}});
    // Several folders hold an ordinary file such as LICENSE beside the one that marks them as a
    // program or project, so a marker that goes unnoticed adds an entry. Case and type matter: the
    // folder notes/build is skipped, while the file build and the folder notes/Build are kept.
    // News.html stays with News_files, since moving one would break the saved page.
    writeTree(folder.filePath(u"real"_s), {{".git/HEAD", "the chosen folder may be a checkout"},
                                           {"build", "a file"},
                                           {"notes/Build/plan.TXT", "abc"},
                                           {"notes/build/a.o", ""},
                                           {"notes/node_modules/a.js", ""},
                                           {".hidden", ""},
                                           {"Tool.app/icon", ""},
                                           {"bare/HEAD", "ref: refs/heads/main"},
                                           {"bare/objects/info/", ""},
                                           {"bare/refs/heads/", ""},
                                           {"News.html", ""},
                                           {"News_files/jquery.js", ""},
                                           {"Reise.htm", ""},
                                           {"Reise-Dateien/jquery.js", ""},
                                           {"Editor/libui.so.6", ""},
                                           {"Editor/LICENSE", ""},
                                           {"server/go.mod", ""},
                                           {"server/LICENSE", ""},
                                           {"service/Service.csproj", ""},
                                           {"service/LICENSE", ""},
                                           {"vault/.obsidian/app.json", "{}"},
                                           {"vault/Daily/2024-05-01.md", ""},
                                           {"checkout/.git", "gitdir: elsewhere"},
                                           {"checkout/LICENSE", ""},
                                           {"loop", "-> ."},
                                           {"shortcut", "-> build"},
                                           {"caf\xE9.txt", ""}});
    // Opening a pipe for reading normally blocks until something opens it for writing, so the
    // scanner has to recognize it before trying to read.
    ASSERT_EQ(mkfifo(qPrintable(folder.filePath(u"real/pipe"_s)), 0600), 0);

    makeOld(folder.path());
    // The chosen folder is reached through a link and contains .git, yet it is scanned; further
    // down, links and checkouts are skipped.
    const DirectoryScan scan = await(DirectoryOrganizerScanner::scan(folder.filePath(u"link"_s)));
    EXPECT_EQ(scan.subfolders, QStringList{u"notes"_s});
    ASSERT_EQ(scan.entries.size(), 2);
    EXPECT_EQ(scan.entries[0].relativePath, u"build"_s);
    EXPECT_EQ(scan.entries[0].contentPreview, std::nullopt);
    EXPECT_EQ(scan.entries[1].relativePath, u"notes/Build/plan.TXT"_s);
    EXPECT_EQ(scan.entries[1].fileExtension, u"txt"_s);
    EXPECT_EQ(scan.entries[1].sha256Hash, "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    // The lone byte E9 isn't valid UTF-8, so the name can't survive conversion to QString and
    // back; the file is counted instead of listed.
    EXPECT_EQ(scan.undecodableNames, 1);

    EXPECT_THROW(await(DirectoryOrganizerScanner::scan(folder.filePath(u"gone"_s))), FileError);
}

TEST_F(DirectoryOrganizerScannerTest, SkipsFilesInUse)
{
    writeTree(folder.path(), {{"film.mkv", ""}, // its content is still in film.mkv.part
                              {"film.mkv.part", "half"},
                              {"setup.exe.crdownload", "half"},
                              {"letter.odt", "words"},
                              {".~lock.letter.odt#", ",anna"},
                              {"~$plan.docx", "anna"},
                              {"part", "a whole file"}});
    makeOld(folder.path());
    // Written after makeOld, so its recent change is what shows that it is in use. The file called
    // part is kept, because there the word is the whole name and not an ending.
    writeTree(folder.path(), {{"recording.wav", "still growing"}});
    const DirectoryScan scan = await(DirectoryOrganizerScanner::scan(folder.path()));
    ASSERT_EQ(scan.entries.size(), 1);
    EXPECT_EQ(scan.entries[0].relativePath, u"part"_s);
    EXPECT_EQ(scan.filesInUse, 4);
}

TEST_F(DirectoryOrganizerScannerTest, ShortensPreviewsToOneLine)
{
    // In the last case the a takes one byte and each ж two, so 2,048 bytes hold the a, 1,023 whole
    // letters and half of another. The half must not spoil the text, which is then cut to 600
    // characters.
    const std::pair<QString, std::optional<QString>> cases[] = {
        {u"  Hello\n\n  world  "_s, u"Hello world"_s},
        {u" \n "_s, std::nullopt},
        {u'a' + QString(2000, u'ж'), u'a' + QString(599, u'ж')}, // byte 2,048 is in the middle of a letter
    };
    for (const auto& [text, preview] : cases) {
        writeFile(folder.filePath(u"a.txt"_s), text.toUtf8());
        EXPECT_EQ(entries().first().contentPreview, preview);
    }
}

TEST_F(DirectoryOrganizerScannerTest, FindsSecretsBeyondThePreview)
{
    // In b.txt the label and its space end at character 601, past the 600 of a preview, so the
    // value is found only by searching further. c.txt and passwords.txt have similar content; the
    // name of the second makes the difference.
    writeTree(folder.path(), {{"a.csv", "name,url,username,password\nShop,https://shop.example,anna,correcthorse\n"},
                              {"b.txt", std::string(590, 'a') + " Passwort: " + "tr0ub4dor"},
                              {"c.txt", "Shop: 12 shelves"},
                              {"passwords.txt", "Shop: sunflower"}});
    const QList<DirectoryFileEntry> found = entries();
    EXPECT_TRUE(found[0].containsSecret);
    EXPECT_TRUE(found[1].containsSecret);
    EXPECT_FALSE(found[2].containsSecret);
    EXPECT_TRUE(found[3].containsSecret);
}

TEST_F(DirectoryOrganizerScannerTest, ComparesLargeFilesCompletely)
{
    // Files of 11 MiB get a partial hash. The first three differ at most in their last byte, and
    // d.mp4 lacks that byte, so telling them apart takes a complete comparison. The two
    // __init__.py files match as well but must not be reported.
    const std::string video(11 << 20, 'v');
    writeTree(folder.path(), {{"a.mp4", video + '1'},
                              {"b.mp4", video + '2'},
                              {"c.mp4", video + '1'},
                              {"d.mp4", video},
                              {"x/__init__.py", ""},
                              {"y/__init__.py", ""}});
    const QList<DirectoryFileEntry> found = entries();
    EXPECT_TRUE(found.first().isPartialHash);
    EXPECT_EQ(duplicates(found), std::vector<std::string>{"a.mp4 < c.mp4"});
}

TEST_F(DirectoryOrganizerScannerTest, UsesTheModificationDatesOfRestoredFiles)
{
    writeTree(folder.path(), {{"a.jpg", "picture"}, {"old/z.jpg", "picture"}});
    QFile restored(folder.filePath(u"old/z.jpg"_s));
    // Append opens the file for writing without emptying it, which keeps its content equal to
    // a.jpg. Both files were created just now, so the modification date from 2019 is what makes
    // old/z.jpg the original.
    ASSERT_TRUE(restored.open(QFile::Append));
    ASSERT_TRUE(restored.setFileTime(QDate(2019, 1, 1).startOfDay(), QFile::FileModificationTime));
    EXPECT_EQ(duplicates(entries()), std::vector<std::string>{"old/z.jpg < a.jpg"});
}

TEST_F(DirectoryOrganizerScannerTest, RecognizesOnlyObviousCopiesAsClutter)
{
    // A separate first call creates these before their copies, because the file created first is
    // kept as the original.
    writeTree(folder.path(), {{"Work/offer.odt", "offer"}, {"trip.png", "trip"}, {"server.conf", "80"}});
    // Clutter is narrower than duplicate. "offer (copy)" and "trip-2" add a copy mark to the
    // original's name in the same folder. Page 10 is no copy of Page 1, nor 2024-05-01 of 2024-05,
    // and equal content in another folder or under an unrelated name may be there on purpose.
    writeTree(folder.path(), {{"Work/offer (copy).odt", "offer"},
                              {"Work/offer Ann.odt", "offer"},
                              {"server.conf.bak", "80"},
                              {"server backup.conf", "80"},
                              {"trip-2.png", "trip"},
                              {"Backup of Work/offer.odt", "offer"},
                              {"contract.odt", "contract"},
                              {"Backup/contract.odt", "contract"},
                              {"Books/Ann (1)/cover.jpg", "no cover"},
                              {"Books/Joanna (2)/cover.jpg", "no cover"},
                              {"Music/Album/cover.jpg", "album"},
                              {"Music/Album/folder.jpg", "album"},
                              {"Journal/2024-05-01.md", "# Today"},
                              {"Journal/2024-05-02.md", "# Today"},
                              {"Journal/2024-05.md", "# Today"},
                              {"Scans/Page 1.png", "blank"},
                              {"Scans/Page 10.png", "blank"},
                              {"beach.jpg", "beach"},
                              {"Photos/2019/IMG_7.jpg", "beach"},
                              {"Invoices/May.pdf", "May"},
                              {"May.pdf", "May"}});
    // The older date makes the filed invoice the original and the loose May.pdf its duplicate,
    // which still doesn't count as clutter.
    QFile filed(folder.filePath(u"Invoices/May.pdf"_s));
    ASSERT_TRUE(filed.open(QFile::Append));
    ASSERT_TRUE(filed.setFileTime(QDate(2019, 1, 1).startOfDay(), QFile::FileModificationTime));

    std::set<std::string> clutter;
    for (const DuplicateGroup& group : await(DuplicateDetector::findDuplicates(entries()))) {
        for (const DirectoryFileEntry& duplicate : group.duplicates) {
            if (DuplicateDetector::isClutter(duplicate, group.canonical))
                clutter.insert(duplicate.relativePath.toStdString());
        }
    }
    EXPECT_EQ(clutter, (std::set<std::string>{"Work/offer (copy).odt", "trip-2.png"}));
}

TEST_F(DirectoryOrganizerScannerTest, KeepsTheFirstCreatedDuplicate)
{
    const auto file = [](const QString& path, const QByteArray& hash, std::chrono::seconds birth) {
        return DirectoryFileEntry{
            .relativePath = path, .sizeBytes = 1, .birthDate = DirectoryFileEntry::Time(birth), .sha256Hash = hash};
    };
    // The copy comes first in the list but was born a second later, so a.jpg is kept. Copy.png and
    // copy.png are equally old, so the path decides, capitals before small letters. The groups are
    // ordered the same way, which puts Copy.png ahead of a.jpg.
    EXPECT_EQ(duplicates({file(u"a (copy).jpg"_s, "1", 2s), file(u"a.jpg"_s, "1", 1s), file(u"copy.png"_s, "2", 1s),
                          file(u"Copy.png"_s, "2", 1s), file(u"locked"_s, "", 1s), file(u"locked too"_s, "", 1s)}),
              (std::vector<std::string>{"Copy.png < copy.png", "a.jpg < a (copy).jpg"}));
}
