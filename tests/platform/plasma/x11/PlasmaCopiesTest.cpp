/*
 * Copies text through Pasteboard and reads it back through SharedCopy in two difficult moments:
 * right after a window has closed, and after the connection to KWin was cut. Each copy has a
 * different text, so an earlier one can't be mistaken for it.
 */
#include "platform/linux/SharedCopy.h"
#include "platform/Pasteboard.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QWidget>
#include <sys/socket.h>
#include <sys/un.h>

using namespace Qt::StringLiterals;

namespace {
QByteArray copied()
{
    const auto formats = await(SharedCopy::read("CLIPBOARD"));
    return formats ? formats->value(u"text/plain"_s) : "no answer";
}

// Looks through the descriptors after the three standard ones for sockets whose peer's path ends
// with the display's name. shutdown() ends the connection but leaves the descriptor open, so its
// owner notices the end and can still close it itself.
void cutConnectionsToKWin()
{
    for (int file = 3; file < 100; ++file) {
        sockaddr_un address{};
        socklen_t size = sizeof address;
        if (getpeername(file, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
            QByteArrayView(address.sun_path).endsWith(qgetenv("WAYLAND_DISPLAY")))
            shutdown(file, SHUT_RDWR);
    }
}
} // namespace

// These use KWin itself. If it misses a copy, Wayland programs paste the one before.
TEST(PlasmaCopiesTest, CopiesTextWhileAWindowCloses)
{
    QWidget other;
    other.show();
    for (int copy = 0; copy < 3; ++copy) {
        QWidget window;
        window.show();
        ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
        window.close();
        EXPECT_TRUE(await(Pasteboard::shared().copyForUser(Pasteboard::ofText(QString::number(copy)))));
        EXPECT_EQ(copied(), QByteArray::number(copy));
    }
}

TEST(PlasmaCopiesTest, RestoresCopiedTextAfterKWinDisconnects)
{
    QWidget window;
    window.show();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    EXPECT_TRUE(await(Pasteboard::shared().copyForUser(Pasteboard::ofText(u"before"_s))));
    ASSERT_EQ(copied(), "before");
    cutConnectionsToKWin();
    // The loss has to be visible first. Otherwise the next line could read the text over the old
    // connection and prove nothing.
    ASSERT_TRUE(waitUntil([] { return copied() == "no answer"; }));
    EXPECT_TRUE(waitUntil([] { return copied() == "before"; }));
    EXPECT_TRUE(await(Pasteboard::shared().copyForUser(Pasteboard::ofText(u"after"_s))));
    EXPECT_EQ(copied(), "after");
}
