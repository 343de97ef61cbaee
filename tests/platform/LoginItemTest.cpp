/*
 * Checks that a LinuxLoginItem writes, reads, renews and removes an autostart entry that desktops
 * can really start. Each test works in a temporary folder, and several change the entry behind the
 * item's back, as desktops, users and other installations do. The item must then judge by what the
 * file says and not by what it last wrote.
 */
#include "base/Files.h"
#include "platform/linux/DesktopEntry.h"
#include "platform/linux/LinuxLoginItem.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

// Starts the entry the way desktops do. The program's path needs every kind of quoting.
TEST(LoginItemTest, StartsTheProgramAtLogin)
{
    const QTemporaryDir folder;
    // In this raw string, `\n` is a backslash and a letter, not a line break. The name links to
    // `echo`, which prints its arguments and so reveals what the entry passes on.
    const QString program = folder.filePath(uR"(my "new" $HOME `id` \n app)"_s);
    ASSERT_TRUE(QFile::link(u"/bin/echo"_s, program));
    // The folder `autostart` doesn't exist yet, so enabling the item has to create it.
    LinuxLoginItem item(folder.filePath(u"autostart/quorin.desktop"_s), program);
    EXPECT_FALSE(item.isEnabled());

    item.setEnabled(true);
    EXPECT_TRUE(item.isEnabled());
    QProcess desktop;
    // `gio` doesn't wait for the program, but `cat` does, because it reads until the program has ended.
    desktop.start(u"sh"_s, {u"-c"_s, u"gio launch \"$0\" | cat"_s, folder.filePath(u"autostart/quorin.desktop"_s)});
    ASSERT_TRUE(desktop.waitForFinished());
    EXPECT_EQ(desktop.readAllStandardOutput().trimmed(), "--at-login");

    item.setEnabled(false);
    EXPECT_FALSE(item.isEnabled());
    // Turning off an item that is already off must not throw.
    item.setEnabled(false);
}

TEST(LoginItemTest, RespectsTheDesktopsSetting)
{
    const QTemporaryDir folder;
    LinuxLoginItem item(folder.filePath(u"quorin.desktop"_s), u"/bin/pwd"_s);
    for (const char* line : {"Hidden=true\n", "X-GNOME-Autostart-enabled=false\n"}) {
        item.setEnabled(true);
        QFile entry(folder.filePath(u"quorin.desktop"_s));
        // Appending keeps the entry intact, so the added line alone has to make the item count as
        // disabled.
        ASSERT_TRUE(entry.open(QIODevice::Append));
        entry.write(line);
        entry.close();
        EXPECT_FALSE(item.isEnabled()) << line;
    }
}

TEST(LoginItemTest, IsDisabledIfItsProgramWasRemoved)
{
    const QTemporaryDir folder;
    const QString entry = folder.filePath(u"quorin.desktop"_s);
    const QString inClone = folder.filePath(u"quorin"_s);
    ASSERT_TRUE(QFile::link(u"/bin/pwd"_s, inClone));
    LinuxLoginItem(entry, inClone).setEnabled(true);
    LinuxLoginItem installed(entry, u"/bin/pwd"_s);
    // Both items share the entry. It starts the clone's program, but that still exists, so the
    // item counts as enabled here too.
    EXPECT_TRUE(installed.isEnabled());

    ASSERT_TRUE(QFile::remove(inClone));
    EXPECT_FALSE(installed.isEnabled());
    // The entry is still there but leads nowhere. Enabling must replace it with this item's own
    // program.
    installed.setEnabled(true);
    EXPECT_TRUE(installed.isEnabled());
}

TEST(LoginItemTest, StartsTheNewVersionAfterAnUpdate)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"quorin.desktop"_s);
    LinuxLoginItem item(path, uR"(/new "$version"/quorin)"_s);
    item.renew();
    EXPECT_FALSE(QFile::exists(path)) << "the user has turned it off";

    // Users add variables, as the documentation suggests, and desktops add lines.
    const auto entryFor = [](const QString& program) {
        // The variable before the program and the extra line at the end must both survive the
        // renewal, which may change only the path.
        return DesktopEntry::forQuorin(program, u"--at-login"_s).replace("Exec=\"", "Exec=env LANGUAGE=es \"") +
               "Hidden=true\n";
    };
    // The old path contains a backslash and the new one a dollar sign and quotes, so the renewal
    // has to find the end of a quoted path and quote the new one correctly.
    writeFile(path, entryFor(uR"(/old \version/quorin)"_s));
    item.renew();
    EXPECT_EQ(readFile(path), entryFor(uR"(/new "$version"/quorin)"_s));
}

TEST(LoginItemTest, ReportsAFailedChange)
{
    const QTemporaryDir folder;
    // A plain file takes the place of the folder, so the entry can't be created in it.
    QFile obstacle(folder.filePath(u"autostart"_s));
    ASSERT_TRUE(obstacle.open(QIODevice::WriteOnly));
    LinuxLoginItem item(folder.filePath(u"autostart/quorin.desktop"_s), u"/bin/pwd"_s);
    EXPECT_THROW(item.setEnabled(true), Error);
    EXPECT_FALSE(item.isEnabled());
}
