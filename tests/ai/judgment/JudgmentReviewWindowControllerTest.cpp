/*
 * Opens the review window, ends it in various ways as a user would, and compares the choice that
 * the task returns. Accepting and retrying take a button; closing, Escape, destruction of the
 * window or the user's absence count as a rejection.
 */
#include "ai/judgment/JudgmentReviewWindowController.h"

#include "support/Await.h"
#include "support/ShownAlert.h"
#include "ui/windows/QuestionWindow.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

namespace {

// Markup, a line break and a no-break space have to survive the editor. Qt's toPlainText(), for
// one, would turn the no-break space into an ordinary one.
const JudgmentResult objection{JudgmentVerdict::rejected, u"<b>1998</b> is wrong."_s, 0.9, u"When?"_s,
                               u"In\u00A01998.\n<i>Really</i>."_s};

void pressKey(int key)
{
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
    QApplication::sendEvent(shownAlert()->focusWidget(), &event);
}

void edit()
{
    // Read-only fields are skipped. The cursor of an untouched editor is at the start, so the text
    // goes in front.
    for (auto* text : shownAlert()->findChildren<QPlainTextEdit*>())
        if (!text->isReadOnly())
            text->insertPlainText(u"Not "_s);
}

} // namespace

TEST(JudgmentReviewWindowControllerTest, ReturnsTheUsersChoice)
{
    using Choice = JudgmentReviewChoice;
    const struct
    {
        const char* name;
        void (*end)();
        Choice expected;
    } cases[] = {
        {"as is", [] { press(u"Accept As Is"_s); }, {Choice::acceptAsIs}},
        {"as it was before the edit",
         [] {
             edit();
             press(u"Accept As Is"_s);
         },
         {Choice::acceptAsIs}},
        {"edited",
         [] {
             edit();
             press(u"Accept Edited"_s);
         },
         {Choice::acceptEdited, u"Not "_s + objection.primaryOutput}},
        {"again", [] { press(u"Try Again"_s); }, {Choice::retry}},
        {"rejected", [] { press(u"Reject"_s); }, {Choice::reject}},
        {"closed", [] { shownAlert()->close(); }, {Choice::reject}},
        {"Escape after a Return meant for another window",
         [] {
             // If Return pressed a button, the window would end with that button's choice before
             // Escape arrives.
             pressKey(Qt::Key_Return);
             pressKey(Qt::Key_Escape);
         },
         {Choice::reject}},
        {"destroyed", [] { delete shownAlert(); }, {Choice::reject}},
        {"the user gone", [] { setUserPresent(false); }, {Choice::reject}},
    };
    for (const auto& [name, end, expected] : cases) {
        SCOPED_TRACE(name);
        auto task = JudgmentReviewWindowController::present(objection);
        // The window must be open before the task is awaited, as end() works on it. Without one
        // the test stops here.
        ASSERT_TRUE(shownAlert());
        end();
        EXPECT_EQ(await(std::move(task)), expected);
        // Undoes the last case, which would otherwise leave the user absent for later tests.
        setUserPresent(true);
    }
}
