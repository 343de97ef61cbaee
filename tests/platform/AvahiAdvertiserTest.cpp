/*
 * Runs the advertiser against a scripted Avahi daemon on a private message bus, and follows one
 * service from its first name to its withdrawal. The daemon rejects two names in different ways,
 * so the advertiser has to handle both before it succeeds.
 */
#include "platform/linux/network/AvahiAdvertiser.h"

#include "support/Await.h"
#include "support/MessageBus.h"

#include <gtest/gtest.h>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVirtualObject>

using namespace Qt::StringLiterals;

namespace {
/// The name "Desk" is taken on this computer, and "Desk #2" on the network.
struct ScriptedAvahi : QDBusVirtualObject
{
    QMap<QString, QString> names; ///< the service's name in each entry group
    QStringList announcedGroups;
    int groupCount = 0;

    QString introspect(const QString&) const override { return {}; }

    bool handleMessage(const QDBusMessage& call, const QDBusConnection& bus) override
    {
        // Calls that need no special answer get this empty reply.
        QDBusMessage reply = call.createReply();
        if (call.member() == "EntryGroupNew"_L1) {
            reply << QVariant::fromValue(QDBusObjectPath(u"/Group%1"_s.arg(++groupCount)));
        } else if (call.member() == "AddService"_L1) {
            EXPECT_EQ(call.signature(), u"iiussssqaay"_s);
            // The name is the fourth argument, the first string in the signature.
            names[call.path()] = call.arguments()[3].toString();
            // A clash on this computer is an error in reply to the call itself. One on the network
            // shows up only after the commit, as a signal.
            if (names[call.path()] == "Desk"_L1)
                reply = call.createErrorReply(u"org.freedesktop.Avahi.CollisionError"_s, u"Local name collision"_s);
        } else if (call.member() == "Commit"_L1 && names[call.path()] == "Desk #2"_L1) {
            bus.send(QDBusMessage::createSignal(call.path(), call.interface(), u"StateChanged"_s) << 3 << QString());
        } else if (call.member() == "Commit"_L1) {
            announcedGroups.append(call.path());
        } else if (call.member() == "Free"_L1) {
            announcedGroups.removeAll(call.path());
        }
        return bus.send(reply);
    }
};
} // namespace

TEST(AvahiAdvertiserTest, AdvertisesUnderAFreeName)
{
    const MessageBus bus;
    AvahiAdvertiser advertiser(QDBusConnection::connectToBus(bus.address(), u"client"_s));
    // No daemon is on the bus yet, so the advertiser must keep the request until one appears.
    advertiser.advertise({u"Desk"_s, u"_test._tcp"_s, 1234, {"a=1"}});

    ScriptedAvahi avahi;
    QDBusConnection daemon = QDBusConnection::connectToBus(bus.address(), u"daemon"_s);
    // SubPath lets one object answer for "/" and for groups such as "/Group1". It is registered
    // before the service name, because calls may come as soon as the name appears.
    ASSERT_TRUE(daemon.registerVirtualObject(u"/"_s, &avahi, QDBusConnection::SubPath));
    ASSERT_TRUE(daemon.registerService(u"org.freedesktop.Avahi"_s));
    ASSERT_TRUE(waitUntil([&] { return !avahi.announcedGroups.isEmpty(); }));
    EXPECT_EQ(avahi.names[avahi.announcedGroups.first()], u"Desk #3"_s);

    advertiser.withdraw();
    EXPECT_TRUE(waitUntil([&] { return avahi.announcedGroups.isEmpty(); }));
}
