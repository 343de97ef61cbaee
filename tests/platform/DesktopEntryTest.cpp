/*
 * Checks when DesktopEntry writes, replaces, keeps or deletes the entry in the user's applications
 * folder. Each test first sets the desktop file name, which the entry's file is named after, then
 * calls createIfMissing() or renew() with a program's path and reads the result. Entries without a
 * TryExec line are left alone in both tests.
 */
#include "platform/linux/DesktopEntry.h"
#include "base/Files.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QGuiApplication>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

// A desktop's portals refuse programs without a desktop entry, or with one whose program no longer exists.
TEST(DesktopEntryTest, ReplacesMissingOrOutdatedEntries)
{
    QGuiApplication::setDesktopFileName(u"com.example.Quorin"_s);
    const QString entry =
        QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + "/com.example.Quorin.desktop"_L1;
    // The space matters: TryExec takes the path as it is, while Exec needs quotation marks around
    // it.
    const QString clone = QDir::homePath() + "/my clone"_L1;
    DesktopEntry::createIfMissing(clone);
    EXPECT_TRUE(readFile(entry).contains("TryExec=" + clone.toUtf8() + '\n'));

    // An entry exists by now, and renew() has to replace it, although its program differs.
    DesktopEntry::renew(u"/bin/false"_s);
    EXPECT_TRUE(readFile(entry).contains("TryExec=/bin/false\n")) << "the menu would still start the old version";
    EXPECT_FALSE(readFile(entry).contains("my clone"));

    writeFile(entry, DesktopEntry::forQuorin(u"/bin/true"_s));
    DesktopEntry::createIfMissing(u"/bin/true"_s);
    EXPECT_TRUE(readFile(entry).contains("[Desktop Action settings]\nName=Settings\nExec=\"/bin/true\"\n"))
        << "an older version's entry didn't open the settings";

    writeFile(entry, "[Desktop Entry]\nType=Application\nName=Quorin\nExec=quorin\n");
    DesktopEntry::createIfMissing(u"/bin/true"_s);
    EXPECT_FALSE(readFile(entry).contains("/bin/true")) << "an installed package doesn't need TryExec";
}

TEST(DesktopEntryTest, DefersToTheInstalledPackage)
{
    // Another name than in the first test, so that neither finds the other's entry.
    QGuiApplication::setDesktopFileName(u"com.example.Packaged"_s);
    const QString package = QDir::homePath() + "/usr/share"_L1;
    qputenv("XDG_DATA_DIRS", package.toUtf8());
    // Stands for the package's entry, in a folder that XDG_DATA_DIRS lists. The user's own folder
    // takes precedence over it.
    writeFile(package + "/applications/com.example.Packaged.desktop"_L1, "[Desktop Entry]\nExec=quorin\n");
    const QString entry =
        QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + "/com.example.Packaged.desktop"_L1;
    // The clone still exists, so desktops would start it instead of the package.
    writeFile(entry, DesktopEntry::forQuorin(u"/bin/true"_s));
    DesktopEntry::createIfMissing(u"/bin/true"_s);
    EXPECT_FALSE(QFile::exists(entry));

    // No TryExec here, so this can't be an entry that forQuorin() made for a clone, and it has to
    // stay.
    writeFile(entry, "[Desktop Entry]\nName=My Quorin\nExec=quorin\n");
    DesktopEntry::createIfMissing(u"/bin/true"_s);
    EXPECT_TRUE(QFile::exists(entry)) << "the user has changed the package's entry";
}
