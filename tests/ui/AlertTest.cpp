/*
 * Opens alerts with ask(), operates them with press() as a user would, and compares the awaited
 * answer with what was pressed. Each test holds on to the task while the alert is open and awaits
 * it only after pressing something, because the answer doesn't exist before.
 */
#include "ui/windows/Alert.h"
#include "support/Await.h"
#include "support/ShownAlert.h"

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>

using namespace Qt::StringLiterals;

TEST(AlertTest, EnterDoesNotConfirmDestructiveActions)
{
    // No choice has the index -1, so it can stand for an empty answer.
    constexpr int nothing = -1;
    const struct
    {
        Alert::Style style;
        QString press;
        int choice;
    } cases[] = {
        {Alert::Style::plain, u"Return"_s, 0},       {Alert::Style::plain, u"Second"_s, 1},
        {Alert::Style::plain, u"Cancel"_s, nothing}, {Alert::Style::destructive, u"Return"_s, nothing},
        {Alert::Style::destructive, u"First"_s, 0},
    };
    // Return picks choice 0 in a plain alert but gives no answer in a destructive one, where First
    // still returns 0.
    for (const auto& [style, button, choice] : cases) {
        SCOPED_TRACE(button.toStdString());
        auto task = ask({.title = u"Title"_s, .choices = {u"First"_s, u"Second"_s}, .style = style});
        press(button);
        const std::optional<AlertAnswer> answer = await(std::move(task));
        EXPECT_EQ(answer ? answer->choice : nothing, choice);
    }
}

TEST(AlertTest, ReturnsTheTextAndCheckboxState)
{
    auto task = ask({.title = u"Title"_s,
                     .choices = {u"Save"_s},
                     .field = Alert::Field{.text = u"old"_s, .isSecret = true},
                     .checkBox = u"Don't ask again"_s});
    auto* field = qobject_cast<QLineEdit*>(shownAlert()->focusWidget());
    ASSERT_TRUE(field);
    // A secret field displays other characters than those it holds.
    EXPECT_NE(field->displayText(), u"old"_s);
    field->insert(u"new"_s); // replaces the old text, because it's selected
    press(u"Don't ask again"_s);
    press(u"Return"_s);

    const std::optional<AlertAnswer> answer = await(std::move(task));
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->text, u"new"_s);
    EXPECT_TRUE(answer->isChecked);
}

TEST(AlertTest, ShowsLongTextAndMarkupSafely)
{
    for (const QString& text : {u"<b>bold</b> & more"_s, u"A line\n"_s.repeated(100), u"/a/path"_s.repeated(100)}) {
        SCOPED_TRACE(text.left(20).toStdString());
        auto* log = new QPlainTextEdit;
        log->setFixedHeight(300);
        auto task = ask({.title = text, .message = text, .choices = {u"OK"_s}, .details = log});
        // Reading the tags back as plain text shows that they weren't taken for markup. The log
        // isn't among these views, since QPlainTextEdit doesn't inherit QTextEdit.
        for (auto* textView : shownAlert()->findChildren<QTextEdit*>())
            EXPECT_EQ(textView->toPlainText(), text);
        // The repeated path has 700 characters and no space, so it has to break within a word to
        // fit.
        EXPECT_LT(shownAlert()->width(), 500);
        EXPECT_LT(shownAlert()->height(), 770);
        press(u"OK"_s);
        await(std::move(task));
    }
}
