/*
 * Takes PortalKeys through the life of a permission: not yet asked, refused, granted, used for
 * pastes, and revoked. The simulated portal counts questions and open sessions and records the
 * keys. The steps build on each other, because PortalKeys::shared() and the counters keep their
 * state from one step to the next.
 */
#include "platform/linux/wayland/PortalKeys.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

namespace {
// The portal records these codes with a plus for a press and a minus for a release.
constexpr quint32 control = 29;
constexpr quint32 v = 47;
} // namespace

// Users who have allowed it once are never asked again, least of all during a paste.
TEST(PortalKeysTest, AsksForPermissionOnlyOnce)
{
    QGuiApplication::setDesktopFileName(u"com.example.Quorin"_s);
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    PortalKeys& keys = PortalKeys::shared();
    int changes = 0;
    QObject::connect(&keys, &PortalKeys::changed, [&changes] { ++changes; });

    EXPECT_FALSE(await(keys.pressAndRelease({control, v})));
    EXPECT_EQ(portals.questions, 0) << "the user doesn't know yet why the desktop will ask";

    portals.unnoticed = 2;
    portals.user = DesktopPortals::User::refuses;
    EXPECT_FALSE(await(keys.ask()));
    EXPECT_FALSE(keys.isAllowed());
    portals.user = DesktopPortals::User::agrees;
    EXPECT_TRUE(await(keys.ask()));
    EXPECT_TRUE(keys.isAllowed());
    // One question was refused and one was granted. The refusal changed nothing, so there was only
    // one change.
    EXPECT_EQ(portals.questions, 2);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(portals.program, u"com.example.Quorin"_s) << "the desktop would refuse everything until the next login";
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 0; }))
        << "the desktop would keep showing a remote control icon";

    // The first key is held while the others are pressed and released in turn, so 29, 47, 47
    // pastes twice with control down. The second round shows that a paste needs no new question.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(await(keys.pressAndRelease({control, v, v})));
        EXPECT_EQ(std::exchange(portals.keys, {}),
                  (QStringList{u"+29"_s, u"+47"_s, u"-47"_s, u"+47"_s, u"-47"_s, u"-29"_s}))
            << "if a key isn't released, the desktop ignores the next press";
    }
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 0; }));
    EXPECT_EQ(portals.questions, 2);

    // Opens the session ahead of the paste, which then uses it and closes it.
    keys.prepare();
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 1; }));
    EXPECT_TRUE(await(keys.pressAndRelease({v})));
    EXPECT_EQ(std::exchange(portals.keys, {}), (QStringList{u"+47"_s, u"-47"_s}));
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 0; }));
    keys.prepare();
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 1; }));
    EXPECT_TRUE(waitUntil([&] { return portals.openSessions.size() == 0; }))
        << "the session should close if nothing was pasted";

    // The remembered token no longer fits. The paste has to fail without keys and without a
    // question, and the permission has to be forgotten, which is the second change.
    portals.token = u"another"_s; // as if the user had revoked the permission in the desktop's settings
    EXPECT_FALSE(await(keys.pressAndRelease({control, v})));
    EXPECT_TRUE(portals.keys.isEmpty());
    EXPECT_EQ(portals.questions, 2);
    EXPECT_FALSE(keys.isAllowed());
    EXPECT_EQ(changes, 2);
}
