/*
 * Opens windows on a scripted desktop and checks their size, their focus order and when they
 * appear. A window requested while the screen is locked waits for the unlocking, unless it is
 * hidden meanwhile, and one that can't be raised sends a notification that activates it when
 * clicked. The scripted objects are installed once and shared by the tests, so a test has to put
 * back the flags it sets.
 */
#include "ui/windows/WindowController.h"

#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedNotifier.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSessionLock.h"
#include "support/ScriptedWorkspace.h"
#include "ui/windows/FloatingPanel.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QLineEdit>
#include <QScreen>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
class Window : public WindowController
{
public:
    // Asks for far more room than usual screens have, and the minimum size does so too, so both
    // have to give way when the window is shown.
    Window() : WindowController(u"test"_s, {4000, 3000})
    {
        setMinimumSize(3000, 2000);
        auto* column = new QVBoxLayout(this);
        column->addWidget(&before);
        column->addWidget(&first);
        column->addWidget(&after);
        // Focus starts here although another field comes earlier in the layout, which gives Tab
        // something to wrap around to.
        setFirstField(&first);
    }

    QLineEdit before, first, after;
};
} // namespace

class WindowControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        workspace = install<Workspace, ScriptedWorkspace>();
        notifier = install<Notifier, ScriptedNotifier>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        lock = install<SessionLock, ScriptedSessionLock>();
    }

    static inline ScriptedWorkspace* workspace;
    static inline ScriptedNotifier* notifier;
    static inline ScriptedSessionLock* lock;
};

TEST_F(WindowControllerTest, FitsTheScreenWithItsTitleBar)
{
    Window window;
    window.showWindow();
    const QSize room = window.screen()->availableSize();
    EXPECT_LE(window.width(), room.width());
    // The height leaves out the title bar, so it has to be strictly less than the room.
    EXPECT_LT(window.height(), room.height());
}

TEST_F(WindowControllerTest, TabWrapsToEarlierFields)
{
    Window window;
    window.showWindow();
    QApplication::setActiveWindow(&window);
    // Starts in the middle, goes on to the last field, wraps to the one above and ends where it
    // began, which shows that the cycle is closed.
    for (const QWidget* expected : {&window.first, &window.after, &window.before, &window.first}) {
        EXPECT_EQ(window.focusWidget(), expected);
        QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
        QApplication::sendEvent(window.focusWidget(), &tab);
    }
}

TEST_F(WindowControllerTest, OpensOnceTheScreenIsUnlocked)
{
    // Makes open public, so that the test can call it without going through the panel's usual
    // trigger.
    struct Panel : FloatingPanel
    {
        using FloatingPanel::open;
    } panel;
    lock->isScreenLocked = true;
    Window window;
    window.showWindow();
    panel.open({}, {}); // as if the screen had been locked right after the chord
    // A single look would miss a window that opens a moment too late, so both have to stay hidden
    // for the whole 600 ms.
    EXPECT_TRUE(staysSo([&] { return !window.isVisible() && !panel.isVisible(); }, 600ms));
    lock->isScreenLocked = false;
    EXPECT_TRUE(waitUntil([&] { return window.isVisible() && panel.isVisible(); }));
}

TEST_F(WindowControllerTest, HiddenWindowsStayHiddenAfterUnlocking)
{
    // Hiding has to cancel the waiting request whether or not the window was on screen before the
    // lock.
    for (const bool wasVisible : {true, false}) {
        Window window;
        if (wasVisible)
            window.show();
        lock->isScreenLocked = true;
        window.showWithoutActivating();
        window.hide();
        lock->isScreenLocked = false;
        EXPECT_TRUE(staysSo([&] { return !window.isVisible(); }, 600ms)) << wasVisible;
        // The canceled request must not keep a later one from opening the window.
        window.showWithoutActivating();
        EXPECT_TRUE(window.isVisible());
    }
}

TEST_F(WindowControllerTest, NotifiesWhenItOpensBehindOtherWindows)
{
    Window window;
    window.showWithoutActivating(u"Failed"_s);
    turnEventLoop();
    // This window could be raised, so even after a turn of the event loop there must be no
    // notification. Only the refused attempt below may cause one.
    EXPECT_TRUE(notifier->shown.isEmpty());
    workspace->refusesToRaise = true;
    window.showWithoutActivating(u"Failed"_s);
    ASSERT_TRUE(waitUntil([] { return !notifier->shown.isEmpty(); }));
    workspace->refusesToRaise = false;
    EXPECT_EQ(notifier->shown[0].body, u"Failed"_s);
    // Calls the action of a click directly, which has to activate this very window.
    notifier->shown[0].clicked();
    EXPECT_EQ(workspace->activatedWindows.last(), window.winId());
}
