#include "base/Task.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Pasteboard.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedWorkspace.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <linux/input-event-codes.h>
#include <QClipboard>
#include <QDir>
#include <QGuiApplication>
#include <QTemporaryDir>
#include <QWidget>

using namespace Qt::StringLiterals;

TEST(WaylandPasteTest, SendsKeysOnlyToTheTarget)
{
    qputenv("XDG_SESSION_TYPE", "wayland");
    qputenv("XDG_CURRENT_DESKTOP", "GNOME");
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    ShellWindows::shared();
    ASSERT_TRUE(await(PortalKeys::shared().ask()));
    KeyWatcher::install(std::make_unique<ScriptedKeyWatcher>());
    auto windows = std::make_unique<ScriptedWorkspace>();
    QWidget editor;
    const Application target{.bundleIdentifier = u"editor"_s, .window = quint32(editor.winId())};
    windows->frontmost = target;
    std::optional<Application>& frontmost = windows->frontmost;
    Workspace::install(std::move(windows));

    QString pasted;
    portals.onKey = [&](quint32 key, bool isPressed) {
        if (key == KEY_INSERT && isPressed)
            callAfter(50ms, &editor, [&] { pasted = QGuiApplication::clipboard()->text(); });
    };
    ASSERT_TRUE(await(Pasteboard::shared().setText(u"forty chairs"_s)));
    // The paste only counts as finished once the text has arrived. Then users who have switched to another window get
    // it back, and with it, all keystrokes that are still on their way.
    QString pastedBefore;
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(target, [&] { pastedBefore = pasted; })));
    EXPECT_EQ(pastedBefore, u"forty chairs"_s);

    const auto tell = [](const QString& windows) {
        QDBusMessage call = QDBusMessage::createMethodCall(
            QDBusConnection::sessionBus().baseService(), u"/org/quorin/Windows"_s, u"org.quorin.Windows"_s, u"tell"_s);
        call.setArguments({windows});
        QDBusConnection(u"portals' side"_s).send(call);
    };
    // This program ignores the keys. It doesn't use Qt Quick, but Plasma's theme loads that into every Qt program.
    bool isTooEarly = true;
    portals.onKey = [&](quint32, bool) { isTooEarly = ShellWindows::shared().hasJustSwitched(); };
    const QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"qml"_s));
    QFile library(folder.filePath(u"libQt6Quick.so.6"_s));
    ASSERT_TRUE(library.open(QFile::ReadWrite) && library.resize(1) && library.map(0, 1));
    frontmost = target;
    frontmost->processId = QCoreApplication::applicationPid();
    EXPECT_FALSE(await(Pasteboard::shared().pasteInto(*frontmost)));
    // Fields of Qt Quick have read the copy before the keys arrive, and nobody knows whether they insert it.
    QFile module(folder.filePath(u"qml/libqtquick2plugin.so"_s));
    ASSERT_TRUE(module.open(QFile::ReadWrite) && module.resize(1) && module.map(0, 1));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(*frontmost)));
    EXPECT_TRUE(Pasteboard::shared().isPasteUncertain());
    // So has KRunner.
    tell(uR"({"windows": [{"id": "krunner", "isFront": true, "isLauncher": true}]})"_s);
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().front().has_value(); }));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(target)));
    EXPECT_TRUE(Pasteboard::shared().isPasteUncertain());
    EXPECT_FALSE(isTooEarly) << "KDE's editor ignores keys right after its window has become active";

    // While the user is speaking in another window, the target must not stay in front.
    Q_EMIT KeyWatcher::shared().changed({.hold = true});
    EXPECT_FALSE(await(Pasteboard::shared().pasteInto(target)));
    Q_EMIT KeyWatcher::shared().changed({});

    // The editor still counts as the active window while the shell asks for a password.
    tell(uR"({"isShellAsking": true, "windows": []})"_s);
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isShellAsking(); }));
    portals.keys.clear();
    EXPECT_FALSE(await(Pasteboard::shared().pasteInto(target)));
    EXPECT_EQ(portals.keys, QStringList());
}
