#include "platform/linux/wayland/SharedCopy.h"
#include "platform/Pasteboard.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QWidget>

using namespace Qt::StringLiterals;

// Uses KWin itself. If it misses a copy, Wayland programs paste the one before.
TEST(PlasmaCopiesTest, SharesCopiesWhileAWindowCloses)
{
    const auto read = [] {
        const auto formats = await(SharedCopy::read(
            "CLIPBOARD", [](const QStringList& offered) { return offered.filter(u"text/plain;charset=utf-8"_s); }));
        return formats ? formats->value(u"text/plain;charset=utf-8"_s) : "no answer";
    };
    QWidget other;
    other.show();
    for (int copy = 0; copy < 3; ++copy) {
        QWidget window;
        window.show();
        ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
        window.close();
        EXPECT_TRUE(await(Pasteboard::shared().copyForUser(Pasteboard::ofText(QString::number(copy)))));
        EXPECT_EQ(read(), QByteArray::number(copy));
    }
}
