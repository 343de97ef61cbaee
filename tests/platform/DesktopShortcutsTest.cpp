#include "platform/linux/wayland/DesktopShortcuts.h"

#include "platform/linux/wayland/PortalKeyWatcher.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QElapsedTimer>

using namespace Qt::StringLiterals;

using Chord = KeyWatcher::Chord;

TEST(DesktopShortcutsTest, StaysHeldUntilAKeyIsReleased)
{
    qputenv("XDG_DATA_DIRS", "/nonexistent"); // or GNOME's settings on this computer would count
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    DesktopShortcuts shortcuts;
    EXPECT_TRUE(staysSo([&] { return portals.questions == 0; }, 50ms)) << "logging in shouldn't open a question";
    EXPECT_EQ(shortcuts.name(Chord::dictate), u"Ctrl + Super + Space"_s);
    EXPECT_TRUE(await(shortcuts.bind()));
    EXPECT_EQ(shortcuts.name(Chord::dictate), u"Ctrl + Super + D"_s) << "the desktop decides which keys are used";

    QList<Chord> heldChords;
    int presses = 0;
    QObject::connect(&shortcuts, &DesktopShortcuts::pressed, [&](Chord chord) {
        heldChords << chord;
        ++presses;
    });
    QObject::connect(&shortcuts, &DesktopShortcuts::released, [&](Chord chord) { heldChords.removeOne(chord); });

    PortalKeyWatcher watcher(shortcuts);
    int clicksWhileHeld = 0;
    QObject::connect(&watcher, &KeyWatcher::otherPressed, [&] { ++clicksWhileHeld; });
    const auto click = [] { Q_EMIT ShellWindows::shared().clicked(1, std::chrono::steady_clock::now(), 10); };
    portals.tell(u"Activated"_s, u"type-command"_s);
    EXPECT_TRUE(waitUntil([&] { return heldChords == QList{Chord::typeCommand}; }));
    click();
    portals.tell(u"Deactivated"_s, u"type-command"_s);
    EXPECT_TRUE(waitUntil([&] { return heldChords.isEmpty(); }));
    click();
    EXPECT_EQ(clicksWhileHeld, 1);

    // If the user releases a modifier first, the desktop stops repeating the shortcut, but doesn't say that it was
    // released.
    portals.tell(u"Activated"_s, u"dictate"_s);
    EXPECT_TRUE(waitUntil([&] { return heldChords == QList{Chord::dictate}; }));
    for (int repetition = 0; repetition < 10; ++repetition) {
        portals.tell(u"Activated"_s, u"dictate"_s, 500 + 130 * repetition);
        EXPECT_TRUE(staysSo([&] { return heldChords == QList{Chord::dictate}; }, 20ms));
    }
    QElapsedTimer silence;
    silence.start();
    EXPECT_TRUE(waitUntil([&] { return heldChords.isEmpty(); }));
    EXPECT_GT(silence.elapsed(), 400) << "on a busy computer, a repetition can be late";
    EXPECT_EQ(presses, 2) << "a repeated key isn't another press";

    // As if the program had been restarted.
    const DesktopShortcuts restored;
    EXPECT_TRUE(restored.areBound());
    EXPECT_TRUE(waitUntil([&] { return restored.name(Chord::dictate) == u"Ctrl + Super + D"_s; }));
    EXPECT_EQ(portals.questions, 1);

    // When the portal is updated, its sessions end, but not those on GNOME's side. Quorin has to close those, because
    // GNOME only sends a shortcut to the oldest session that has it.
    const qsizetype open = portals.openSessions.size();
    QDBusConnection desktop(u"portals' side"_s);
    desktop.registerService(u"org.freedesktop.impl.portal.desktop.gnome"_s);
    desktop.unregisterService(u"org.freedesktop.portal.Desktop"_s);
    desktop.registerService(u"org.freedesktop.portal.Desktop"_s);
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() < open; }));
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == open; }))
        << "the shortcuts should be registered again";

    // If GNOME's side restarts as well, no session is left, and it takes longer to open a new one.
    portals.openSessions.clear();
    portals.openingTime = 200ms;
    for (const QString& name : {u"org.freedesktop.impl.portal.desktop.gnome"_s, u"org.freedesktop.portal.Desktop"_s}) {
        desktop.registerService(name);
        desktop.unregisterService(name);
    }
    desktop.registerService(u"org.freedesktop.portal.Desktop"_s);
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == open; }));
    EXPECT_TRUE(staysSo([&] { return portals.openSessions.size() == open; }, 300ms))
        << "GNOME would only use the oldest one";
}
