#include "platform/linux/wayland/GnomeActivity.h"

#include "platform/KnownApplications.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

using enum ShellWindows::Purpose;

TEST(GnomeActivityTest, OnlyWhatMayHaveMovedTheCaretKeepsATextFromItsPlace)
{
    ShellWindows windows;
    GnomeActivity activity(windows);
    constexpr quint32 here = 1;
    constexpr quint32 elsewhere = 2;
    auto now = std::chrono::steady_clock::now();
    const auto type = [&](quint32 window, ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(window, purpose, now += 1s);
    };

    type(here, text);
    const auto typed = now;
    type(here, copy);
    EXPECT_EQ(activity.lastTyped(), typed) << "whoever saves between two sentences still wants a space there";
    EXPECT_EQ(activity.lastKey(), now) << "in a terminal, the same key ends the line";
    type(elsewhere, text);

    const Application letter = applicationOfClass(u"org.gnome.TextEditor"_s);
    const Application browser = applicationOfClass(u"firefox"_s);
    const auto movedIn = [&](const Application& application) { return activity.movesIn(here).placed(application); };
    const auto workedIn = [&](Application application) {
        application.window = here;
        return activity.lastWorkedIn(application);
    };
    EXPECT_EQ(workedIn(letter), typed) << "and not what was typed elsewhere";
    EXPECT_LT(movedIn(browser), typed) << "typing on where the text will come";
    EXPECT_LT(activity.movesIn(here).turn, typed) << "some documents take their title from their first line";
    type(here, tab);
    EXPECT_EQ(movedIn(browser), now) << "the next field";
    Q_EMIT windows.used(here, ShellWindows::Target::tool, now += 1s);
    EXPECT_EQ(movedIn(browser), now);
    EXPECT_LT(movedIn(letter), typed) << "a button or a scroll bar beside its text";
    EXPECT_LT(workedIn(letter), now) << "the next sentence still needs a space";
    EXPECT_EQ(workedIn(browser), now);
    Q_EMIT windows.used(here, ShellWindows::Target::inText, now += 1s);
    EXPECT_EQ(movedIn(letter), now);
}

TEST(GnomeActivityTest, TheKeysThatQuorinPressesArentTheUsers)
{
    ShellWindows windows;
    GnomeActivity activity(windows);
    const auto type = [&] { Q_EMIT windows.typed(1, text, std::chrono::steady_clock::now()); };
    for (const bool isToldLate : {false, true}) {
        activity.noteOwnKeys(true);
        if (!isToldLate)
            type();
        activity.noteOwnKeys(false);
        if (isToldLate)
            type();
        EXPECT_EQ(activity.lastKey(), UserActivity::TimePoint()) << isToldLate;
    }
    type();
    EXPECT_NE(activity.lastKey(), UserActivity::TimePoint());
}
