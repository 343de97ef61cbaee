/*
 * Runs the email, calendar, and briefing workflows from the user's command to their effects. A
 * scripted model answers over HTTP, mail arrives in a folder, and commands are typed as real keys.
 * Each test prepares its mail or meetings, then calls start(), which queues the model's replies,
 * writes the settings and policies, and launches the program. The results are read from the
 * windows, and also from the audit database, the calendar folder, or the record of sent and opened
 * mail.
 */
#include "actions/policy/ActionPolicyStore.h"
#include "base/Json.h"
#include "e2e/User.h"
#include "platform/Calendar.h"
#include "platform/linux/secrets/SecretFile.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/MailFolder.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace testing;

namespace {
/// The program with email, a calendar, a model, and policies that allow everything.
struct WorkflowsTest : Test
{
    MailFolder mail; // the program finds its tools through the environment, so it comes first
    HttpServer model;
    Program quorin;
    User user{quorin};
    // Initialized from `quorin`, so it has to be declared after it.
    const QString data = quorin.home() + u"/.local/share/Quorin"_s;

    // Everything the program reads at its launch is written first. The replies are queued in the
    // order in which the test expects the model to be asked.
    void start(const QStringList& replies)
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        for (const QString& reply : replies)
            model.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, reply}, {u"done"_s, true}}));
        quorin.useOllama(model.url(), {{u"automationEnabled"_s, true},
                                       {u"automationEmailEnabled"_s, true},
                                       {u"automationCalendarEnabled"_s, true},
                                       {u"mailFolder"_s, mail.inbox()}});
        allowEverything();
        quorin.start();
        ASSERT_TRUE(model.waitForRequests(1)); // it asks for the model once it's running
    }

    // Saves the policies from this process, before the program runs. The policy store leaves its
    // keys in the scripted secret store, and these are copied to the program's secrets.json.
    // Without the same keys, the program couldn't make use of what was saved here.
    void allowEverything() const
    {
        ScriptedSecretStore keys;
        KeychainManager keychain(keys);
        ActionPolicyStore policies(data, keychain);
        ASSERT_TRUE(waitUntil([&] { return policies.isLoaded(); }));
        for (const auto provider : {ActionProviderType::email, ActionProviderType::calendar})
            policies.save(
                {.provider = provider, .allowedActions = allActionTypes(), .approvalMode = ApprovalMode::automatic});
        for (const auto& [account, key] : keys.secrets.asKeyValueRange())
            ASSERT_TRUE(SecretFile(data + u"/secrets.json"_s).write(account, key));
    }

    // xdotool types into whichever window has the keyboard, so this waits for the right title
    // first. The added `\r` is the Enter key that submits the line.
    static void typeInto(const QString& title, const QString& line)
    {
        ASSERT_TRUE(waitUntil(
            [&] { return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title); }));
        output(u"xdotool"_s, {u"type"_s, line + u'\r'});
    }

    static void command(const QString& line)
    {
        Fingers fingers;
        fingers.press({"Control_R", "Control_L"});
        // If the keys were still held, the letters of the command would arrive as Ctrl shortcuts.
        fingers.release();
        typeInto(u"Type a Command"_s, line);
    }

    // Queries again on each try, since the program writes the rows in its own time. The count has
    // to match exactly, so a surplus row makes this fail, too.
    bool hasAuditRows(int count) const
    {
        return waitUntil([&] {
            SqliteDatabase database(data + u"/action_audit.db"_s);
            SqliteStatement select(database, u"SELECT count(*) FROM audit_entries"_s);
            return select.next() && select.text(0).toInt() == count;
        });
    }
};
} // namespace

TEST_F(WorkflowsTest, TurnsInvitationsIntoEventsAndDrafts)
{
    mail.deliver(readFile(u"tests/workflows/mails/zoom.eml"_s));
    mail.deliver("ben@example.com", "Lunch");
    mail.deliver("cem@example.com", "Invoice");
    QProcessEnvironment zoneOfInvitation;
    // The date in the model's reply has no zone, so the result depends on the program's local
    // time. This fixes it, wherever the test runs.
    zoneOfInvitation.insert(u"TZ"_s, u"Europe/Berlin"_s);
    quorin.addToEnvironment(zoneOfInvitation);
    // The first reply turns the command into an action, and the second one supplies the date of
    // the meeting.
    ASSERT_NO_FATAL_FAILURE(
        start({uR"({"provider": "email", "actionType": "read"})"_s, uR"({"dateTime": "2031-01-15T15:00:00"})"_s}));
    ASSERT_NO_FATAL_FAILURE(command(u"check my email"_s));
    ASSERT_TRUE(user.sees(u"Meeting detected in email from ann@example.com"_s));

    // Seeing this sender's new subject proves that the second check has finished, before Start is
    // clicked.
    mail.deliver("eve@example.com", "Came later");
    ASSERT_NO_FATAL_FAILURE(typeInto(u"Quorin Chat"_s, u"check my email"_s));
    ASSERT_TRUE(user.sees(u"Came later"_s));
    ASSERT_TRUE(user.click(u"Start"_s));
    ASSERT_TRUE(hasAuditRows(4));
    ASSERT_TRUE(waitUntil([&] { return !mail.opened().empty(); }));
    EXPECT_THAT(mail.opened(), StartsWith("mailto:ann@example.com?"));

    const auto calendar = Calendar::inFolder(quorin.home() + u"/.calendars"_s);
    // The reply says 15:00. In January, Berlin is one hour ahead of UTC, so the event has to begin
    // at 14:00 UTC.
    const QDateTime begin(QDate(2031, 1, 15), QTime(14, 0), Qt::UTC);
    const QList<CalendarEvent> events = await(calendar->events(begin.addDays(-1), begin.addDays(1), {})).events;
    ASSERT_EQ(events.size(), 1);
    EXPECT_EQ(events[0].start, begin);
    EXPECT_EQ(events[0].end, begin.addSecs(3600));
    EXPECT_EQ(events[0].location, u"https://us02web.zoom.us/j/81234567890?pwd=aB3dE5fG7hJ9.1"_s);

    // The invitation that was already handled comes first in the list and has the same text, so it would be found
    // first.
    QFile::rename(mail.deliver(readFile(u"tests/workflows/mails/zoom.eml"_s)), mail.inbox() + u"/new/1.M1P1.host"_s);
    ASSERT_NO_FATAL_FAILURE(typeInto(u"Quorin Chat"_s, u"check my email"_s));
    EXPECT_TRUE(user.sees(u"Meeting detected in email from ann@example.com"_s));

    // Without an option, kill sends SIGTERM. Exit code 0 therefore requires that the program
    // handles the signal and shuts down in an orderly way.
    output(u"kill"_s, {QString::number(quorin.processId())}); // while that window is open
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    // One more than the four rows from before, since the mail was checked once more.
    EXPECT_TRUE(hasAuditRows(5));
}

TEST_F(WorkflowsTest, TriageSendsApprovedRepliesOnce)
{
    mail.deliver("Ben <ben@example.com>", "Lunch");
    mail.deliver("Ann <ann@example.com>", "Server down");
    // The newest email has number 1: Ann's was delivered last, so the urgent reply belongs to her,
    // and number 2 is Ben's.
    ASSERT_NO_FATAL_FAILURE(
        start({uR"([{"number": 1, "group": "urgent", "summary": "Ann needs help.", "reply": "On it."},
                                        {"number": 2, "group": "reply", "summary": "Ben is hungry.", "reply": "Gladly."}])"_s}));
    ASSERT_NO_FATAL_FAILURE(command(u"triage my inbox"_s));
    ASSERT_TRUE(user.sees(u"Ann needs help."_s));
    ASSERT_TRUE(user.click(u"Approve & Send"_s));
    ASSERT_TRUE(user.sees(u"Sent"_s));
    ASSERT_TRUE(user.click(u"Needs Reply (1)"_s));
    ASSERT_TRUE(user.sees(u"Ben is hungry."_s));
    // Ben's reply is skipped, so Ann's is the only approved one, and it has been sent already.
    // Sending all approved replies, even twice, must not send anything more. The last click
    // returns to Ann's group to look at her email's state.
    for (const QString& name : {u"Skip"_s, u"Send All Approved"_s, u"Send All Approved"_s, u"Urgent (1)"_s})
        ASSERT_TRUE(user.click(name));
    ASSERT_TRUE(user.sees(u"Needs Reply (0)"_s));
    ASSERT_TRUE(user.sees(u"Sent"_s)); // if the reply were sent twice, this would first be "On its way…" again

    EXPECT_TRUE(hasAuditRows(2));
    EXPECT_EQ(QByteArray::fromStdString(mail.sent()).count("-i -t\n"), 1);
    EXPECT_THAT(mail.sent(), AllOf(HasSubstr("To: Ann <ann@example.com>\n"), HasSubstr("On it.")));
    // Marking the answered email has moved it to another folder.
    EXPECT_EQ(QDir(mail.inbox() + u"/new"_s).entryList(QDir::Files).size(), 1);
}

TEST_F(WorkflowsTest, ShowsBriefingsWithoutStealingFocus)
{
    // The program reads the same folder, so meetings added here appear in its calendar.
    const auto calendar = Calendar::inFolder(quorin.home() + u"/.calendars"_s);
    const auto meeting = [&](const QString& title) {
        // Nine minutes from now, so the meeting is about to begin when the program looks for it.
        const QDateTime begin = QDateTime::currentDateTime().addSecs(9 * 60);
        await(calendar->add({.title = title, .start = begin, .end = begin.addSecs(3600), .notes = u"Agenda"_s}, {}));
    };
    const auto activeWindow = [] { return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}); };
    // The property lists the windows from bottom to top, so the text after the last space is the
    // ID of the topmost one: `… 0x1, 0x2` gives `0x2`.
    const auto isChatOnTop = [] {
        const QString stack = output(u"xprop"_s, {u"-root"_s, u"_NET_CLIENT_LIST_STACKING"_s});
        return output(u"xdotool"_s, {u"getwindowname"_s, stack.section(u' ', -1)}).startsWith(u"Quorin Chat");
    };
    meeting(u"Budget"_s);
    ASSERT_NO_FATAL_FAILURE(start({u"Decide the budget."_s, u"Choose a candidate."_s}));
    ASSERT_TRUE(user.openSettings(u"Automation"_s));
    for (const QString& name : {u"Manage Policies"_s, u"Workflows"_s, u"Meeting Prep Briefings"_s})
        ASSERT_TRUE(user.click(name));
    ASSERT_TRUE(user.sees(u"Decide the budget."_s));
    // Being on top and having the keyboard are separate: the chat has to be raised while the
    // Policy Manager stays active.
    EXPECT_TRUE(waitUntil(isChatOnTop));
    EXPECT_EQ(activeWindow(), u"Policy Manager"_s);

    // If the user has minimized the chat, it's shown again, too.
    output(u"xdotool"_s, {u"search"_s, u"--name"_s, u"^Quorin Chat"_s, u"windowminimize"_s, u"--sync"_s});
    // Turns the switch off, so that the second meeting can be added before it's turned on again.
    // The new briefing is then recognized by the second reply.
    ASSERT_TRUE(user.click(u"Meeting Prep Briefings"_s));
    meeting(u"Hiring"_s);
    ASSERT_TRUE(user.click(u"Meeting Prep Briefings"_s));
    ASSERT_TRUE(user.sees(u"Choose a candidate."_s));
    EXPECT_TRUE(waitUntil(isChatOnTop));
    EXPECT_EQ(activeWindow(), u"Policy Manager"_s);
}
