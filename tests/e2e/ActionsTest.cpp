/*
 * Runs the real program against a local model server, a mail folder and a sound server, and works
 * it as a user would, with key chords, typed commands, played recordings and clicks. The fixture
 * sets up the model's answers, the settings and an appointment first and starts the program last,
 * so that it finds them all in place. The tests wait for a window title or a visible text between
 * steps, because xdotool sends its keys to whatever window is active. Results that the screen
 * doesn't show are checked through the requests to the model, the sent mail and the row counts of
 * the program's databases.
 */
#include "base/Json.h"
#include "base/process/Process.h"
#include "e2e/User.h"
#include "platform/Calendar.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/MailFolder.h"
#include "support/SoundServer.h"

#include <csignal>

using namespace Qt::StringLiterals;

namespace {
// Tells only about the moment of the call, so callers that expect a change wrap it in waitUntil.
// It compares just the beginning because the title is followed by a line break in the output.
bool isActive(const QString& title)
{
    return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title);
}

// Asks the sound server which programs have a recording stream open, which also works when no
// window shows it.
bool isRecording()
{
    return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
}

// The table's name is joined to the query because SQL can't bind a name as a parameter, so it has
// to come from the test itself. An empty table still gives one row, with 0 in it.
qsizetype rowsIn(const QString& file, const QString& table)
{
    SqliteDatabase database(file);
    SqliteStatement select(database, u"SELECT count(*) FROM "_s + table);
    return select.next() ? select.text(0).toInt() : 0;
}

/// The program with a microphone, a model, and one appointment.
struct ActionsTest : testing::Test
{
    SoundServer sound; // the program finds these two through the environment, so they come first
    MailFolder mail;
    HttpServer model;
    Program quorin;
    User user{quorin};
    // Needs the home folder of quorin, so it has to be declared after it.
    const QString data = quorin.home() + u"/.local/share/Quorin"_s;

    // Gives the same reply to requests for a text, unless a test has registered an answer of its
    // own before calling this. Call it once the test's mail and answers are ready, because it ends
    // by starting the program.
    void start(const QString& reply, QJsonObject settings = {})
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, reply}, {u"done"_s, true}}));
        settings.insert(u"useEnglishSpeechRecognition", true);
        quorin.useOllama(model.url(), settings);
        // Noon in two days lies within "3 days" but outside "1 day", so the tests can tell from
        // the appointment whether the number of days was understood.
        const QDateTime later(QDate::currentDate().addDays(2), QTime(12, 0));
        await(Calendar::inFolder(quorin.home() + u"/.calendars"_s)
                  ->add({.title = u"Dentist"_s, .start = later, .end = later.addSecs(3600)}, {}));
        quorin.start();
    }

    qsizetype auditRows() const { return rowsIn(data + u"/action_audit.db"_s, u"audit_entries"_s); }

    // The chord is released before the wait, so that the modifiers don't change the typed letters.
    // A text that ends with \r is also submitted. A failed assertion only leaves this method,
    // which is why callers wrap it in ASSERT_NO_FATAL_FAILURE.
    static void typeCommand(const QString& text)
    {
        Fingers fingers;
        fingers.press({"Control_R", "Control_L"});
        fingers.release();
        ASSERT_TRUE(waitUntil([] { return isActive(u"Type a Command"_s); }));
        output(u"xdotool"_s, {u"type"_s, text});
    }

    /// Waits until the chat has the keyboard.
    void dictate(const QString& recording)
    {
        // The keys stay down until the recording has been played, and it's played only once the
        // microphone is in use. Otherwise its first words would be lost.
        Fingers fingers;
        fingers.press({"Control_R", "Shift_L"});
        ASSERT_TRUE(waitUntil(isRecording));
        await(sound.play(recording));
        fingers.release();
        // The pauses leave the processor to the speech engine.
        ASSERT_TRUE(waitUntil([] { return await(sleepFor(250ms)) && isActive(u"Quorin Chat"_s); }))
            << "last asked of the model: " << model.requests().back().body.right(300).constData();
    }
};
} // namespace

// Follows a new user from the first requests, through the setup, to approved calendar and email
// actions. The steps build on each other: the number of audit rows at the end depends on each
// action before it.
TEST_F(ActionsTest, RunsApprovedActionsAfterSetup)
{
    mail.deliver("Ann <ann@example.com>", "Lunch on Friday");
    start(u"Paris."_s, {{u"mailFolder"_s, mail.inbox()}});
    ASSERT_TRUE(user.openSettings(u"Automation"_s)); // now it's listening for chords
    const QStringList requests{u"check my email"_s, u"remind me tomorrow at ten to call Ann"_s};
    // Neither later request contains this text: "remind me tomorrow at ten to call Ann" has other
    // words between "remind me" and "to call Ann". A search of the request bodies can therefore
    // tell them apart.
    const QByteArray declined = "remind me to call Ann";
    ASSERT_NO_FATAL_FAILURE(typeCommand(QString::fromLatin1(declined) + u'\r'));
    ASSERT_TRUE(user.click(u"OK"_s));
    // Both are typed before automation is enabled and aren't typed again, so they can reach the
    // model later only if the program keeps them during the setup.
    for (const QString& typed : requests) {
        ASSERT_NO_FATAL_FAILURE(typeCommand(typed + u'\r'));
        ASSERT_TRUE(user.sees(u"Give it access to your email"_s));
    }
    for (const QString& button : u"Setup Wizard,Get Started,Next"_s.split(u','))
        ASSERT_TRUE(user.click(button));
    // Waits for the heading of each page, because the button has the same name on both and an
    // early click could press the one on the page before.
    for (const QString& step : {u"How much control"_s, u"Who can Quorin"_s}) {
        ASSERT_TRUE(user.sees(step));
        ASSERT_TRUE(user.click(u"Next"_s));
    }
    ASSERT_TRUE(user.click(u"Enable Automation"_s));
    ASSERT_TRUE(user.sees(u"Active: Setup — Calendar"_s));
    for (const QString& typed : requests) {
        const auto holds = [&](const HttpServer::Request& request) { return request.body.contains(typed.toUtf8()); };
        EXPECT_TRUE(waitUntil([&] { return std::ranges::any_of(model.requests(), holds); }))
            << typed.toStdString() << " wasn't carried out";
    }
    for (const HttpServer::Request& request : model.requests())
        EXPECT_FALSE(request.body.contains(declined)) << "the user has already asked again in other words";

    ASSERT_NO_FATAL_FAILURE(dictate(u"tests/e2e/question.raw"_s)); // "What is the capital of France?", at 16 kHz
    // This word comes from the recording and not from a typed text, so finding it shows that the
    // speech was recognized and sent.
    const auto isQuestion = [](const HttpServer::Request& request) { return request.body.contains("capital"); };
    ASSERT_TRUE(waitUntil([&] { return std::ranges::any_of(model.requests(), isQuestion); }));
    ASSERT_TRUE(user.sees(u"Paris."_s));

    // The second Enter is meant for the chat, which must keep the keyboard.
    output(u"xdotool"_s, {u"type"_s, u"show my schedule for 3 days\r"_s});
    ASSERT_TRUE(user.sees(u"Calendar — Read"_s));
    // The approval is on the screen by now, but the chat still has the keyboard, so this key
    // mustn't approve anything. That takes the click below.
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(isActive(u"Quorin Chat"_s));
    ASSERT_TRUE(user.click(u"Approve"_s));
    EXPECT_TRUE(user.sees(u"Dentist"_s));
    EXPECT_EQ(auditRows(), 1);

    // Types a request into the chat and waits for the approval it leads to. The wait for the chat
    // comes first because an approval or another window may still have the keyboard from the step
    // before.
    const auto command = [&](const QString& text, const QString& question = u"Calendar — Read"_s) {
        ASSERT_TRUE(waitUntil([] { return isActive(u"Quorin Chat"_s); }));
        output(u"xdotool"_s, {u"type"_s, text + u'\r'});
        ASSERT_TRUE(user.sees(question));
    };
    ASSERT_NO_FATAL_FAILURE(command(u"check my calendar for 1 day"_s));
    // The click on a label moves the keyboard to the approval, so that Return now approves it,
    // unlike above. One day doesn't reach the appointment, hence the empty result.
    ASSERT_TRUE(user.click(u"Days:"_s));
    ASSERT_TRUE(waitUntil([] { return isActive(u"Approve Action"_s); }));
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(user.sees(u"No events found"_s));

    ASSERT_NO_FATAL_FAILURE(command(u"check my email"_s, u"Email — Read"_s));
    ASSERT_TRUE(user.click(u"Approve"_s));
    ASSERT_TRUE(user.sees(u"Lunch on Friday"_s));
    // Arrives after the list was shown. "Email 1" has to remain the one the user saw there, so the
    // reply must go to Ann and not to the newer sender.
    mail.deliver("Eve <eve@example.com>", "Came later");
    ASSERT_NO_FATAL_FAILURE(command(u"reply to email 1 saying gladly"_s, u"Email — Reply"_s));
    ASSERT_TRUE(user.click(u"Approve"_s));
    ASSERT_TRUE(user.sees(u"Reply sent."_s));
    EXPECT_TRUE(mail.sent().starts_with("-i -t\nTo: Ann <ann@example.com>\n")) << mail.sent();

    ASSERT_TRUE(user.click(u"New Chat"_s));
    // Leaves this approval unanswered, so that the program has to quit while one is pending.
    ASSERT_NO_FATAL_FAILURE(command(u"check calendar"_s));
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    // Four approved actions, which are two calendar reads, an email read and a reply, and the read
    // that was still waiting at the end. The rows are counted after the program has ended, when it
    // can't write any more.
    EXPECT_EQ(auditRows(), 5);
}

// The first request for a text stays open until the test sends its answer, which leaves time to
// close the chat in between.
TEST_F(ActionsTest, ReopensTheChatIfNotificationsAreUnavailable)
{
    HttpServer::Answer& answer = model.on("/api/generate"); // the next requests are for a title
    start(u"Ann"_s, {{u"automationEnabled"_s, true}, {u"automationCalendarEnabled"_s, true}});
    ASSERT_TRUE(user.openSettings(u"Automation"_s)); // now it's listening for chords
    ASSERT_NO_FATAL_FAILURE(typeCommand(u"remind me tomorrow to call Ann\r"_s));
    ASSERT_TRUE(waitUntil([] { return isActive(u"Quorin Chat"_s); }));
    output(u"xdotool"_s, {u"key"_s, u"alt+F4"_s});
    // The answer may go out only after the window is gone. Sent earlier, it could appear in the
    // old chat and the test would show nothing about reopening.
    ASSERT_TRUE(waitUntil([] { return !isActive(u"Quorin Chat"_s); }));
    answer.send(Json::compact(QJsonObject{{u"response"_s, u"At what time?"_s}, {u"done"_s, true}}));
    answer.finish();
    EXPECT_TRUE(user.sees(u"At what time?"_s));
}

// Email is enabled here, but the settings name no mail folder. The program has to say so, and
// choosing plain text instead mustn't bring up the chat.
TEST_F(ActionsTest, ReportsMissingEmailBeforeAskingAModel)
{
    start(u"Paris."_s, {{u"automationEnabled"_s, true}, {u"automationEmailEnabled"_s, true}});
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s)); // now it's listening for chords
    ASSERT_NO_FATAL_FAILURE(typeCommand(u"check my email\r"_s));
    EXPECT_TRUE(user.sees(u"can't find any email"_s));
    EXPECT_TRUE(user.click(u"Write It as Text"_s));
    EXPECT_FALSE(isActive(u"Quorin Chat"_s));
}

TEST_F(ActionsTest, EnforcesPoliciesOnDictatedRequests)
{
    // The model's reply names a calendar read, so that a dictated request becomes an action that
    // the policies apply to.
    start(uR"({"provider": "calendar", "actionType": "read"})"_s,
          {{u"automationEnabled"_s, true}, {u"automationCalendarEnabled"_s, true}});
    // Opens the manager anew and clicks the names in order. They're separated by commas, so a name
    // can't contain one itself.
    const auto inManager = [&](const QString& clicks) {
        ASSERT_TRUE(user.openSettings(u"Automation"_s));
        ASSERT_TRUE(user.click(u"Manage Policies"_s));
        ASSERT_TRUE(waitUntil([] { return isActive(u"Policy Manager"_s); }));
        for (const QString& name : clicks.split(u','))
            ASSERT_TRUE(user.click(name));
    };
    const QString request = u"tests/e2e/schedule.raw"_s; // "Show my schedule for this week."

    // Uses the keyboard, because Qt doesn't list a menu's items for screen readers.
    ASSERT_NO_FATAL_FAILURE(inManager(u"Templates"_s));
    // Four steps down choose Read Only, and five choose Block All. Each wait for a new entry makes
    // sure that the menu has done its work before the next click.
    output(u"xdotool"_s, u"key Down Down Down Down Return"_s.split(u' '));
    ASSERT_TRUE(user.sees(u"Read Only — MCP Server"_s));
    ASSERT_TRUE(user.click(u"Templates"_s));
    output(u"xdotool"_s, u"key Down Down Down Down Down Return"_s.split(u' '));
    ASSERT_TRUE(user.sees(u"Block All — MCP Server"_s));
    // The second template adds its policies to those of the first, which is why Read Only can
    // still be found at the end.
    EXPECT_EQ(rowsIn(data + u"/action_policies.db"_s, u"action_policies"_s), 8);
    ASSERT_NO_FATAL_FAILURE(dictate(request));
    ASSERT_TRUE(user.sees(u"Action blocked by policy."_s));
    // The first click turns off the blocking policy for the calendar. The same recording must then
    // get through, and without a click on Approve, as no approval is expected below.
    ASSERT_NO_FATAL_FAILURE(inManager(u"Active: Block All — Calendar (checked),Audit Log,Block All — Calendar"_s));

    ASSERT_NO_FATAL_FAILURE(dictate(request));
    ASSERT_TRUE(user.sees(u"Dentist"_s));
    ASSERT_NO_FATAL_FAILURE(inManager(u"Read Only — Calendar"_s));
}
