#include "support/ScriptedKeyWatcher.h"
#include "workflows/Scheduling.h"

using namespace Qt::StringLiterals;
using namespace testing;

namespace {
const QByteArray annAndBen = "ATTENDEE:mailto:ann@example.com\nATTENDEE:urn:room:4\nATTENDEE:MAILTO:Ben@example.com\n";

struct MeetingBriefingTest : Scheduling
{
    static inline ScriptedKeyWatcher* keys = nullptr;

    static void SetUpTestSuite()
    {
        Scheduling::SetUpTestSuite();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
    }

    MeetingBriefingTest()
    {
        settings.meetingPrepEnabled.set(true);
        mail.deliver("ann@example.com", "Budget");
        mail.deliver("ben@example.com", "Hiring");
        mail.deliver("eve@example.com", "Private");
    }

    /// `start` and `end` are minutes after 9:00.
    void addMeeting(const QByteArray& title, int start, int end, const QByteArray& more = "DESCRIPTION:Agenda\n")
    {
        const auto time = [&](int minutes) {
            return morning.addSecs(minutes * 60).toUTC().toString(u"yyyyMMdd'T'HHmmss'Z'").toUtf8();
        };
        writeFile(calendarFolder + u"/Work/%1.ics"_s.arg(QLatin1String(title)),
                  "BEGIN:VCALENDAR\nBEGIN:VEVENT\nSUMMARY:" + title + "\nDTSTART:" + time(start) +
                      "\nDTEND:" + time(end) + '\n' + more + "END:VEVENT\nEND:VCALENDAR\n");
    }

    /// The notifications since the last call, without the ending that they all share.
    std::vector<std::string> announced()
    {
        std::vector<std::string> bodies;
        for (auto notification : std::exchange(notifier->shown, {}))
            bodies.push_back(notification.body.remove(u" — Your briefing is ready"_s).toStdString());
        return bodies;
    }

    std::string lastAnswer() const { return chat.conversation().messages.last().content.toStdString(); }
};
} // namespace

TEST_F(MeetingBriefingTest, PreparesOneBriefingTenMinutesAhead)
{
    addMeeting("Plan", 30, 60, "UID:1\nLOCATION:Room 4\nDESCRIPTION:Decide\n" + annAndBen);
    modelAnswers(u"<think>Hm</think>The agenda"_s);
    await(coordinator.propose({.provider = ActionProviderType::email, .actionType = ActionType::read}));
    at(19);
    EXPECT_EQ(notifier->doNotDisturbChecks, 0);
    for (const int minute : {21, 22, 30, 45, 61})
        at(minute);

    const std::string time = "Jan 15, 2031, " + QLocale().toString(QTime(9, 30), QLocale::ShortFormat).toStdString();
    ASSERT_EQ(prompts().size(), 1);
    const std::string prompt = prompts()[0].toStdString();
    EXPECT_THAT(prompt.substr(730),
                StartsWith("Plan at " + time + " with ann@example.com, Ben@example.com\n\n## Meeting Details\n" +
                           "**Title:** Plan\n**Time:** " + time +
                           "\n**Location:** Room 4\n**Attendees:** ann@example.com, Ben@example.com\n"
                           "**Notes:** Decide\n\n## Recent Email Threads\n\n### Emails with ann@example.com\n"));
    EXPECT_THAT(prompt, AllOf(HasSubstr("Budget"), HasSubstr("Hiring"), Not(HasSubstr("Private"))));
    ASSERT_EQ(chat.conversation().messages.size(), 2);
    EXPECT_EQ(chat.conversation().messages[0].content.toStdString(), "Meeting Prep: Plan — " + time);
    EXPECT_EQ(lastAnswer(), "The agenda");
    EXPECT_EQ(notifier->shown.value(0).title, u"Meeting Prep Ready"_s);
    EXPECT_THAT(announced(), ElementsAre("Meeting in 9 minutes: Plan"));

    EXPECT_TRUE(history.records().isEmpty());
    EXPECT_EQ(await(audit.loadAll()).size(), 1);
}

TEST_F(MeetingBriefingTest, CatchesUpAfterDoNotDisturb)
{
    addMeeting("Short", 5, 15);
    addMeeting("Long", 5, 60, annAndBen);
    modelAnswers(u"The agenda"_s);
    notifier->isDoNotDisturbSet = true;
    at(0);
    at(10);
    EXPECT_THAT(prompts(), IsEmpty());
    notifier->isDoNotDisturbSet = false;
    at(20);
    at(21);
    EXPECT_EQ(prompts().size(), 1);
    EXPECT_EQ(chat.conversation().messages.size(), 2);
    EXPECT_THAT(announced(), ElementsAre("Meeting now: Long"));
}

TEST_F(MeetingBriefingTest, WaitsUntilTheUserStopsTyping)
{
    int windows = 0;
    QObject::connect(&chat, &ChatController::windowRequestedWithoutFocus, [&] { ++windows; });
    addMeeting("First", 5, 60);
    modelAnswers(u"The agenda"_s);
    keys->lastTypedTime = std::chrono::steady_clock::now();
    at(0);
    EXPECT_EQ(windows, 0);
    EXPECT_EQ(announced().size(), 1);
    keys->lastTypedTime = {};
    EXPECT_TRUE(waitUntil([&] { return windows == 1; }));
}

TEST_F(MeetingBriefingTest, ShowsEachBriefingOnceAtTheConfiguredTime)
{
    settings.meetingPrepMinutesBefore.set(30);
    addMeeting("Series", 29, 89, "DESCRIPTION:Agenda\nUID:1\nRRULE:FREQ=HOURLY;COUNT=2\n");
    addMeeting("Night", 890, 960);
    addMeeting("Backwards", 200, 100);
    addMeeting("Flood", 300, 360, "DESCRIPTION:Agenda\nUID:2\nRRULE:FREQ=MINUTELY;COUNT=20\n");
    for (const int minute : {0, 1, 60, 61, 199, 200, 280, 281, 290, 880, 901})
        at(minute);
    settings.automationEnabled.set(false);
    settings.automationEnabled.set(true);
    at(902);
    EXPECT_THAT(announced(), ElementsAre("Meeting in 29 minutes: Series", "Meeting in 29 minutes: Series",
                                         "Meeting in 1 minute: Backwards", "Meeting in 20 minutes: Flood",
                                         "Meeting in 10 minutes: Night"));

    scheduler.setActive(AutomationTrigger::calendarPrep().id, false);
    scheduler.addTrigger({.triggerType = EventTrigger(CalendarReminder{5})});
    addMeeting("Own minutes", 1000, 1010);
    at(990);
    at(996);
    EXPECT_THAT(announced(), ElementsAre("Meeting in 4 minutes: Own minutes"));
}

TEST_F(MeetingBriefingTest, HonorsOnlyBlockingPolicies)
{
    addMeeting("Plan", 5, 60, annAndBen);
    addMailPolicy(ActionType::read, ApprovalMode::confirm);
    ActionPolicy blocking{.provider = ActionProviderType::calendar,
                          .allowedActions = {ActionType::read},
                          .approvalMode = ApprovalMode::block,
                          .priority = 0};
    policies.save(blocking);
    at(0);
    EXPECT_THAT(announced(), IsEmpty());

    blocking.provider = ActionProviderType::email;
    blocking.scopeContacts = {u"ann@example.com"_s};
    policies.save(blocking);
    at(1);
    ASSERT_EQ(prompts().size(), 1);
    EXPECT_THAT(prompts()[0].toStdString(), AllOf(HasSubstr("Hiring"), Not(HasSubstr("Emails with ann"))));
}

TEST_F(MeetingBriefingTest, ShowsRawDataWhenTheModelFails)
{
    modelAnswers(u"<think>Only this</think>"_s);
    model.on("/api/generate"); // never answers
    const auto briefing = [](std::chrono::milliseconds limit) {
        return await(MeetingPrepService::generateBriefing({}, u"Data"_s, limit, {})).toStdString();
    };
    const char* raw = "# Meeting Briefing: Untitled Meeting\n\n*AI analysis unavailable — showing raw data:*\n\nData";
    EXPECT_EQ(briefing(1h), raw);
    EXPECT_EQ(briefing(1ms), raw);

    Settings::shared().aiProvider.set(int(AIProvider::anthropic)); // there's no API key
    ASSERT_TRUE(waitUntil([] { return !CurrentAIService::shared().isAvailable(); }));
    EXPECT_EQ(briefing(1h), "Data");
}

TEST_F(MeetingBriefingTest, HandlesHugeAndSimultaneousMeetings)
{
    QByteArray crowd = "DESCRIPTION:" + QByteArray("word ").repeated(200'000) + '\n';
    for (int number = 1; number <= 300; ++number)
        crowd += "ATTENDEE:mailto:p" + QByteArray::number(number) + "@example.com\n";
    for (const char* title : {"A", "B", "C", "D", "E"})
        addMeeting(title, 5, 60, crowd);
    at(0);
    EXPECT_EQ(announced().size(), 5);
    EXPECT_EQ(chat.conversation().messages.size(), 10);
    EXPECT_LT(lastAnswer().size(), 20'000);
    EXPECT_THAT(lastAnswer(),
                AllOf(HasSubstr("p300@"), HasSubstr("Emails with p5@"), Not(HasSubstr("Emails with p6@"))));

    QDir(calendarFolder).removeRecursively();
    at(1);
    QDir(mail.inbox()).removeRecursively();
    addMeeting("A", 5, 60);
    addMeeting("F", 5, 60, annAndBen);
    at(2);
    EXPECT_THAT(announced(), ElementsAre("Meeting in 3 minutes: F"));
    EXPECT_THAT(lastAnswer(), EndsWith("**Attendees:** ann@example.com, Ben@example.com\n"));
}

TEST_F(MeetingBriefingTest, DiscardsBriefingsThatAreTooLate)
{
    const auto briefedWhen = [&](int begun, const std::function<void()>& meanwhile) {
        addMeeting("Plan", begun + 5, begun + 30);
        HttpServer::Answer& answer = model.on("/api/generate");
        const qsizetype before = prompts().size();
        Task<> briefing = beginAt(begun);
        EXPECT_TRUE(waitUntil([&] { return prompts().size() > before; }));
        meanwhile();
        answer.send(R"({"response": "The agenda", "done": true})").finish();
        await(std::move(briefing));
        return announced();
    };
    EXPECT_THAT(briefedWhen(0, [&] { at(6); }), ElementsAre("Meeting now: Plan"));
    EXPECT_THAT(briefedWhen(100, [&] { at(131); }), IsEmpty());
    EXPECT_THAT(briefedWhen(200, [&] { scheduler.shutDown(); }), IsEmpty());
    EXPECT_EQ(chat.conversation().messages.size(), 2);
}
