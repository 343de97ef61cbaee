/*
 * Checks when Attention takes the user to be busy elsewhere, which depends on menus, keystrokes,
 * shortcuts, dictation and the window in front. The tests set fields of a scripted key watcher or
 * emit its signal, and then ask Attention. The watcher and Attention's static state outlast a
 * single test, so tests put back what they leave open.
 */
#include "ui/windows/Attention.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedKeyWatcher.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

// On some desktops, Quorin can't tell clicks from keystrokes. If it took a click in its own window for typing
// elsewhere, a question would open without the keyboard, and the user's answer would replace the selected text in the
// document behind it.
class AttentionTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { keys = install<KeyWatcher, ScriptedKeyWatcher>(); }

    static inline ScriptedKeyWatcher* keys;
};

TEST_F(AttentionTest, WaitsForMenusToClose)
{
    keys->hasOpenMenu = true;
    Task<> paused = Attention().waitForPause({});
    EXPECT_TRUE(staysSo([&] { return !paused.isReady(); }, 300ms));
    keys->hasOpenMenu = false;
    await(std::move(paused));
}

TEST_F(AttentionTest, IgnoresClicksInQuorinsWindows)
{
    Attention::startTracking();
    // No click has come before, so the key counts as typed elsewhere.
    keys->lastTypedTime = std::chrono::steady_clock::now();
    EXPECT_TRUE(Attention::isTypingElsewhere());

    QWidget panel;
    QMouseEvent press(QEvent::MouseButtonPress, {5, 5}, {5, 5}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(&panel, &press);
    // So soon after the click, the same key time is put down to the click.
    keys->lastTypedTime = std::chrono::steady_clock::now();
    EXPECT_FALSE(Attention::isTypingElsewhere());

    // Long enough for the click to no longer explain a new key.
    await(sleepFor(600ms));
    keys->lastTypedTime = std::chrono::steady_clock::now();
    EXPECT_TRUE(Attention::isTypingElsewhere()) << "the user is typing in another program by now";
}

TEST_F(AttentionTest, KeepsFocusDuringTheNextShortcut)
{
    Attention::startTracking();
    const Attention attention;
    EXPECT_TRUE(attention.isUserWaiting());
    Q_EMIT keys->changed({.hold = true, .shift = true});
    EXPECT_FALSE(attention.isUserWaiting()) << "a window that takes the focus would end the dictation";
    Q_EMIT keys->changed({});
    EXPECT_TRUE(attention.isUserWaiting());

    // Counts only against objects that exist already: a new one still finds the user waiting, but
    // the older one doesn't.
    Attention::noteDictation();
    EXPECT_TRUE(Attention().isUserWaiting());
    EXPECT_FALSE(attention.isUserWaiting()) << "the next sentence would end up in a window that takes the focus";
}

TEST_F(AttentionTest, KnowsWhichWindowAnAnswerHasCovered)
{
    const QWidget answer;
    const Application letter{.window = 7001};
    Attention::noteDictationEnd(letter);
    // Only the answer's window, which belongs to this process, covers the letter. The letter
    // itself covers nothing, and 7002 stands for a window that the user has switched to.
    for (const auto& [front, isCovered] :
         {std::pair(letter.window, false), {quint32(answer.winId()), true}, {7002U, false}}) {
        Attention::setUserWindow(Application{.window = front});
        EXPECT_EQ(Attention::interruptedWindow().has_value(), isCovered) << front;
    }
    // Static, so it would otherwise still be set in the next test.
    Attention::setUserWindow({});
}
