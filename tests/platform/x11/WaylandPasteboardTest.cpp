#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Pasteboard.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedWorkspace.h"
#include "support/SessionBus.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/input-event-codes.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QScopeGuard>
#include <QTemporaryDir>
#include <unistd.h>

using namespace Qt::StringLiterals;

// Selected text can still be read long after its program has stopped showing the selection.
TEST(WaylandPasteboardTest, VerifiesTheSelectionByCopyingIt)
{
    qputenv("XDG_SESSION_TYPE", "wayland");
    qputenv("XDG_CURRENT_DESKTOP", "GNOME");
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    ASSERT_TRUE(await(PortalKeys::shared().ask()));
    auto watcher = std::make_unique<ScriptedKeyWatcher>();
    ScriptedKeyWatcher& keys = *watcher;
    KeyWatcher::install(std::move(watcher));
    auto windows = std::make_unique<ScriptedWorkspace>();
    ScriptedWorkspace& workspace = *windows;
    Workspace::install(std::move(windows));
    Pasteboard& pasteboard = Pasteboard::shared();
    QClipboard& clipboard = *QGuiApplication::clipboard();

    using enum ApplicationKind;
    const struct
    {
        ApplicationKind kind;
        bool hasNewInput; ///< since the word was selected
        QString copied;   ///< when the program receives the keystroke
        QString stepped;  ///< what an editor selects when Quorin extends the selection by one step
        QString selected;
        bool receivesKeys = true;
        PasteKeys pasteKeys = PasteKeys::controlV;
        QString identifier = u"program"_s;
        bool isRefused = false; ///< something is selected that the program doesn't copy
    } cases[] = {
        {other, false, u"word"_s, {}, u"word"_s},
        {other, false, {}, {}, {}, true, PasteKeys::controlV, u"program"_s, true}, // a password
        {other, true, u"word"_s, {}, u"word"_s},
        {other, true, {}, {}, {}},
        {editor, false, u"word"_s, {}, u"word"_s},
        {editor, false, {}, {}, {}, true, PasteKeys::controlV, u"program"_s, true}, // a password
        {editor, true, u"word"_s, u"wor"_s, u"word"_s},
        {editor, true, u"a word"_s, u"a word"_s, {}},
        {editor, true, u"w"_s, u"w"_s, {}},
        {terminal, true, {}, {}, {}, false, PasteKeys::shiftInsert},
        {editor, false, {}, {}, u"word"_s, false, PasteKeys::none},                // any key may be a command
        {other, false, {}, {}, {}, true, PasteKeys::shiftInsert, QString(), true}, // a password, and an unknown program
    };
    quint32 window = 0x20000100; // a new one each time
    for (const auto& [kind, hasNewInput, copied, stepped, selected, receivesKeys, pasteKeys, identifier, isRefused] :
         cases) {
        SCOPED_TRACE(testing::Message() << "kind " << int(kind) << ", copies " << copied.toStdString());
        const Application program{
            .bundleIdentifier = identifier, .kind = kind, .pasteKeys = pasteKeys, .window = window++};
        workspace.frontmost = program;
        portals.onKey = [&](quint32 key, bool isPressed) {
            if (isPressed && (key == KEY_LEFT || key == KEY_RIGHT))
                clipboard.setText(u"word"_s, QClipboard::Selection);
            if (isPressed && key == KEY_LEFT) // under Xwayland, Geany first reports the unchanged selection again
                callAfter(50ms, &clipboard, [&] { clipboard.setText(stepped, QClipboard::Selection); });
            if (isPressed && key == KEY_INSERT && !copied.isEmpty()) {
                clipboard.setText(copied);
                clipboard.setText(u"word"_s, QClipboard::Selection); // Chromium reports it again
            }
        };
        clipboard.setText(u"word"_s, QClipboard::Selection);
        keys.lastTypedTime = keys.lastInputTime =
            hasNewInput ? std::chrono::steady_clock::now() + 1min : std::chrono::steady_clock::time_point();
        const int before = pasteboard.changeCount();
        const auto asked = std::chrono::steady_clock::now();
        await(pasteboard.copyFrom(program));
        const bool isCopied = pasteboard.changeCount() != before;
        EXPECT_EQ(isCopied ? await(pasteboard.copiedSelection(program)).text : QString(), selected);
        EXPECT_EQ(std::exchange(portals.keys, {}).isEmpty(), !receivesKeys);
        EXPECT_EQ(pasteboard.mayHaveUncopiedSelection(program), isRefused);
        EXPECT_LT(pasteboard.lastTouched(program, false), asked) << "the user hasn't selected anything else";
        if (!stepped.isEmpty())
            await(sleepFor(300ms)); // until then, a new selection could be Quorin's
    }

    workspace.frontmost->window = 0x20000002;
    const int before = pasteboard.changeCount();
    await(pasteboard.copyFrom(*workspace.frontmost));
    EXPECT_EQ(pasteboard.changeCount(), before) << "selected in another program";
    EXPECT_EQ(portals.keys, QStringList());

    // Many programs still show their selection after the user has selected something in another window.
    const struct
    {
        bool hasNewInput; ///< since the text was selected
        QString copied;
        QString stepped; ///< selected when Quorin presses Shift+Left
        QString selected;
    } olderCases[] = {
        {true, u"The train leaves."_s, {}, {}},
        {false, u"The train leaves."_s, {}, u"The train leaves."_s},
        {false, u"line\n"_s, u"line"_s, u"line\n"_s},
        {false, u"line\n"_s, u"e"_s, {}}, // nothing was selected, and the program has copied the caret's line
        {false, {}, {}, {}},
    };
    for (const auto& [hasNewInput, copied, stepped, selected] : olderCases) {
        SCOPED_TRACE(testing::Message() << hasNewInput << ' ' << copied.toStdString() << ' ' << stepped.toStdString());
        const Application program{.bundleIdentifier = u"program"_s, .kind = editor, .window = 0x20000003};
        const Application other{.bundleIdentifier = u"other"_s, .window = 0x20000004};
        for (const Application& application : {program, other}) {
            workspace.frontmost = application;
            clipboard.setText(application.bundleIdentifier, QClipboard::Selection);
        }
        workspace.frontmost = program;
        keys.lastInputTime = hasNewInput ? std::chrono::steady_clock::now() : std::chrono::steady_clock::time_point();
        portals.onKey = [&](quint32 key, bool isPressed) {
            if (isPressed && key == KEY_INSERT && !copied.isEmpty())
                clipboard.setText(copied);
            else if (isPressed && (key == KEY_LEFT || key == KEY_RIGHT))
                clipboard.setText(key == KEY_LEFT ? stepped : copied, QClipboard::Selection);
        };
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(program));
        const bool isCopied = pasteboard.changeCount() != before;
        EXPECT_EQ(isCopied ? await(pasteboard.copiedSelection(program)).text : QString(), selected);
    }

    // Firefox doesn't report what web editors select. But GNOME's extension reports when something may be selected.
    const QDBusConnection shell(u"portals' side"_s);
    const auto tell = [&](const QString& method, const QVariantList& arguments) {
        QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, u"/org/quorin/Windows"_s,
                                                           u"org.quorin.Windows"_s, method);
        call.setArguments(arguments);
        shell.send(call);
    };
    tell(u"tell"_s, {uR"({"windows": [{"id": "1"}]})"_s});
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isAvailable(); }));
    window = ShellWindows::shared().all().first().id;
    const auto select = [&] {
        const auto now = std::chrono::steady_clock::now().time_since_epoch();
        tell(u"click"_s, {u"1"_s, 1, qlonglong(now / 1us)});
        tell(u"release"_s, {true});
        return waitUntil(
            [&] { return UserActivity::shared().lastPossibleSelection(window).time_since_epoch() >= now - 1us; });
    };
    const struct
    {
        QString reported;
        QString copied;
        QString selected;
    } unreportedCases[] = {
        {{}, u"The train leaves."_s, u"The train leaves."_s},
        {u"train"_s, u"The train leaves."_s, u"The train leaves."_s}, // the first two clicks of a triple click
        {u"train"_s, {}, {}},                                         // deleted
    };
    for (const auto& [reported, copied, selected] : unreportedCases) {
        SCOPED_TRACE(testing::Message() << reported.toStdString() << ", " << copied.toStdString());
        workspace.frontmost = Application{.bundleIdentifier = u"program"_s, .processId = getpid(), .window = window};
        if (!reported.isEmpty())
            clipboard.setText(reported, QClipboard::Selection);
        ASSERT_TRUE(select());
        portals.keys.clear();
        portals.onKey = [&](quint32 key, bool isPressed) {
            if (!isPressed || key != KEY_INSERT)
                return;
            tell(u"type"_s, {u"1"_s, u"stay"_s, qlonglong(std::chrono::steady_clock::now().time_since_epoch() / 1us)});
            if (!copied.isEmpty())
                clipboard.setText(copied);
        };
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(*workspace.frontmost));
        const bool isCopied = pasteboard.changeCount() != before;
        EXPECT_EQ(isCopied ? await(pasteboard.copiedSelection(*workspace.frontmost)).text : QString(), selected);
        EXPECT_FALSE(portals.keys.isEmpty());
    }

    // A terminal can't be asked, and offers its selection long after it has stopped showing it. Quorin doesn't know
    // this one by name.
    const int device = posix_openpt(O_RDWR | O_NOCTTY);
    await(sleepFor(300ms)); // until then, a new selection could be the one that the program was asked to copy
    const struct
    {
        bool hasNewInput; ///< since a word was selected
        QString copied;   ///< then, in a menu
        bool isSelected;
    } terminalCases[] = {{false, {}, true}, {true, {}, false}, {true, u"word"_s, true}, {true, u"a link"_s, false}};
    clipboard.setText(u"kept"_s);
    for (const auto& [hasNewInput, copied, isSelected] : terminalCases) {
        SCOPED_TRACE(testing::Message() << hasNewInput << ' ' << copied.toStdString());
        clipboard.setText(u"word"_s, QClipboard::Selection);
        portals.keys.clear();
        keys.lastInputTime = hasNewInput ? std::chrono::steady_clock::now() : std::chrono::steady_clock::time_point();
        if (!copied.isEmpty())
            clipboard.setText(copied);
        const int before = pasteboard.changeCount();
        const QString onClipboard = clipboard.text();
        await(pasteboard.copyFrom(*workspace.frontmost));
        EXPECT_EQ(pasteboard.changeCount() != before, isSelected);
        EXPECT_EQ(clipboard.text(), onClipboard) << "clipboard managers would store a selected password";
        EXPECT_EQ(portals.keys, QStringList()) << "the program that runs there could receive them";
    }
    close(device);

    // Chromium, and thus a terminal that's built on it, also offers a selected password.
    for (const QString& part : {u"icudtl.dat"_s, u"libQt6WebEngineCore.so.6"_s}) {
        SCOPED_TRACE(part.toStdString());
        const QTemporaryDir folder;
        QFile chromium(folder.filePath(part));
        ASSERT_TRUE(chromium.open(QFile::ReadWrite) && chromium.resize(1));
        uchar* const mapped = chromium.map(0, 1);
        workspace.frontmost = Application{.bundleIdentifier = u"tabby"_s,
                                          .kind = terminal,
                                          .pasteKeys = PasteKeys::shiftInsert,
                                          .processId = getpid(),
                                          .window = 0x20000006};
        clipboard.setText(u"a password"_s, QClipboard::Selection);
        const int beforePassword = pasteboard.changeCount();
        await(pasteboard.copyFrom(*workspace.frontmost));
        EXPECT_EQ(pasteboard.changeCount(), beforePassword);
        chromium.unmap(mapped);
    }

    // A busy Quorin only learns that a password was selected when the user has already switched to a terminal.
    workspace.frontmost = Application{
        .bundleIdentifier = u"terminal"_s, .kind = terminal, .pasteKeys = PasteKeys::shiftInsert, .window = window};
    const auto selectText = [&] { clipboard.setText(u"selected"_s, QClipboard::Selection); };
    const auto isHandedOver = [&] {
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(*workspace.frontmost));
        return pasteboard.changeCount() != before;
    };
    const auto switched = [&] { callAfter(0ms, &clipboard, selectText); };
    QObject::connect(&ShellWindows::shared(), &ShellWindows::changed, &clipboard, switched, Qt::SingleShotConnection);
    tell(u"tell"_s, {uR"({"windows": [{"id": "1", "isFront": true}]})"_s});
    ASSERT_TRUE(waitUntil([&] { return clipboard.text(QClipboard::Selection) == u"selected"; }));
    EXPECT_FALSE(isHandedOver());
    ASSERT_TRUE(waitUntil([] { return !ShellWindows::shared().hasJustSwitched(); }));
    selectText();
    EXPECT_TRUE(isHandedOver());

    workspace.frontmost = Application{.bundleIdentifier = u"program"_s, .window = window};
    clipboard.setText(u"word"_s, QClipboard::Selection);
    ASSERT_TRUE(select());
    tell(u"type"_s, {u"1"_s, u"move"_s, qlonglong(std::chrono::steady_clock::now().time_since_epoch() / 1us)});
    ASSERT_TRUE(waitUntil([&] { return UserActivity::shared().isDeselected(window); }));
    const int beforeMove = pasteboard.changeCount();
    await(pasteboard.copyFrom(*workspace.frontmost));
    EXPECT_EQ(pasteboard.changeCount(), beforeMove) << "the Right key was pressed right after a double click";

    // If Quorin held Ctrl, a letter that the user types in that moment would become a shortcut, such as Ctrl+A.
    const QTemporaryDir folder;
    QFile firefox(folder.filePath(u"libxul.so"_s));
    ASSERT_TRUE(firefox.open(QFile::ReadWrite) && firefox.resize(1) && firefox.map(0, 1));
    workspace.frontmost =
        Application{.bundleIdentifier = u"org.mozilla.firefox"_s, .processId = getpid(), .window = 0x20000007};
    clipboard.setText(u"word"_s, QClipboard::Selection);
    portals.keys.clear();
    await(pasteboard.copyFrom(*workspace.frontmost));
    EXPECT_EQ(portals.keys, (QStringList{u"+133"_s, u"-133"_s})) << "not just the Copy key";

    // Writer can't give out a selection that was extended, so it's asked for a copy. If it copies something much later,
    // that's undone. But this copy is the user's.
    workspace.frontmost = Application{.bundleIdentifier = u"libreoffice-writer"_s, .window = 0x20000005};
    portals.onKey = [](quint32, bool) {};
    portals.keys.clear();
    keys.lastTypedTime = {};
    clipboard.setText(u"w"_s, QClipboard::Selection);
    await(pasteboard.copyFrom(*workspace.frontmost));
    EXPECT_FALSE(portals.keys.isEmpty());
    await(sleepFor(600ms));
    await(pasteboard.copyForUser(Pasteboard::ofText(u"the user's"_s)));
    EXPECT_TRUE(staysSo([&] { return clipboard.text() == u"the user's"; }, 300ms));
}
