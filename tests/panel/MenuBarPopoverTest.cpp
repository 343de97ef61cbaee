/*
 * Drives the settings popover through scripted replacements for the status icon, the workspace,
 * the pointer watcher and the secret store. A test puts state into these, opens or toggles the
 * popover, and checks its visibility, geometry, page or captured application. The replacements are
 * installed once and keep their state from test to test, while the popover is built anew for each
 * test. A toggle that follows another too soon counts as part of a double click, so tests that
 * need a real second click go through clickUntil.
 */
#include "panel/MenuBarPopover.h"

#include "panel/Controls.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedStatusItem.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuestionWindow.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QDialog>
#include <QScopeGuard>
#include <QScreen>

using namespace Qt::StringLiterals;

class MenuBarPopoverTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // This runs before the first fixture object is built, so the popover member is constructed
        // with the replacements already in place.
        secrets = install<SecretStore, ScriptedSecretStore>();
        item = install<StatusItem, ScriptedStatusItem>();
        workspace = install<Workspace, ScriptedWorkspace>();
        pointer = install<PointerWatcher, ScriptedPointerWatcher>();
    }

    /// Clicks the icon until a click no longer counts as part of a double click.
    bool clickUntil(bool isVisible)
    {
        // Toggles once per poll and checks right after, so an ignored click is retried and polling
        // stops before another click could undo the result.
        return waitUntil([=, this] {
            popover.toggle();
            return popover.isVisible() == isVisible;
        });
    }

    static inline ScriptedSecretStore* secrets;
    static inline ScriptedStatusItem* item;
    static inline ScriptedWorkspace* workspace;
    static inline ScriptedPointerWatcher* pointer;
    MenuBarPopover popover;
};

TEST_F(MenuBarPopoverTest, OpensBesideTheIconWithinTheScreen)
{
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    const QSize size(24, 24);
    // The icon in each corner, then an empty rectangle. QRect's right edge is x + width - 1, so on
    // a 1920 pixel wide screen at 0 the second icon starts at 1919 - 24 = 1895.
    const QRect icons[] = {
        {screen.topLeft(), size},
        {screen.topRight() - QPoint(24, 0), size},
        {screen.bottomLeft() - QPoint(0, 24), size},
        {screen.bottomRight() - QPoint(24, 24), size},
        {},
    };
    for (const QRect& icon : icons) {
        item->iconGeometry = icon;
        popover.open();
        EXPECT_TRUE(screen.contains(popover.geometry())) << icon.x() << ' ' << icon.y();
        // An empty rectangle intersects nothing, so for the last case only the check above can
        // fail.
        EXPECT_FALSE(popover.geometry().intersects(icon)) << icon.x() << ' ' << icon.y();
        popover.close();
    }
}

TEST_F(MenuBarPopoverTest, SwitchesToTheModelsPageOnRequest)
{
    popover.open();
    for (auto* row : popover.findChildren<QAbstractButton*>())
        if (row->text() == u"Clipboard"_s)
            row->click();
    EXPECT_FALSE(shows(popover, u"AI Provider"_s));
    popover.open();
    EXPECT_FALSE(shows(popover, u"AI Provider"_s)) << "opening the settings again should keep the page";
    // Unlike the plain call, this one must leave the current page for the one with the providers.
    popover.open(true);
    EXPECT_TRUE(shows(popover, u"AI Provider"_s));
}

TEST_F(MenuBarPopoverTest, ReportsAMissingTray)
{
    item->hasTray = false;
    popover.open();
    EXPECT_TRUE(shows(popover, u"This Desktop Has No Tray"_s));
    item->hasTray = true;
    // Nothing reopens the popover here. The note has to go away by itself once a tray appears,
    // with the window still open.
    EXPECT_TRUE(waitUntil([this] { return !shows(popover, u"This Desktop Has No Tray"_s); }));
    EXPECT_TRUE(popover.isVisible());
}

TEST_F(MenuBarPopoverTest, DoesNotOverlapDialogs)
{
    // With this icon, the settings open in the middle of the screen, like questions.
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    item->iconGeometry = QRect(screen.center().x(), screen.top(), 24, 24);
    // In the second round the popover is already open when the question appears, so whichever
    // window comes later must leave room for the other.
    for (const bool isQuestionFirst : {true, false}) {
        if (!isQuestionFirst)
            popover.open();
        auto* const question = new QDialog;
        question->resize(60, 40);
        Task<> closed = showUntilClosed(question, {});
        popover.open();
        EXPECT_FALSE(question->geometry().intersects(popover.geometry())) << isQuestionFirst;
        question->reject();
        // Lets the task finish before the next round shows another question.
        await(std::move(closed));
        popover.close();
    }
}

TEST_F(MenuBarPopoverTest, RemembersTheTargetAndClosesOnOutsideClicks)
{
    workspace->frontmost = Application{.name = u"Editor"_s, .window = 7};
    popover.open();
    EXPECT_EQ(popover.capturedTargetApp(), workspace->frontmost);
    // The program's own window is in front now. Opening again must not make it the target in place
    // of the editor.
    workspace->frontmost = Application{.name = u"Quorin"_s, .window = 8};
    popover.open(); // as if the program had been started again
    EXPECT_EQ(popover.capturedTargetApp()->name, u"Editor"_s);

    secrets->isAskingUser = true;
    Q_EMIT pointer->pressed();
    EXPECT_TRUE(popover.isVisible()) << "the keyring's prompt closed the settings";
    secrets->isAskingUser = false;

    // A question that belongs to the popover also keeps it open. Only after the answer does an
    // outside press close it.
    auto question = ask({.title = u"Key?"_s, .choices = {u"Save"_s}}, &popover);
    Q_EMIT pointer->pressed();
    EXPECT_TRUE(popover.isVisible());
    press(u"Cancel"_s);
    await(std::move(question));
    Q_EMIT pointer->pressed();
    EXPECT_FALSE(popover.isVisible());
    popover.toggle(); // the same click also reaches the icon
    EXPECT_FALSE(popover.isVisible());
    EXPECT_TRUE(clickUntil(true));
}

TEST_F(MenuBarPopoverTest, RegainsFocusAfterADialogCloses)
{
    for (const bool hadIt : {true, false}) {
        popover.open();
        auto question = ask({.title = u"Key?"_s, .choices = {u"Save"_s}}, &popover);
        workspace->frontmost = Application{.window = hadIt ? quint32(shownAlert()->winId()) : 7};
        // Forgets activations from opening the windows, so that only those after the answer count.
        workspace->activatedWindows.clear();
        press(u"Cancel"_s);
        await(std::move(question));
        EXPECT_EQ(workspace->activatedWindows.contains(quint32(popover.winId())), hadIt);
    }
}

TEST_F(MenuBarPopoverTest, ReopensRightAfterClosing)
{
    popover.open();
    QApplication::setActiveWindow(&popover);
    // This is the first toggle since open(), so it must close the popover at once instead of
    // passing for half of a double click.
    popover.toggle();
    EXPECT_FALSE(popover.isVisible());
    EXPECT_TRUE(clickUntil(true));
}

TEST_F(MenuBarPopoverTest, DoubleClickingCountsAsOneClick)
{
    const int interval = QApplication::doubleClickInterval();
    QApplication::setDoubleClickInterval(4 * interval); // a busy computer takes long between the two clicks
    // The interval belongs to the whole application, and a failed ASSERT leaves the test early, so
    // a guard puts it back.
    const auto restore = qScopeGuard([interval] { QApplication::setDoubleClickInterval(interval); });
    for (const bool losesKeyboard : {false, true}) { // the panel with the icon takes it
        ASSERT_TRUE(clickUntil(true));
        if (losesKeyboard)
            Q_EMIT pointer->pressed();
        // The second click must leave the popover open, whether or not a press elsewhere came in
        // between. After clickUntil(false) below, the same holds for staying closed.
        popover.toggle();
        EXPECT_TRUE(popover.isVisible()) << losesKeyboard;
        ASSERT_TRUE(clickUntil(false));
        popover.toggle();
        EXPECT_FALSE(popover.isVisible()) << losesKeyboard;
    }
}

TEST_F(MenuBarPopoverTest, DoubleClicksDoNotReachTheWindowBelow)
{
    const QPoint before = QCursor::pos();
    for (const bool isClicked : {true, false}) { // otherwise, it's pressed with a key
        popover.open();
        QCursor::setPos(isClicked ? popover.geometry().center() : popover.geometry().topLeft() - QPoint(5, 5));
        bool isDone = false;
        // The callback has to run before closeAndOpen returns, and with the popover already
        // hidden, or isDone stays false.
        popover.closeAndOpen([&](const auto&) { isDone = !popover.isVisible(); });
        EXPECT_TRUE(isDone);
        // The mouse is grabbed only if the pointer was over the popover, where a second click
        // would otherwise land on whatever is below. The grab must then end by itself.
        EXPECT_EQ(QWidget::mouseGrabber() != nullptr, isClicked);
        EXPECT_TRUE(waitUntil([] { return !QWidget::mouseGrabber(); }));
    }

    popover.open();
    QCursor::setPos(popover.geometry().center());
    popover.closeAndOpen([](const auto&) {});
    QCursor::setPos(before); // as if the user wanted to click elsewhere
    QMouseEvent move(QEvent::MouseMove, before, before, Qt::NoButton, Qt::NoButton, Qt::NoModifier);
    // Sent straight to the grabbing widget and checked without waiting: moving away has to release
    // the mouse at once.
    QApplication::sendEvent(QWidget::mouseGrabber(), &move);
    EXPECT_EQ(QWidget::mouseGrabber(), nullptr);
    QCursor::setPos(before);
}

TEST_F(MenuBarPopoverTest, TabFocusesOnlyControls)
{
    popover.open();
    QApplication::setActiveWindow(&popover);
    for (int i = 0; i < 12; ++i) {
        QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
        // Each Tab goes to the widget that the previous one reached, so the loop walks along the
        // focus chain.
        QApplication::sendEvent(popover.focusWidget(), &tab);
        const QWidget* reached = popover.focusWidget();
        EXPECT_TRUE(qobject_cast<const QAbstractButton*>(reached) || qobject_cast<const QComboBox*>(reached))
            << reached->metaObject()->className();
    }
}
