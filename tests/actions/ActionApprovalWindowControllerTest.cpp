/*
 * Operates the approval window like a user would and checks which parameters come out. A test
 * opens a question, edits the fields of the window that is shown, and then approves it. The window
 * appears as soon as the question is created, so its fields can be changed before the task is
 * awaited. Most results are compared as complete parameter maps, so an extra or a lost key fails
 * the test too.
 */
#include "actions/approval/ActionApprovalWindowController.h"

#include "actions/ScriptedProvider.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/ShownAlert.h"

#include <QDateTimeEdit>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;
using enum ActionProviderType;

namespace {
auto present(ActionProviderType provider, ActionType action, const ActionParameters& parameters,
             std::chrono::milliseconds limit = 300s, const ActionTarget& target = {})
{
    const ActionRequest request{.provider = provider, .actionType = action, .parameters = parameters};
    return ActionApprovalWindowController::present({request, target}, {}, std::make_shared<ScriptedProvider>(), limit);
}

// Presses the button before waiting, because the question doesn't finish without an answer. A
// rejected or expired question has no value, which makes value() throw.
ActionParameters approved(Task<std::optional<ResolvedAction>> question)
{
    press(u"Approve"_s);
    return await(std::move(question)).value().request.parameters;
}

// The key names a widget around the picker, not the picker itself. The window has to be open and
// contain that field.
QDateTimeEdit* picker(const QString& key)
{
    return shownAlert()->findChild<QWidget*>(key)->findChild<QDateTimeEdit*>();
}
} // namespace

TEST(ActionApprovalWindowControllerTest, SelectsTheClickedDatePart)
{
    auto question = present(calendar, ActionType::send, {{u"startDate"_s, u"2027-01-18T14:35:00"_s}});
    QDateTimeEdit* const start = picker(u"startDate"_s);
    auto* const line = start->findChild<QLineEdit*>();
    const auto typeAt = [&](int character, const QString& digits) {
        int x = 0;
        // Moves right until the pixel belongs to the wanted character. For a position after the
        // text, such as 100, it stops near the right edge.
        while (x < line->width() - 2 && line->cursorPositionAt({x, 5}) < character)
            ++x;
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
            const QPoint place(x, line->height() / 2);
            // A release event reports the buttons that are still held, so the left one is no
            // longer included.
            const Qt::MouseButtons held = type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton;
            QMouseEvent event(type, place, line->mapToGlobal(place), Qt::LeftButton, held, Qt::NoModifier);
            QApplication::sendEvent(line, &event);
        }
        for (const QChar digit : digits) {
            QKeyEvent key(QEvent::KeyPress, digit.unicode(), Qt::NoModifier, digit);
            // The keys go to the date field instead of its inner line, because the date field
            // handles typing into the selected part.
            QApplication::sendEvent(start, &key);
        }
        return start->dateTime().toString(u"yyyy-MM-dd HH:mm"_s).toStdString();
    };
    // The calls build on each other: the first changes hour 14 to 09, the second minute 35 to 10,
    // and the third the year.
    EXPECT_EQ(typeAt(14, u"09"_s), "2027-01-18 09:35");
    EXPECT_EQ(typeAt(100, u"10"_s), "2027-01-18 09:10") << "after the last digit";
    EXPECT_EQ(typeAt(0, u"2028"_s), "2028-01-18 09:10");
    // Ends the question, so that its window isn't left open for the next test.
    shownAlert()->reject();
    await(std::move(question));
}

TEST(ActionApprovalWindowControllerTest, TimesOutEachWindowSeparately)
{
    auto patient = present(calendar, ActionType::read, {{u"days"_s, u"3"_s}});
    // Opened second but expires first, and must not take the patient window with it.
    EXPECT_FALSE(await(present(calendar, ActionType::read, {}, 1ms)));
    EXPECT_EQ(approved(std::move(patient)), (ActionParameters{{u"days"_s, u"3"_s}}));
}

TEST(ActionApprovalWindowControllerTest, PreservesFieldsUnlessCleared)
{
    // Reading this text back from a Qt field could change it: QPlainTextEdit turns the no-break
    // space into a normal one, and QLineEdit holds 32'767 characters by default.
    const QString longText = u"a\u00A0b\n"_s + QString(1'000'000, u'x');
    auto question =
        present(email, ActionType::send, {{u"to"_s, u"a@x.org"_s}, {u"cc"_s, u"b@y.org"_s}, {u"subject"_s, longText}});
    // A cleared field has to remove its key, not leave an empty value.
    shownAlert()->findChild<QLineEdit*>(u"cc"_s)->clear();
    EXPECT_EQ(approved(std::move(question)), (ActionParameters{{u"to"_s, u"a@x.org"_s}, {u"subject"_s, longText}}));
}

TEST(ActionApprovalWindowControllerTest, TreatsMessageAsTheReplyBody)
{
    const ActionParameters given{{u"message"_s, u"Yes"_s}};
    EXPECT_EQ(approved(present(email, ActionType::reply, given)),
              (ActionParameters{{u"body"_s, u"Yes"_s}, {u"message"_s, u"Yes"_s}}));

    auto question = present(email, ActionType::reply, given);
    auto* text = shownAlert()->findChild<QPlainTextEdit*>(u"body"_s);
    text->selectAll();
    text->insertPlainText({});
    // Both keys have to go, or the deleted text would still be in the request.
    EXPECT_EQ(approved(std::move(question)), ActionParameters());
}

TEST(ActionApprovalWindowControllerTest, ShowsReplyNumbersOnlyForDrafts)
{
    for (const ActionType action : {ActionType::draft, ActionType::send}) {
        auto question = present(email, action, {{u"to"_s, u"a@x.org"_s}, {u"replyToIndex"_s, u"2"_s}});
        EXPECT_EQ(shownAlert()->findChild<QLineEdit*>(u"replyToIndex"_s) != nullptr, action == ActionType::draft);
        EXPECT_EQ(shownAlert()->findChild<QLineEdit*>(u"to"_s) != nullptr, action == ActionType::send);
        // Closes this window before the next one opens, so that the lookups find the right one.
        approved(std::move(question));
    }
}

TEST(ActionApprovalWindowControllerTest, OmitsDatesUntilTheyAreSet)
{
    const ActionParameters renamed{{u"title"_s, u"Lunch"_s}};
    EXPECT_EQ(approved(present(calendar, ActionType::modify, renamed)), renamed);

    auto question = present(calendar, ActionType::modify, renamed);
    press(u"Set…"_s);
    // Compares just the keys, since the test doesn't specify which date the button fills in. The
    // end date must not appear.
    EXPECT_EQ(approved(std::move(question)).keys(), (QStringList{u"startDate"_s, u"title"_s}));
}

TEST(ActionApprovalWindowControllerTest, UpdatesTheEndTimeUntilEdited)
{
    auto question = present(calendar, ActionType::send, {{u"startDate"_s, u"2025-01-15T15:00:00+01:00"_s}});
    const auto shift = [](const QString& key, int hours) {
        picker(key)->setDateTime(picker(key)->dateTime().addSecs(hours * 3600));
    };
    // The start is 14:00 UTC and moves to 16:00, and the end follows to 17:00, an hour later.
    // Editing the end makes it 20:00, where it stays when the start moves to 17:00.
    shift(u"startDate"_s, 2);
    shift(u"endDate"_s, 3);
    shift(u"startDate"_s, 1);
    EXPECT_EQ(approved(std::move(question)), (ActionParameters{{u"startDate"_s, u"2025-01-15T17:00:00Z"_s},
                                                               {u"endDate"_s, u"2025-01-15T20:00:00Z"_s}}));
}

TEST(ActionApprovalWindowControllerTest, PreservesAnEventsDurationWhenMoved)
{
    auto question = present(calendar, ActionType::send,
                            {{u"startDate"_s, u"2025-01-15T09:00:00Z"_s}, {u"endDate"_s, u"2025-01-15T09:30:00Z"_s}});
    // Moves the start from 09:00 to 14:00. The end has to keep its distance of 30 minutes,
    // although it was given explicitly.
    picker(u"startDate"_s)->setDateTime(picker(u"startDate"_s)->dateTime().addSecs(5 * 3600));
    EXPECT_EQ(approved(std::move(question)), (ActionParameters{{u"startDate"_s, u"2025-01-15T14:00:00Z"_s},
                                                               {u"endDate"_s, u"2025-01-15T14:30:00Z"_s}}));
}

TEST(ActionApprovalWindowControllerTest, PreservesAllDayEvents)
{
    auto question = present(calendar, ActionType::send, {{u"startDate"_s, u"2027-01-17"_s}});
    const QList<QLabel*> labels = shownAlert()->findChildren<QLabel*>();
    // January 17, 2027 is a Sunday. Two labels mean that the missing end date defaults to the day
    // of the start.
    EXPECT_EQ(std::ranges::count(labels, u"Sunday"_s, &QLabel::text), 2);
    picker(u"endDate"_s)->setDate(QDate(2027, 1, 18));
    // The dates must come back without a time, or the event would no longer last all day.
    EXPECT_EQ(approved(std::move(question)),
              (ActionParameters{{u"startDate"_s, u"2027-01-17"_s}, {u"endDate"_s, u"2027-01-18"_s}}));
}
