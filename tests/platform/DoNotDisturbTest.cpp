/*
 * Checks that LinuxNotifier reads the do-not-disturb setting of the desktop that is running and
 * ignores those of others. In each round, one desktop's setting is on: Switches answers the bus
 * calls for KDE and Xfce, and a script in place of gsettings answers for GNOME. The test then asks
 * once as each desktop.
 */
#include "platform/linux/LinuxNotifier.h"

#include "base/Files.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QDBusVirtualObject>

using namespace Qt::StringLiterals;

namespace {
/// Returns true for one call, such as "/path Method argument argument", and false for all others.
struct Switches : QDBusVirtualObject
{
    const QString callThatIsTrue;

    explicit Switches(QString call) : callThatIsTrue(std::move(call)) {}

    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& call, const QDBusConnection& bus) override
    {
        // The argument list is joined with spaces, so a call with a wrong path, method or argument
        // gives another text and is answered with false.
        const QString text =
            u"%1 %2 %3"_s.arg(call.path(), call.member(), QVariant(call.arguments()).toStringList().join(u' '));
        return bus.send(call.createReply(QVariant::fromValue(QDBusVariant(text == callThatIsTrue))));
    }
};
} // namespace

TEST(DoNotDisturbTest, ReadsEachDesktopsSetting)
{
    const SessionBus session;
    const QTemporaryDir tools;
    const auto isOnIn = [](const char* desktop) {
        qputenv("XDG_CURRENT_DESKTOP", desktop);
        return await(LinuxNotifier().isDoNotDisturbOn());
    };
    // The only folder in PATH, so this computer's gsettings can't be found. The script below still
    // runs, because it uses only the shell's own commands.
    qputenv("PATH", tools.path().toUtf8());
    EXPECT_FALSE(isOnIn("")); // no desktop is running

    QDBusConnection bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"desktop"_s);
    ASSERT_TRUE(bus.registerService(u"org.freedesktop.Notifications"_s) && bus.registerService(u"org.xfce.Xfconf"_s));
    // GNOME's setting has the opposite sense: banners that are off mean that do not disturb is on.
    // Its empty call matches nothing, so the bus answers false in that round.
    const std::tuple<const char*, QString, QByteArray> cases[] = {
        {"KDE", u"/org/freedesktop/Notifications Get org.freedesktop.Notifications Inhibited"_s, "true"},
        {"XFCE", u"/org/xfce/Xfconf GetProperty xfce4-notifyd /do-not-disturb"_s, "true"},
        {"ubuntu:GNOME", {}, "false"},
    };
    for (const auto& [quietOne, call, banners] : cases) {
        Switches desktop(call);
        ASSERT_TRUE(bus.registerVirtualObject(u"/org"_s, &desktop, QDBusConnection::SubPath));
        writeFile(tools.filePath(u"gsettings"_s),
                  "#!/bin/sh\n[ \"$*\" = 'get org.gnome.desktop.notifications show-banners' ] && echo " + banners,
                  ownerOnly | QFileDevice::ExeOwner);
        for (const auto& running : cases)
            EXPECT_EQ(isOnIn(std::get<0>(running)), std::get<0>(running) == quietOne) << quietOne;
        // No row names this desktop, and then any of the three settings is enough.
        EXPECT_TRUE(isOnIn("LXDE")) << quietOne;
        // The next round registers its own object at the same path.
        bus.unregisterObject(u"/org"_s, QDBusConnection::UnregisterTree);
    }
}
