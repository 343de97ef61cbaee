/*
 * Plays KWin on a local socket and checks how WaylandInputClock follows the modifier keys. It
 * announces the key state interface, reads the ID of the object that the clock creates for it, and
 * sends key states to that object.
 */
#include "platform/linux/activity/WaylandInputClock.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QLocalServer>
#include <QLocalSocket>
#include <QTemporaryDir>
#include <xcb/xproto.h>

using namespace Qt::StringLiterals;

// KWin reports all keys whenever one of them changes. Debian 12's KWin doesn't report modifiers yet.
TEST(WaylandInputClockTest, ReportsWhenAllModifiersAreReleased)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"wayland"_s);
    QLocalServer kwin;
    ASSERT_TRUE(kwin.listen(path));
    // Must be set before the clock is created, so that it connects to this server.
    qputenv("WAYLAND_DISPLAY", path.toUtf8());
    WaylandInputClock clock;
    int releases = 0;
    QObject::connect(&clock, &WaylandInputClock::modifiersReleased, [&] { ++releases; });
    ASSERT_TRUE(waitUntil([&] { return kwin.hasPendingConnections(); }));
    QLocalSocket& client = *kwin.nextPendingConnection();
    const auto number = WaylandConnection::number;
    const auto tell = [&](quint32 object, const QByteArray& arguments) {
        // The header is the object's ID, then the message's size in the upper 16 bits and event 0
        // in the lower ones. The size includes the 8 header bytes, so one number makes 12.
        client.write(number(object) + number(quint32(8 + arguments.size()) << 16) + arguments);
    };
    constexpr quint32 registry = 2, listing = 3;
    tell(registry, number(1) + WaylandConnection::text("org_kde_kwin_keystate") + number(5));
    tell(listing, number(0));
    QByteArray requests;
    ASSERT_TRUE(waitUntil([&] { return (requests += client.readAll()).contains("keystate"); }));
    const quint32 keys = WaylandConnection::numberAt(requests, requests.size() - 4); // the last request creates them

    enum Key { capsLock = 0, alt = 3, control = 4, shift = 5 };
    // The releases add up over the rows. Letting go of Control while Shift is held doesn't count,
    // and Caps Lock isn't a modifier here, so the count stays at 1 until Alt is released.
    const struct
    {
        QList<quint32> held;
        uint modifiers;
        int releases;
    } changes[] = {{{control}, XCB_MOD_MASK_CONTROL, 0},
                   {{control, shift}, XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_SHIFT, 0},
                   {{shift}, XCB_MOD_MASK_SHIFT, 0},
                   {{}, 0, 1},
                   {{capsLock}, 0, 1},
                   {{alt}, XCB_MOD_MASK_1, 1},
                   {{}, 0, 2}};
    for (const auto& [held, modifiers, released] : changes) {
        for (const quint32 key : {2, 3, 5, 4, 6, 7, 0, 1})
            tell(keys, number(key) + number(held.contains(key) ? 3 : 0));
        EXPECT_TRUE(waitUntil([&] { return clock.modifiers() == modifiers; })) << modifiers;
        EXPECT_TRUE(waitUntil([&] { return releases == released; })) << modifiers;
    }
}
