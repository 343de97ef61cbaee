#include "e2e/Dictating.h"
#include "support/DesktopPortals.h"

#include <QClipboard>
#include <QElapsedTimer>
#include <QPlainTextEdit>
#include <QTimer>
#include <xcb/xtest.h>

namespace {
/// Runs in a real Wayland session with scripted portals. They announce the shortcut, and they press keys on the X
/// server that the session runs in.
class WaylandDictationTest : public Dictating
{
protected:
    WaylandDictationTest()
    {
        QProcessEnvironment session;
        session.insert(u"DISPLAY"_s, qEnvironmentVariable("XWAYLAND"));
        session.insert(u"DBUS_SESSION_BUS_ADDRESS"_s, qEnvironmentVariable("DESKTOP_BUS"));
        session.insert(u"QT_QPA_PLATFORM"_s, u"xcb"_s);
        quorin.addToEnvironment(session);
        writeFile(quorin.home() + u"/.local/share/Quorin/portals.json"_s,
                  R"({"shortcuts": "bound", "keys": "allowed"})");

        qputenv("DBUS_SESSION_BUS_ADDRESS", qgetenv("DESKTOP_BUS"));
        portals = std::make_unique<DesktopPortals>();
        portals->areShortcutsBound = true;
        portals->token = u"allowed"_s;
        portals->press = [this](quint32 key, bool isPressed) {
            constexpr quint32 toX11 = 8;
            xcb_test_fake_input(screen.get(), isPressed ? XCB_KEY_PRESS : XCB_KEY_RELEASE, quint8(key + toX11), 0,
                                XCB_NONE, 0, 0, 0);
            screen.synchronize();
        };
    }

    void SetUp() override
    {
        ASSERT_TRUE(portals->serve());
        Dictating::SetUp();
        letter.show();
        ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    }

    /// While the shortcut is held, the desktop announces it again and again.
    void dictate()
    {
        QElapsedTimer held;
        QTimer repetition;
        const auto tell = [&] { portals->tell(u"Activated"_s, u"dictate"_s, qulonglong(held.elapsed())); };
        repetition.callOnTimeout([&] {
            repetition.setInterval(40ms);
            tell();
        });
        held.start();
        tell();
        repetition.start(660ms);
        ASSERT_TRUE(waitUntil(isRecording));
        await(playVoice());
        repetition.stop();
        portals->tell(u"Deactivated"_s, u"dictate"_s);
    }

    /// What Quorin's extension would report.
    static void report(const QString& method, const QVariantList& arguments)
    {
        QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, u"/org/quorin/Windows"_s,
                                                           u"org.quorin.Windows"_s, method);
        call.setArguments(arguments);
        QDBusConnection(u"portals' side"_s).send(call);
    }

    X11Connection screen;
    std::unique_ptr<DesktopPortals> portals;
    QPlainTextEdit letter; ///< in a Wayland program
};
} // namespace

TEST_F(WaylandDictationTest, StartsNewLinesWithoutASpace)
{
    const QString sentence = u"Go forward ten meters."_s;
    QTimer hand;
    hand.callOnTimeout([this, way = 5]() mutable {
        xcb_test_fake_input(screen.get(), XCB_MOTION_NOTIFY, true, 0, XCB_NONE, qint16(way = -way), 0, 0);
        screen.synchronize();
    });
    QString wanted;
    for (int line = 0; line < 3; ++line) {
        dictate();
        wanted += sentence;
        ASSERT_TRUE(waitUntil([&] { return letter.toPlainText() == wanted; })) << letter.toPlainText().toStdString();
        hand.start(1ms);
        await(sleepFor(1s));
        hand.stop();
        output(u"xdotool"_s, {u"key"_s, u"Return"_s});
        wanted += u'\n';
        await(sleepFor(1s));
    }
}

// Without Quorin's extension, GNOME doesn't tell programs which window is active.
TEST_F(WaylandDictationTest, PastesSpeechUnlessTheUserClicksElsewhere)
{
    dictate();
    EXPECT_TRUE(waitUntil([&] { return !letter.toPlainText().isEmpty(); }));
    EXPECT_EQ(letter.toPlainText().toStdString(), "Go forward ten meters.");

    // The next answer.
    model.on("/api/generate").pause(5s).send(R"({"response": "Go forward, ten meters.", "done": true})").finish();
    dictate();
    ASSERT_TRUE(waitUntil([&] { return questionsToTheModel() == 2; }));
    await(sleepFor(500ms)); // any sooner, it could be one of the chord's other keys
    output(u"xdotool"_s, {u"mousemove"_s, u"800"_s, u"500"_s, u"click"_s, u"1"_s});
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"Go forward, ten meters."; }));
    EXPECT_TRUE(staysSo([&] { return letter.toPlainText() == u"Go forward ten meters."; }, 500ms));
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
    report(u"placeCaret"_s, {u"1"_s, true});
    QGuiApplication::clipboard()->setText(u"the user's copy"_s);

    dictate();
    setOverviewOpen(true);
    ASSERT_TRUE(waitUntil([&] { return questionsToTheModel() == 1; }));
    EXPECT_TRUE(staysSo([] { return QGuiApplication::clipboard()->text() == u"the user's copy"; }, 3s));
    setOverviewOpen(false);
    EXPECT_TRUE(waitUntil([&] { return letter.toPlainText() == u"Dear Anna, Go forward ten meters."; }))
        << letter.toPlainText().toStdString();
}
