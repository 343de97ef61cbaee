#include "e2e/Dictating.h"
#include "support/DesktopPortals.h"

#include <linux/input-event-codes.h>
#include <QApplication>
#include <QClipboard>
#include <QPlainTextEdit>
#include <QShortcut>
#include <QTimer>
#include <xcb/xcb.h>

namespace {
/// The user's keyboard and mouse in a session of Mutter.
class Hands
{
public:
    Hands()
    {
        const QString path = u"/org/gnome/Mutter/RemoteDesktop"_s;
        EXPECT_TRUE(waitUntil([&] {
            const QDBusMessage opened = call(path, u"org.gnome.Mutter.RemoteDesktop"_s, u"CreateSession"_s);
            m_session = opened.arguments().value(0).value<QDBusObjectPath>().path();
            return !m_session.isEmpty();
        }));
        act(u"Start"_s);
    }

    /// Releases all keys. The test may end while Quorin is pressing some, and they would change those of the next test.
    ~Hands() { act(u"Stop"_s); }

    /// `key` is Linux's code for a key.
    void setPressed(quint32 key, bool isPressed) { act(u"NotifyKeyboardKeycode"_s, {key, isPressed}); }
    void move(double x, double y) { act(u"NotifyPointerMotionRelative"_s, {x, y}); }

    void press(quint32 key)
    {
        setPressed(key, true);
        setPressed(key, false);
    }

    void click()
    {
        for (const bool isPressed : {true, false})
            act(u"NotifyPointerButton"_s, {BTN_LEFT, isPressed});
    }

private:
    QDBusMessage call(const QString& path, const QString& interface, const QString& method,
                      const QVariantList& arguments = {})
    {
        QDBusMessage message =
            QDBusMessage::createMethodCall(u"org.gnome.Mutter.RemoteDesktop"_s, path, interface, method);
        message.setArguments(arguments);
        return m_bus.call(message);
    }

    void act(const QString& what, const QVariantList& arguments = {})
    {
        const QDBusMessage reply = call(m_session, u"org.gnome.Mutter.RemoteDesktop.Session"_s, what, arguments);
        EXPECT_EQ(reply.type(), QDBusMessage::ReplyMessage) << reply.errorMessage().toStdString();
    }

    QDBusConnection m_bus = QDBusConnection::connectToBus(qEnvironmentVariable("DESKTOP_BUS"), u"hands"_s);
    QString m_session;
};

/// Runs in a real Wayland session with scripted portals. They announce the shortcut, and they press the user's keys.
class WaylandDictationTest : public Dictating
{
protected:
    WaylandDictationTest()
    {
        QProcessEnvironment session;
        session.insert(u"DISPLAY"_s, qEnvironmentVariable("XWAYLAND"));
        session.insert(u"DBUS_SESSION_BUS_ADDRESS"_s, qEnvironmentVariable("DESKTOP_BUS"));
        session.insert(u"QT_QPA_PLATFORM"_s, u"xcb"_s);
        session.insert(u"GSETTINGS_BACKEND"_s, u"keyfile"_s);
        quorin.addToEnvironment(session);
        // The first setting is only read if GNOME 48 or later is installed. Without the second, the desktop would have
        // to repeat the shortcut in time while it's held.
        writeFile(quorin.home() + u"/.config/glib-2.0/settings/keyfile"_s,
                  "[org/gnome/settings-daemon/global-shortcuts]\napplications=['com.quorin.Quorin']\n"
                  "[org/gnome/desktop/peripherals/keyboard]\nrepeat=false\n");
        writeFile(quorin.home() + u"/.local/share/Quorin/portals.json"_s,
                  R"({"shortcuts": "bound", "keys": "allowed"})");

        portals = std::make_unique<DesktopPortals>();
        portals->areShortcutsBound = true;
        portals->token = u"allowed"_s;
        portals->onKey = [this](quint32 key, bool isPressed) { hands.setPressed(key, isPressed); };
    }

    ~WaylandDictationTest() override
    {
        // Qt 6.4 can crash if a Wayland window closes while the desktop is showing its next frame. A blinking cursor
        // would cause one.
        QApplication::setCursorFlashTime(0);
        await(sleepFor(200ms));
    }

    void SetUp() override
    {
        ASSERT_TRUE(portals->serve());
        Dictating::SetUp();
        letter.show();
        ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
        // The keyboard doesn't exist until its first key is pressed, so programs miss that key.
        bool hasKeyboard = false;
        const QShortcut shortcut(Qt::Key_F5, &letter, [&] { hasKeyboard = true; });
        ASSERT_TRUE(waitUntil([&] {
            hands.press(KEY_F5);
            return hasKeyboard;
        }));
    }

    void dictate()
    {
        portals->tell(u"Activated"_s, u"dictate"_s);
        ASSERT_TRUE(waitUntil(isRecording));
        await(playVoice());
        portals->tell(u"Deactivated"_s, u"dictate"_s);
    }

    /// Waits until this X11 window receives the user's keys. It has the focus a moment before that.
    void waitForKeyboard(const QString& title)
    {
        const QByteArray display = qgetenv("XWAYLAND");
        ASSERT_TRUE(waitUntil([&] {
            return output(u"env"_s, {u"DISPLAY="_s + QString::fromLatin1(display), u"xdotool"_s, u"getwindowfocus"_s,
                                     u"getwindowname"_s}) == title;
        }));
        const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(display, nullptr),
                                                                                  xcb_disconnect);
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(server.get())).data->root;
        hands.setPressed(KEY_LEFTSHIFT, true);
        EXPECT_TRUE(waitUntil([&] {
            const std::unique_ptr<xcb_query_pointer_reply_t, decltype(&free)> state(
                xcb_query_pointer_reply(server.get(), xcb_query_pointer(server.get(), root), nullptr), free);
            return state && state->mask & XCB_MOD_MASK_SHIFT;
        }));
        hands.setPressed(KEY_LEFTSHIFT, false);
    }

    /// Selects the text of the letter and types a request.
    void replaceSelectedText()
    {
        // Unlike most programs, Qt's ignore this key.
        const QShortcut pasteKey(Qt::Key_Paste, &letter, [this] { letter.paste(); });
        letter.setPlainText(u"go forwards"_s);
        hands.setPressed(KEY_LEFTCTRL, true);
        hands.press(KEY_A);
        hands.setPressed(KEY_LEFTCTRL, false);
        ASSERT_TRUE(waitUntil([&] { return letter.textCursor().hasSelection(); }));
        await(sleepFor(1500ms)); // until Quorin knows that the user has finished selecting
        portals->tell(u"Activated"_s, u"type-command"_s);
        portals->tell(u"Deactivated"_s, u"type-command"_s);
        ASSERT_NO_FATAL_FAILURE(waitForKeyboard(u"Type a Command"_s));
        for (const quint32 key : {KEY_F, KEY_I, KEY_X, KEY_ENTER})
            hands.press(key);
        EXPECT_TRUE(waitUntil([&] { return letter.toPlainText() == u"Go forward ten meters."; }))
            << letter.toPlainText().toStdString();
    }

    static QString copied() { return QGuiApplication::clipboard()->text(); }

    /// What Quorin's extension would report.
    static void report(const QString& method, const QVariantList& arguments)
    {
        QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, u"/org/quorin/Windows"_s,
                                                           u"org.quorin.Windows"_s, method);
        call.setArguments(arguments);
        QDBusConnection(u"portals' side"_s).send(call);
    }

    Hands hands;
    std::unique_ptr<DesktopPortals> portals;
    QPlainTextEdit letter; ///< in a Wayland program
};
} // namespace

TEST_F(WaylandDictationTest, StartsNewLinesWithoutASpace)
{
    const QString sentence = u"Go forward ten meters."_s;
    QTimer hand;
    hand.callOnTimeout([this, way = 5.]() mutable { hands.move(way = -way, 0); });
    QString wanted;
    for (int line = 0; line < 3; ++line) {
        dictate();
        wanted += sentence;
        ASSERT_TRUE(waitUntil([&] { return letter.toPlainText() == wanted; })) << letter.toPlainText().toStdString();
        hand.start(1ms);
        await(sleepFor(1s));
        hand.stop();
        hands.press(KEY_ENTER);
        wanted += u'\n';
        await(sleepFor(1s));
    }
}

// Without Quorin's extension, GNOME doesn't tell programs which window is active.
TEST_F(WaylandDictationTest, PastesSpeechUnlessTheUserClicksElsewhere)
{
    dictate();
    EXPECT_TRUE(waitUntil([&] { return !letter.toPlainText().isEmpty(); })) << copied().toStdString();
    EXPECT_EQ(letter.toPlainText().toStdString(), "Go forward ten meters.");

    // The next answer.
    model.on("/api/generate").pause(5s).send(R"({"response": "Go forward, ten meters.", "done": true})").finish();
    dictate();
    ASSERT_TRUE(waitUntil([&] { return modelRequests() == 2; }));
    await(sleepFor(500ms)); // any sooner, it could be one of the chord's other keys
    hands.click();
    EXPECT_TRUE(waitUntil([] { return copied() == u"Go forward, ten meters."; })) << copied().toStdString();
    EXPECT_TRUE(staysSo([&] { return letter.toPlainText() == u"Go forward ten meters."; }, 500ms))
        << letter.toPlainText().toStdString();
}

TEST_F(WaylandDictationTest, ReplacesSelectedTextWithoutTheExtension)
{
    replaceSelectedText();
}

TEST_F(WaylandDictationTest, ReplacesSelectedTextOnABusyDesktop)
{
    // The panel opens before the letter gets the keys for copying.
    portals->onKey = [this](quint32 key, bool isPressed) {
        callAfter(300ms, &letter, [=, this] { hands.setPressed(key, isPressed); });
    };
    replaceSelectedText();
}

TEST_F(WaylandDictationTest, WaitsUntilTheOverviewCloses)
{
    const auto setOverviewOpen = [](bool isOpen) {
        report(u"tell"_s,
               {uR"({"isShellAsking": %1, "windows": [{"id": "1", "isFront": true, "isShown": true}]})"_s.arg(
                   isOpen ? u"true" : u"false")});
    };
    setOverviewOpen(false);
    letter.setPlainText(u"Dear Anna,"_s);
    letter.moveCursor(QTextCursor::End);
    report(u"type"_s, {u"1"_s, u"writeWord"_s, qlonglong(std::chrono::steady_clock::now().time_since_epoch() / 1us)});
    QGuiApplication::clipboard()->setText(u"the user's copy"_s);

    dictate();
    setOverviewOpen(true);
    ASSERT_TRUE(waitUntil([&] { return modelRequests() == 1; }));
    EXPECT_TRUE(staysSo([] { return copied() == u"the user's copy"; }, 3s)) << copied().toStdString();
    setOverviewOpen(false);
    EXPECT_TRUE(waitUntil([&] { return letter.toPlainText() == u"Dear Anna, Go forward ten meters."; }))
        << letter.toPlainText().toStdString();
}
