/*
 * Opens the user guide from the settings twice: once at normal speed, and once with the process
 * stopped, so that a click is already waiting when the program resumes.
 */
#include "e2e/Program.h"
#include "e2e/User.h"
#include "support/Await.h"

#include <csignal>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UserGuideTest, OpensFromTheSettingsAndAcceptsClicksImmediately)
{
    Program quorin;
    User user(quorin);
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"User Guide"_s));
    ASSERT_TRUE(user.sees(u"right Ctrl + Shift"_s));
    ASSERT_TRUE(user.click(u"Commands Reference"_s));
    ASSERT_TRUE(user.sees(u"This is a complete reference"_s));
    // The pointer still rests on the link, so this is where to click later without searching for
    // it.
    const QString pointer = output(u"xdotool"_s, {u"getmouselocation"_s}); // "x:640 y:360 …"
    ASSERT_TRUE(user.click(u"Getting Started"_s));
    ASSERT_TRUE(user.sees(u"right Ctrl + Shift"_s));

    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"User Guide"_s));
    ASSERT_TRUE(waitUntil(
        [] { return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--name"_s, u"^Quorin$"_s}).isEmpty(); }));
    kill(pid_t(quorin.processId()), SIGSTOP); // as if the computer were busy
    // For `x:640 y:360 …`, the part after the first colon is `640 y`, cut at the space to `640`;
    // likewise `360`.
    output(u"xdotool"_s, {u"mousemove"_s, pointer.section(u':', 1, 1).section(u' ', 0, 0),
                          pointer.section(u':', 2, 2).section(u' ', 0, 0), u"click"_s, u"1"_s});
    kill(pid_t(quorin.processId()), SIGCONT);
    EXPECT_TRUE(user.sees(u"This is a complete reference"_s));
}
