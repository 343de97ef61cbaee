/*
 * Walks through the keyboard setup in one long test: nothing to do, refusal, a halted setup, a
 * skipped extension, and finally its installation from the system page. The scripted permission
 * object records the steps taken and those remaining, and each stage continues from the state that
 * the previous one left.
 */
#include "panel/banner/KeyboardSetup.h"

#include "panel/pages/Pages.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedKeyPermission.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedLoginItem.h"
#include "support/ShownAlert.h"

#include <gtest/gtest.h>
#include <QAbstractButton>

using namespace Qt::StringLiterals;
using Step = KeyPermission::Step;

namespace {
struct DesktopKeyWatcher : ScriptedKeyWatcher
{
    bool hasHoldKey() const override { return false; }
};
} // namespace

TEST(KeyboardSetupTest, ExplainsPermissionsBeforeAsking)
{
    install<KeyWatcher, DesktopKeyWatcher>();
    install<LoginItem, ScriptedLoginItem>();
    auto* desktop = install<KeyPermission, ScriptedKeyPermission>();
    QWidget settings;
    await(setUpKeyboard(&settings));
    EXPECT_FALSE(shownAlert()) << "there's nothing left to set up";

    desktop->remainingSteps = {Step::shortcuts, Step::pressing, Step::windows};
    Task<> refused = setUpKeyboard();
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownText().contains(u"1. step 0\n\n2. step 1\n\n3. step 2"_s)) << shownText().toStdString();
    // The first dialog is still open. This call has to return without waiting for an answer, or
    // the test would hang here.
    await(setUpKeyboard()); // doesn't ask twice
    press(u"Not Now"_s);
    await(std::move(refused));
    await(setUpKeyboard()); // it only opens automatically once
    EXPECT_EQ(desktop->takenSteps, QList<Step>());

    desktop->doesUserRefuse = true;
    // Passing a window stands for a request by the user, so the dialog opens again although it was
    // declined before.
    Task<> halted = setUpKeyboard(&settings);
    press(u"Continue"_s);
    await(std::move(halted));
    EXPECT_EQ(desktop->takenSteps, QList{Step::shortcuts}) << "refusing one permission should end the setup";

    desktop->doesUserRefuse = false;
    Task<> agreed = setUpKeyboard(&settings);
    // Carries out the first two steps and leaves the one for windows, which the system page must
    // then offer.
    press(u"Skip the Extension"_s);
    await(std::move(agreed));
    EXPECT_EQ(desktop->remainingSteps, QList{Step::windows});

    const std::unique_ptr<QWidget> page(newSystemPage());
    page->show();
    const auto buttons = page->findChildren<QAbstractButton*>();
    const auto add = std::ranges::find(buttons, u"Install the GNOME Extension…"_s, &QAbstractButton::text);
    ASSERT_NE(add, buttons.end());
    ASSERT_TRUE(waitUntil([&] { return (*add)->isVisible(); })) << "there's no other way to install it";
    (*add)->click();
    EXPECT_FALSE(shownText().contains(u"1. "_s)) << "there's only one step";
    press(u"Continue"_s);
    // The button has to disappear once its step is done, without the page being rebuilt.
    EXPECT_TRUE(waitUntil([&] { return !(*add)->isVisible(); }));
    EXPECT_TRUE(desktop->remainingSteps.isEmpty());
}
