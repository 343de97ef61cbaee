/*
 * Checks both signs of a locked session: logind's LockedHint, and a screen-covering window that
 * has grabbed the keyboard. The first test plays logind on a private bus that stands in for the
 * system bus. The second shows real windows and adds one trait at a time, so that full-screen
 * windows, tooltips and slideshows don't count as a lock.
 */
#include "platform/linux/LinuxSessionLock.h"

#include "support/Await.h"
#include "support/MessageBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {
/// What logind says about a session.
class Session : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.login1.Session")
    Q_PROPERTY(bool LockedHint MEMBER isLocked)

public:
    bool isLocked = false;

    Session()
    {
        m_bus.registerObject(u"/org/freedesktop/login1/session/auto"_s, this, QDBusConnection::ExportAllProperties);
        m_bus.registerService(u"org.freedesktop.login1"_s);
    }

    void setLocked(bool locked)
    {
        isLocked = locked;
        // logind sends its signals from the session's real path, not from the "auto" alias
        // registered above.
        QDBusMessage changed = QDBusMessage::createSignal(u"/org/freedesktop/login1/session/_32"_s,
                                                          u"org.freedesktop.DBus.Properties"_s, u"PropertiesChanged"_s);
        // The new value travels in the signal, and the list of invalidated properties stays empty.
        changed << u"org.freedesktop.login1.Session"_s << QVariantMap{{u"LockedHint"_s, locked}} << QStringList();
        m_bus.send(changed);
    }

private:
    QDBusConnection m_bus = QDBusConnection::connectToBus(QDBusConnection::SystemBus, u"logind"_s);
};

class SessionLockTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // Static, so that the bus outlives this function and its address stays valid for the
        // tests.
        static const MessageBus bus;
        qputenv("DBUS_SYSTEM_BUS_ADDRESS", bus.address().toLatin1());
    }
};
} // namespace

TEST_F(SessionLockTest, DetectsALockThroughLogind)
{
    Session session;
    LinuxSessionLock lock;
    // True comes first, so that false has to be a change and not just the initial state.
    for (const bool isLocked : {true, false}) {
        session.setLocked(isLocked);
        EXPECT_TRUE(waitUntil([&] { return lock.isLocked() == isLocked; }));
    }
}

TEST_F(SessionLockTest, DetectsAScreenLockersWindow)
{
    LinuxSessionLock lock;
    QWidget streamFrames;
    streamFrames.showFullScreen();
    ASSERT_TRUE(waitUntil([&] { return streamFrames.isActiveWindow(); }));
    QWidget tip;
    tip.setWindowFlags(Qt::ToolTip | Qt::BypassWindowManagerHint);
    tip.resize(300, 50);
    tip.show();
    turnEventLoop();
    EXPECT_FALSE(lock.isLocked()) << "a full-screen window and a tooltip";

    QWidget locker;
    locker.setWindowFlags(Qt::BypassWindowManagerHint);
    locker.setGeometry(locker.screen()->geometry());
    locker.show();
    EXPECT_TRUE(staysSo([&] { return !lock.isLocked(); }, 100ms)) << "a slideshow";
    // Like a real screen locker, try until it works. A new window can't get the keyboard, and the check itself takes it
    // for a moment.
    EXPECT_TRUE(waitUntil([&] {
        locker.grabKeyboard();
        return lock.isLocked();
    }));
    // X11 ends a keyboard grab once its window is no longer viewable, so both signs disappear
    // together.
    locker.hide();
    EXPECT_TRUE(waitUntil([&] { return !lock.isLocked(); }));
}

#include "SessionLockTest.moc"
