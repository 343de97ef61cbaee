#include "platform/linux/x11/LinuxHistoryChord.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QLineEdit>

using namespace Qt::StringLiterals;

class HistoryChordTest : public testing::Test
{
protected:
    void SetUp() override
    {
        QObject::connect(&chord, &HistoryChord::pressed, [this] { ++presses; });
        field.show();
        ASSERT_TRUE(waitUntil([&] { return field.hasFocus(); }));
    }

    void type(std::initializer_list<const char*> keys)
    {
        fingers.press(keys);
        fingers.release();
    }

    /// What the application in front has got, once a last key has arrived there.
    QString typed()
    {
        type({"1"});
        EXPECT_TRUE(waitUntil([&] { return field.text().endsWith(u'1'); }));
        return field.text().chopped(1);
    }

    X11Connection server;
    LinuxHistoryChord chord{X11Keyboard::shared(), server};
    Fingers fingers;
    QLineEdit field;
    int presses = 0;
};

TEST_F(HistoryChordTest, CountsOnceAPressAndTypesNothingWhateverTheLocks)
{
    ASSERT_TRUE(chord.claim());
    fingers.press({"Super_L", "Shift_L", "v"});
    ASSERT_TRUE(waitUntil([&] { return presses > 0; }));
    EXPECT_TRUE(staysSo([&] { return presses == 1; }, 800ms)) << "the X server repeats the key after 660 ms";
    fingers.release();
    for (const char* lock : {"Caps_Lock", "Num_Lock", "Caps_Lock", "Num_Lock"}) {
        type({lock});
        type({"Shift_R", "Super_L", "v"});
    }
    type({"Shift_L", "v"});
    EXPECT_EQ(typed(), u"V"_s);
    EXPECT_TRUE(waitUntil([&] { return presses >= 5; }));
    EXPECT_EQ(presses, 5);
}

TEST_F(HistoryChordTest, AChordThatTheDesktopHoldsIsLeftToItUntilItIsFree)
{
    {
        X11Connection desktopsServer;
        LinuxHistoryChord desktops(X11Keyboard::shared(), desktopsServer);
        ASSERT_TRUE(waitUntil([&] { return desktops.claim(); }));
        EXPECT_FALSE(chord.claim());
        type({"Super_L", "Shift_L", "v"});
        EXPECT_TRUE(await(happened(&desktops, &HistoryChord::pressed, patience)));
        EXPECT_EQ(typed(), QString());
        EXPECT_EQ(presses, 0);
    }
    EXPECT_TRUE(waitUntil([&] { return chord.claim(); }));
}
