/*
 * Plays GNOME Shell on a session bus and checks which window lists ShellWindows accepts. The
 * environment, the bus and the owner of org.gnome.Shell are set up before ShellWindows is created.
 * Each list then goes through tell() and call() as a D-Bus message with JSON text, and the test
 * waits for its effect. WaylandWorkspace uses the same ShellWindows, so a new list can also let an
 * activation finish.
 */
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/WaylandWorkspace.h"
#include "platform/linux/x11/X11Connection.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>

using namespace Qt::StringLiterals;

namespace {
const QString path = u"/org/quorin/Windows"_s;
const QString interface = u"org.quorin.Windows"_s;

// Sending doesn't wait for an answer, so a refusal isn't noticed here and the tests must poll for
// the effect.
void call(const QDBusConnection& caller, const QString& method, const QVariantList& arguments)
{
    QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, path, interface, method);
    call.setArguments(arguments);
    caller.send(call);
}

void tell(const QDBusConnection& caller, const QString& windows)
{
    call(caller, u"tell"_s, {windows});
}
} // namespace

TEST(ShellWindowsTest, AcceptsWindowDataOnlyFromGnomeShell)
{
    qputenv("XDG_SESSION_TYPE", "wayland");
    qputenv("XDG_CURRENT_DESKTOP", "GNOME");
    const SessionBus session;
    auto shell = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"shell"_s);
    ASSERT_TRUE(shell.registerService(u"org.gnome.Shell"_s));
    ShellWindows windows;
    EXPECT_FALSE(windows.isAvailable());

    const QString letter =
        uR"({"windows": [{"id": "1", "title": "Letter", "isFront": true, "place": [1, 2, 3, 4]}]})"_s;
    const QString diary =
        uR"({"windows": [{"id": "2", "title": "Diary", "isFront": true}, {"id": "1", "title": "Letter"}]})"_s;
    tell(shell, letter);
    ASSERT_TRUE(waitUntil([&] { return windows.isAvailable(); }));
    const ShellWindows::Window first = *windows.front();
    EXPECT_EQ(first.title, u"Letter");
    EXPECT_EQ(first.geometry, QRect(1, 2, 3, 4));

    // The connection needs a name of its own, since the name "shell" would return the existing
    // connection, which owns the service.
    auto impostor = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"impostor"_s);
    tell(impostor, diary);
    EXPECT_TRUE(staysSo([&] { return windows.front()->title == u"Letter"; }, 100ms));

    tell(shell, diary);
    ASSERT_TRUE(waitUntil([&] { return windows.front()->title == u"Diary"; }));
    EXPECT_EQ(windows.all().last().id, first.id);

    WaylandWorkspace workspace(X11Connection::shared(), windows);
    const QString asking =
        uR"({"isShellAsking": true, "windows": [{"id": "1", "title": "Letter", "isFront": true}]})"_s;
    tell(shell, asking);
    ASSERT_TRUE(waitUntil([&] { return windows.isShellAsking(); }));
    // "Letter" is already in front in this list, so it's the shell's prompt alone that holds the
    // activation back. The next list has no prompt and lets it finish.
    Task<bool> activated = workspace.activate({.window = first.id});
    EXPECT_FALSE(activated.isReady()) << "the keys would go to the shell's prompt";
    tell(shell, letter);
    EXPECT_TRUE(await(std::move(activated)));

    // The extension is turned off, or an older version is running until the next login.
    for (const QString& other : {QString(), uR"([{"id": "1"}])"_s}) {
        // Makes the windows available again, so that their loss can only come from the message
        // that follows.
        tell(shell, diary);
        ASSERT_TRUE(waitUntil([&] { return windows.isAvailable(); }));
        tell(shell, other);
        EXPECT_TRUE(waitUntil([&] { return !windows.isAvailable(); }));
        EXPECT_FALSE(windows.front());
    }
}
