/*
 * Runs workflows from the listed email to the calendar event and the draft, with real dialogs but
 * scripted model answers and notifications. A test delivers mail and calls `listInbox`, which
 * returns a task that is still running. It must then wait for the alert and answer it before
 * awaiting that task, because the workflow itself is waiting for the answer. The results are read
 * from the calendar folder, the mail and the shown notifications.
 */
#include "support/ScriptedNotifier.h"
#include "support/ShownAlert.h"
#include "workflows/approval/WorkflowApprovalWindowController.h"
#include "workflows/Office.h"
#include "workflows/WorkflowEngine.h"
#include "workflows/WorkflowHandOff.h"
#include "workflows/WorkflowStore.h"

#include <gmock/gmock.h>
#include <QLabel>
#include <QLineEdit>

using namespace Qt::StringLiterals;
using namespace testing;

namespace {
const QString approve = u"Start"_s;
const ActionRequest readInbox{.provider = ActionProviderType::email, .actionType = ActionType::read};

struct WorkflowTest : Test, Office
{
    static inline ScriptedNotifier* notifier = nullptr;
    WorkflowStore store{folder.path(), keychain};
    WorkflowHandOff handOff{coordinator, &store};

    static void SetUpTestSuite() { Notifier::install(std::unique_ptr<Notifier>(notifier = new ScriptedNotifier)); }
    WorkflowTest() { notifier->shown.clear(); }
    // Handled invitations are remembered in the shared settings, which outlive the fixture.
    // Without this, a later test could find its own emails already handled.
    ~WorkflowTest() override { Settings::shared().file().setValue(u"handledInvitations"_s, QStringList()); }

    /// Waits for the workflow that listing the emails starts.
    Task<> listInbox() { return handOff.checkWorkflowTriggers(readInbox, await(coordinator.propose(readInbox))); }

    static QLineEdit* fieldWith(const QString& start)
    {
        for (auto* field : shownAlert()->findChildren<QLineEdit*>()) {
            if (field->text().startsWith(start))
                return field;
        }
        throw Error(u"No field starts with "_s + start);
    }

    QList<CalendarEvent> events() const
    {
        // The range covers just the year 2031, so a yearly series that begins in January counts as
        // one event.
        const auto calendar = Calendar::inFolder(calendarFolder);
        return await(calendar->events(QDate(2031, 1, 1).startOfDay(), QDate(2032, 1, 1).startOfDay(), {})).events;
    }
};
} // namespace

TEST_F(WorkflowTest, MatchesEachEmailSeparatelyAndOnce)
{
    const QList<MailMessage> listed{
        {.id = u"1"_s, .sender = {{}, u"a@example.com"_s}, .subject = u"Lunch **7.** Zoom.us"_s},
        {.id = u"2"_s,
         .sender = {u"boss@example.com"_s, u"b@example.com"_s},
         .subject = u"An invite"_s,
         .text = u"At 10:30"_s},
        {.id = u"3"_s, .sender = {u"Cem"_s}, .text = u"An invite to zoom.us"_s},
        {.id = u"4"_s, .sender = {u"Cem"_s}, .text = u"Another to zoom.us"_s}};
    WorkflowTriggerMatcher matcher;
    const auto next = [&](const QList<WorkflowDefinition>& workflows) {
        return matcher.checkTriggers(workflows, readInbox, {.lists = {.mails = listed}}).value_or(WorkflowMatch()).data;
    };

    WorkflowDefinition any = WorkflowStore::builtIn();
    // The first pattern isn't a valid regular expression, and it mustn't keep the others from
    // matching. The match ignores case but returns the text as it was written, `Zoom.us`.
    any.trigger.contentPatterns = {u"("_s, uR"(zoom\.us)"_s, uR"(at (10):(\d\d))"_s};
    EXPECT_EQ(next({any})[TriggerKey::meetingLink], u"Zoom.us"_s);
    EXPECT_EQ(next({any}), (TriggerData{{u"captureGroup1"_s, u"10"_s},
                                        {u"captureGroup2"_s, u"30"_s},
                                        {TriggerKey::messageIndex, u"2"_s},
                                        {TriggerKey::sender, u"b@example.com"_s},
                                        {TriggerKey::subject, u"An invite"_s},
                                        {TriggerKey::title, u"An invite"_s}}));
    // The last two emails have the same sender and no subject, but each still gets its own match.
    // After that, nothing is left for this matcher to report.
    EXPECT_EQ(next({any})[TriggerKey::messageIndex], u"3"_s);
    EXPECT_EQ(next({any})[TriggerKey::messageIndex], u"4"_s);
    EXPECT_TRUE(next({any}).isEmpty());

    WorkflowDefinition all = WorkflowStore::builtIn();
    all.trigger.contentPatterns = {u"invite"_s, u"zoom"_s};
    all.trigger.requireAll = true;
    // Email 1 lacks the word `invite`, so this match comes from the built-in workflow. Only email
    // 3 contains both words, which is why it's the next one for `all`.
    EXPECT_EQ(next({WorkflowStore::builtIn(), all})[TriggerKey::messageIndex], u"1"_s);
    EXPECT_EQ(next({all})[TriggerKey::messageIndex], u"3"_s);
}

TEST_F(WorkflowTest, CreatesTheEventAsApproved)
{
    // The body is about 20 MB, as five bytes are repeated four million times. The link is in its
    // first line.
    mail.deliver("ann@example.com", "Planning", "https://zoom.us/j/1\n" + QByteArray("word\n").repeated(4'000'000));
    modelAnswers(uR"({"dateTime": "2031-01-15T15:00:00", "endDate": "2031-01-15T17:00:00", "location": "Room 4"})"_s);
    Task<> workflow = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    fieldWith(u"https://zoom.us/j/1"_s)->clear();
    fieldWith(u"Planning"_s)->clear();
    press(approve);
    await(std::move(workflow));

    ASSERT_EQ(events().size(), 1);
    EXPECT_EQ(events()[0].title, u"Planning"_s);
    EXPECT_EQ(events()[0].start, QDateTime(QDate(2031, 1, 15), QTime(15, 0)));
    EXPECT_EQ(events()[0].end, QDateTime(QDate(2031, 1, 15), QTime(17, 0)));
    EXPECT_EQ(events()[0].location, u"Room 4"_s);
    EXPECT_TRUE(notifier->shown.isEmpty());
}

TEST_F(WorkflowTest, ReadsCalendarInvitationsAndIgnoresAds)
{
    mail.deliver("Subject: Plan\nFrom: ann@example.com\nContent-Type: multipart/alternative; boundary=x\n\n"
                 "--x\nContent-Type: text/plain\n\nKommst du?\n--x\nContent-Type: text/calendar; "
                 "method=REQUEST\n\n"
                 "BEGIN:VCALENDAR\nMETHOD:REQUEST\nBEGIN:VEVENT\nUID:a\nSUMMARY:Budget\nDTSTART:20310115T140000Z\n"
                 "DTEND:20310115T143000Z\nLOCATION:Room 4\nEND:VEVENT\nEND:VCALENDAR\n--x--\n");
    mail.deliver("shop@example.com", "30% off, schedule your delivery");
    modelAnswers(uR"({"isMeeting": false})"_s);
    Task<> workflow = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_EQ(prompts().size(), 2);
    // Only one alert is answered. If the ad led to another, the next line would wait for it.
    press(approve);
    await(std::move(workflow));
    ASSERT_EQ(events().size(), 1);
    // The title comes from the invitation's SUMMARY, not from the email's subject, which is Plan.
    EXPECT_EQ(events()[0].title, u"Budget"_s);
    EXPECT_EQ(events()[0].start, QDateTime(QDate(2031, 1, 15), QTime(14, 0), Qt::UTC));
    EXPECT_EQ(events()[0].end, events()[0].start.addSecs(1800));
}

TEST_F(WorkflowTest, UsesTheLatestInvitationUpdate)
{
    const auto invite = [this](const QByteArray& subject, const QByteArray& method, const QByteArray& lines) {
        return mail.deliver("Subject: " + subject + "\nFrom: ann@example.com\nContent-Type: text/calendar; method=" +
                            method + "\n\nBEGIN:VCALENDAR\nMETHOD:" + method + "\nBEGIN:VEVENT\nSUMMARY:" + subject +
                            '\n' + lines + "\nEND:VEVENT\nEND:VCALENDAR\n");
    };
    invite("Trip", "REQUEST", "UID:t\nDTSTART;VALUE=DATE:20310115\nDTEND;VALUE=DATE:20310117\nRRULE:FREQ=YEARLY");
    invite("Called off", "REQUEST", "UID:a\nDTSTART:20310115T140000Z");
    invite("Moved", "REQUEST", "UID:b\nDTSTART:20310115T140000Z");
    const QString cancellation = invite("Called off", "CANCEL", "UID:a\nDTSTART:20310115T140000Z");
    invite("Moved", "REQUEST", "UID:b\nSEQUENCE:1\nDTSTART:20310116T140000Z");
    // The RECURRENCE-ID limits this cancellation to the day in 2032. The series itself must still
    // be offered, unlike the meeting with UID `a`, which is cancelled as a whole.
    invite("One day of the trip", "CANCEL", "UID:t\nRECURRENCE-ID;VALUE=DATE:20320115\nDTSTART;VALUE=DATE:20320115");
    // The moved meeting is offered first and the series second. The cancelled one isn't offered at
    // all, or it would take one of these two rounds.
    for (const bool isSeries : {false, true}) {
        Task<> workflow = listInbox();
        ASSERT_TRUE(waitUntil(shownAlert));
        const QList<QLabel*> labels = shownAlert()->findChildren<QLabel*>();
        const auto isTextShown = [&labels](const QString& text) {
            return std::ranges::any_of(labels, [&](const QLabel* label) { return label->text().contains(text); });
        };
        EXPECT_EQ(isTextShown(u"repeats"_s), isSeries);
        EXPECT_EQ(isTextShown(u"This meeting has changed"_s), !isSeries);
        press(approve);
        await(std::move(workflow));
    }
    ASSERT_TRUE(QFile::remove(cancellation)); // the cancellation still counts
    await(listInbox());
    ASSERT_EQ(events().size(), 2);
    EXPECT_TRUE(events()[0].isAllDay);
    // The end of an all-day event is exclusive, so this trip covers January 15 and 16.
    EXPECT_EQ(events()[0].end, QDate(2031, 1, 17).startOfDay());
    EXPECT_EQ(events()[1].start, QDateTime(QDate(2031, 1, 16), QTime(14, 0), Qt::UTC));
}

TEST_F(WorkflowTest, ReportsMissingOriginalEmails)
{
    const QString file = mail.deliver("ann@example.com", "Meeting on January 15, 2031");
    Task<> workflow = listInbox();
    QFile::remove(file);
    // Puts another email into the place of the removed one and lists the inbox again. The draft
    // step must report that its email is gone instead of replying to whatever now has the same
    // position.
    mail.deliver("eve@example.com", "Something else");
    await(coordinator.propose(readInbox));
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_FALSE(shownButton(approve)->isEnabled()); // the time is unknown
    press(u"Set…"_s);
    press(approve);
    await(std::move(workflow));

    ASSERT_EQ(events().size(), 1);
    EXPECT_EQ(events()[0].start.toLocalTime().date(), QDate(2031, 1, 15));
    EXPECT_EQ(mail.opened(), "");
    ASSERT_EQ(notifier->shown.size(), 1);
    EXPECT_THAT(notifier->shown[0].title.toStdString(), HasSubstr("Email → Calendar Event"));
    EXPECT_THAT(notifier->shown[0].body.toStdString(), StartsWith("Step 2: Email — Draft\nThat email has been moved"));
}

TEST_F(WorkflowTest, ReportsUnfinishedStepsUnlessRejected)
{
    // Drafts now need their own approval, so a second alert follows after the workflow was
    // started. Rejecting that one is the user's choice and isn't reported.
    addMailPolicy(ActionType::draft, ApprovalMode::confirm);
    mail.deliver("ann@example.com", "Meeting on 2031-01-15T15:00");
    mail.deliver("ben@example.com", "Meeting on 2031-01-16T15:00");
    mail.deliver("cem@example.com", "Meeting on 2031-01-17T15:00");
    Task<> rejected = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    press(approve);
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Reject"_s);
    await(std::move(rejected));
    EXPECT_TRUE(notifier->shown.isEmpty());

    // The approval of the draft now expires almost at once, so the test answers only the first
    // alert.
    coordinator.approvalTimeout = 1ms;
    Task<> unanswered = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    press(approve);
    await(std::move(unanswered));
    EXPECT_EQ(notifier->shown.value(0).body, u"Step 2: Email — Draft\nNot done: you didn't approve it in time."_s);

    Task<> blocked = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    // The providers disappear while the alert is open, so approval comes too late for even the
    // first step.
    coordinator.providers.clear();
    press(approve);
    await(std::move(blocked));
    EXPECT_EQ(notifier->shown.value(1).body,
              u"Step 1: Calendar — Create\nAction failed: Calendar is turned off in the settings."_s);
    // The first two workflows created their events before the draft step ended them. The third
    // failed at step 1 and added none.
    EXPECT_EQ(events().size(), 2);
}

TEST_F(WorkflowTest, SkipsMeetingsWhileCalendarsAreOff)
{
    mail.deliver("ann@example.com", "Meeting on 2031-01-15T15:00");
    const auto calendar = coordinator.providers.take(ActionProviderType::calendar);
    await(listInbox()); // if this asked the user, it would never return

    // The meeting is offered once calendars are back, so skipping it didn't mark it as handled.
    coordinator.providers.insert(ActionProviderType::calendar, calendar);
    Task<> workflow = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Reject"_s);
    await(std::move(workflow));
}

TEST_F(WorkflowTest, DoesNotRepeatHandledInvitations)
{
    mail.deliver("ann@example.com", "Meeting on 2031-01-15T15:00");
    mail.deliver("ben@example.com", "Meeting on 2031-01-16T15:00");
    mail.deliver("cem@example.com", "Meeting on 2031-01-17T15:00");
    // Each round uses a new `WorkflowHandOff`, as a restart would. The newest meeting is approved
    // and the next one rejected, and neither comes back. The empty answer stands for the last
    // round, which checks that only the meeting on January 15 is left.
    for (const QString& answer : {approve, u"Reject"_s, u""_s}) {
        WorkflowHandOff restarted(coordinator, &store);
        Task<> workflow = restarted.checkWorkflowTriggers(readInbox, await(coordinator.propose(readInbox)));
        ASSERT_TRUE(waitUntil(shownAlert));
        if (answer.isEmpty()) {
            EXPECT_TRUE(fieldWith(u"Meeting on 2031-01-15"_s));
            press(u"Reject"_s);
        } else {
            press(answer);
        }
        await(std::move(workflow));
    }
    EXPECT_EQ(events().size(), 1);
}

TEST_F(WorkflowTest, OffersAnInvitationAgainIfQuorinQuitsBeforeTheAnswer)
{
    mail.deliver("ann@example.com", "Meeting on 2031-01-15T15:00");
    Task<> unanswered = listInbox();
    ASSERT_TRUE(waitUntil(shownAlert));
    // The request ends here without an answer from the user. That must not count as handling the
    // invitation, so the new `WorkflowHandOff` below has to offer it again.
    handOff.shutDown();
    setUserPresent(false);
    await(std::move(unanswered));
    setUserPresent(true);

    WorkflowHandOff restarted(coordinator, &store);
    Task<> workflow = restarted.checkWorkflowTriggers(readInbox, await(coordinator.propose(readInbox)));
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Reject"_s);
    await(std::move(workflow));
}

TEST_F(WorkflowTest, ApprovalRequestsTimeOutIndependently)
{
    const TriggerData data{{TriggerKey::title, u"A"_s}, {TriggerKey::dateTime, u"2031-01-15T15:00:00+01:00"_s}};
    auto first = WorkflowApprovalWindowController::present(WorkflowStore::builtIn(), data, 1h);
    EXPECT_FALSE(await(WorkflowApprovalWindowController::present(WorkflowStore::builtIn(), data, 1ms)));
    press(approve);
    // The data has no end, so one hour is added to the start: 15:00 at +01:00 is 14:00 UTC, which
    // makes the end 15:00 UTC.
    EXPECT_EQ(await(std::move(first)).value()[TriggerKey::endDate], u"2031-01-15T15:00:00Z"_s);
}

TEST_F(WorkflowTest, PassesDataToLaterSteps)
{
    mail.deliver("ann@example.com", "Hello", "https://zoom.us/j/7");
    // The read step is listed last, but its order of -1 makes it run first, and it supplies the
    // link for the body. A mapped value replaces the static one, as for `to`. If its key is
    // absent, the static value stays, as for `subject`.
    const WorkflowDefinition workflow{
        .steps = {{.actionType = ActionType::send,
                   .staticParameters = {{u"to"_s, u"nobody@example.com"_s}, {u"subject"_s, u"Fixed"_s}},
                   .mappedParameters = {{u"to"_s, TriggerKey::sender},
                                        {u"subject"_s, u"absent"_s},
                                        {u"body"_s, TriggerKey::meetingLink}}},
                  {.actionType = ActionType::read, .order = -1}}};
    const WorkflowExecution run =
        await(WorkflowEngine::execute(workflow, {{TriggerKey::sender, u"ben@example.com"_s}}, {}, &coordinator));
    EXPECT_EQ(run.status, WorkflowExecutionStatus::completed);
    EXPECT_THAT(mail.sent(),
                AllOf(HasSubstr("To: ben@example.com"), HasSubstr("Subject: Fixed"), HasSubstr("zoom.us/j/7")));
}
