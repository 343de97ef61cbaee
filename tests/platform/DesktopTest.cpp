#include "platform/linux/LinuxDesktop.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

class DesktopTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { s_bus = std::make_unique<SessionBus>(); }
    static void TearDownTestSuite() { s_bus.reset(); }

    static inline std::unique_ptr<SessionBus> s_bus;
};

TEST_F(DesktopTest, FindsTheUsersLanguages)
{
    struct Case
    {
        const char* all;
        const char* messages;
        const char* lang;
        const char* language;
        QStringList expected;
    };
    // LC_ALL comes before LC_MESSAGES, and that before LANG; an empty variable counts as unset.
    // LANGUAGE can add further languages, but only if the locale found this way isn't C: with
    // LC_ALL=C, neither de_DE nor LANGUAGE=de has an effect.
    const Case cases[] = {
        {"", "", "de_DE.UTF-8", "", {u"de-DE"_s}},
        {"", "fr_FR", "de_DE.UTF-8", "", {u"fr-FR"_s}},
        {"", "", "de_CH.UTF-8", "de_CH:fr:en", {u"de-CH"_s, u"fr"_s, u"en"_s}},
        {"", "", "sr_RS@latin", "", {u"sr-RS"_s}},
        {"C", "de_DE", "de_DE", "de", {}},
        {"", "", "C.UTF-8", "", {}},
        {"", "", "", "de", {}},
    };
    // One object answers for all cases, so it has to read the variables anew at each call.
    const LinuxDesktop desktop;
    for (const Case& each : cases) {
        qputenv("LC_ALL", each.all);
        qputenv("LC_MESSAGES", each.messages);
        qputenv("LANG", each.lang);
        qputenv("LANGUAGE", each.language);
        EXPECT_EQ(desktop.preferredLanguages(), each.expected) << each.lang << each.language;
    }
}

// The class info gives the object the interface name that callers ask for; without it, Qt would
// make one up from the class name.
class SettingsPortal : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.Settings")

public Q_SLOTS:
    QDBusVariant Read(const QString& group, const QString& key)
    {
        EXPECT_EQ(group + u'/' + key, u"org.freedesktop.appearance/color-scheme"_s);
        // The portal's Read method wraps its value in a second variant, so the caller has to
        // unwrap it twice. 1 stands for dark, and 2 below for light.
        return QDBusVariant(QVariant::fromValue(QDBusVariant(1U)));
    }

Q_SIGNALS:
    void SettingChanged(const QString& group, const QString& key, const QDBusVariant& value);
};

TEST_F(DesktopTest, FollowsTheDesktopsDarkMode)
{
    SettingsPortal portal;
    auto bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"portal"_s);
    bus.registerObject(u"/org/freedesktop/portal/desktop"_s, &portal,
                       QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals);
    ASSERT_TRUE(bus.registerService(u"org.freedesktop.portal.Desktop"_s));

    LinuxDesktop desktop;
    // The portal's answer hasn't arrived yet. The constructor doesn't wait for it, so the desktop
    // counts as light until isDarkChanged.
    EXPECT_FALSE(desktop.isDark());
    EXPECT_TRUE(await(happened(&desktop, &Desktop::isDarkChanged, patience)));
    EXPECT_TRUE(desktop.isDark());

    const QString group = u"org.freedesktop.appearance"_s;
    // A different setting of the same group, which must not be taken for the color scheme.
    Q_EMIT portal.SettingChanged(group, u"contrast"_s, QDBusVariant(0U));
    Q_EMIT portal.SettingChanged(group, u"color-scheme"_s, QDBusVariant(2U));
    EXPECT_TRUE(await(happened(&desktop, &Desktop::isDarkChanged, patience)));
    EXPECT_FALSE(desktop.isDark());
}

TEST_F(DesktopTest, OpensFilesAndURLsSafely)
{
    // Takes the place of the user's programs, and writes down its arguments.
    const QDir home = QDir::home();
    QFile program(home.filePath(u"xdg-open"_s));
    ASSERT_TRUE(program.open(QIODevice::WriteOnly));
    // Writes to another file first and renames it when it's complete, so opened() can't read half
    // of the text. The number of arguments comes first, which shows whether an address was split.
    program.write("#!/bin/sh\nprintf '%s\\n' \"$#\" \"$1\" >\"$HOME/part\" && mv \"$HOME/part\" \"$HOME/opened\"\n");
    // Linux refuses to run a file that is still open for writing, and part of the text could still
    // be in the buffer.
    program.close();
    program.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    qputenv("PATH", home.path().toUtf8() + ":" + qgetenv("PATH"));
    // A shell would stop at the semicolon, and in a URL, an unencoded # would begin a fragment.
    const QString document = home.filePath(u"ein Brief; echo #1.txt"_s);
    ASSERT_TRUE(QFile(document).open(QIODevice::WriteOnly));

    // Removes the file after reading, so the next call waits for a new one instead of finding this
    // one again.
    const auto opened = [&home] {
        QFile file(home.filePath(u"opened"_s));
        EXPECT_TRUE(waitUntil([&] { return file.open(QIODevice::ReadOnly); }));
        const QByteArray text = file.readAll();
        file.remove();
        return text;
    };
    LinuxDesktop desktop;
    EXPECT_TRUE(desktop.openAddress(QUrl(u"https://example.org/docs?a=1&b=$(id)#setup"_s)));
    EXPECT_EQ(opened(), "1\nhttps://example.org/docs?a=1&b=$(id)#setup\n");
    EXPECT_TRUE(desktop.openFile(document));
    EXPECT_EQ(opened(), "1\n" + QUrl::fromLocalFile(document).toEncoded() + "\n");
    // There's no file manager on the bus.
    EXPECT_TRUE(await(desktop.showInFolder(document)));
    // Without a file manager that can select the file, its folder is opened instead.
    EXPECT_EQ(opened(), "1\n" + QUrl::fromLocalFile(home.path()).toEncoded() + "\n");

    // Local files are refused here even if they exist; they have to go through openFile().
    for (const char* unsafeAddress : {"file:///etc/passwd", "javascript:alert(1)", "/etc/passwd", ""})
        EXPECT_FALSE(desktop.openAddress(QUrl(QLatin1String(unsafeAddress)))) << unsafeAddress;
    EXPECT_FALSE(desktop.openFile(home.filePath(u"missing"_s)));
}

class FileManager : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.FileManager1")

public:
    QStringList shownAddresses;

public Q_SLOTS:
    // Slots are called by name and argument types, so the unused second string has to stay.
    void ShowItems(const QStringList& addresses, const QString&) { shownAddresses = addresses; }
};

TEST_F(DesktopTest, SelectsAFileInTheFileManager)
{
    FileManager manager;
    auto bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"files"_s);
    bus.registerObject(u"/org/freedesktop/FileManager1"_s, &manager, QDBusConnection::ExportAllSlots);
    ASSERT_TRUE(bus.registerService(u"org.freedesktop.FileManager1"_s));

    LinuxDesktop desktop;
    EXPECT_TRUE(await(desktop.showInFolder(u"/tmp/my log.txt"_s)));
    // The space has to be encoded, since the interface expects URLs rather than paths.
    EXPECT_EQ(manager.shownAddresses, QStringList{u"file:///tmp/my%20log.txt"_s});
    // The bus outlasts this test, and OpensFilesAndURLsSafely relies on there being no file
    // manager.
    bus.unregisterService(u"org.freedesktop.FileManager1"_s);
}

#include "DesktopTest.moc"
