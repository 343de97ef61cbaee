/*
 * Checks that GnomeInputClock reports activity even if the idle monitor ends a watch before it has
 * answered the call that created it. A virtual object on a separate connection plays the monitor.
 */
#include "platform/linux/activity/GnomeInputClock.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVirtualObject>

using namespace Qt::StringLiterals;

namespace {
const QString name = u"org.gnome.Mutter.IdleMonitor"_s;
const QString path = u"/org/gnome/Mutter/IdleMonitor/Core"_s;

/// Acts like GNOME while the mouse is moving: every watch ends immediately.
class BusyMouse : public QDBusVirtualObject
{
    QString introspect(const QString&) const override { return {}; }

    bool handleMessage(const QDBusMessage& message, const QDBusConnection& bus) override
    {
        QDBusMessage signal = QDBusMessage::createTargetedSignal(message.service(), path, name, u"WatchFired"_s);
        // The signal goes out before the reply, so the clock hears that watch 1 has ended before
        // it learns that its own watch has the number 1.
        signal.setArguments({++m_watch});
        return bus.send(signal) && bus.send(message.createReply(m_watch));
    }

    uint m_watch = 0;
};
} // namespace

TEST(GnomeInputClockTest, DoesNotMissEarlyMouseMoves)
{
    const SessionBus session;
    auto desktop = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"desktop"_s);
    BusyMouse mouse;
    ASSERT_TRUE(desktop.registerService(name) && desktop.registerVirtualObject(path, &mouse));

    GnomeInputClock clock;
    int moves = 0;
    QObject::connect(&clock, &InputClock::activityDetected, &clock, [&] { ++moves; });
    // The second round shows that the clock can be armed again after it has fired. Each watch must
    // add exactly one move.
    for (int move = 1; move <= 2; ++move) {
        clock.watch();
        EXPECT_TRUE(waitUntil([&] { return moves == move; }));
    }
}
