#include "base/Files.h"
#include "base/Json.h"
#include "base/Process.h"
#include "config/AIProvider.h"
#include "e2e/User.h"
#include "platform/Calendar.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/SoundServer.h"

#include <csignal>

using namespace Qt::StringLiterals;

namespace {
bool isActive(const QString& title)
{
    return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title);
}

bool isRecording()
{
    return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
}

qsizetype auditRows(const QString& folder)
{
    SqliteDatabase database(folder + u"/action_audit.db"_s);
    SqliteStatement select(database, u"SELECT count(*) FROM audit_entries"_s);
    return select.next() ? select.text(0).toInt() : 0;
}
} // namespace

TEST(ActionsTest, FromTheWizardToTheScheduleInTheChat)
{
    SoundServer sound; // the program finds it through the environment, so it comes first
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
    model.answer("/api/generate", R"({"response": "Paris.", "done": true})");
    Program quorin;
    User user{quorin};
    const QString data = quorin.home() + u"/.local/share/Quorin"_s;
    writeFile(data + u"/settings.json"_s, Json::compact(QJsonObject{{u"hasShownSettingsOnFirstLaunch"_s, true},
                                                                    {u"aiProvider"_s, int(AIProvider::ollama)},
                                                                    {u"ollamaBaseURL"_s, model.url()},
                                                                    {u"useEnglishSpeechRecognition"_s, true}}));
    const QDateTime later(QDate::currentDate().addDays(2), QTime(12, 0));
    await(Calendar::inFolder(quorin.home() + u"/.calendars"_s)
              ->add({.title = u"Dentist"_s, .start = later, .end = later.addSecs(3600)}, {}));
    quorin.start();

    ASSERT_TRUE(user.openSettings(u"Automation"_s));
    for (const QString& button : u"Setup Wizard,Get Started,Calendar,Next"_s.split(u','))
        ASSERT_TRUE(user.click(button));
    for (const QString& step : {u"How much control"_s, u"Who can Quorin"_s}) {
        ASSERT_TRUE(user.sees(step));
        ASSERT_TRUE(user.click(u"Next"_s));
    }
    ASSERT_TRUE(user.click(u"Enable Automation"_s));

    Fingers fingers;
    fingers.press({"Control_R", "Shift_L"});
    ASSERT_TRUE(waitUntil(isRecording));
    await(sound.play(u"tests/e2e/question.raw"_s)); // "What is the capital of France?", at 16 kHz
    fingers.release();
    // The speech engine takes long to load under the sanitizers.
    for (const QDeadlineTimer limit(80s); !isActive(u"Quorin Chat"_s) && !limit.hasExpired();)
        await(sleepFor(100ms));
    ASSERT_TRUE(user.sees(u"Paris."_s));

    // The second Return is meant for the chat, which keeps the keyboard.
    output(u"xdotool"_s, {u"type"_s, u"show my schedule for 3 days\r"_s});
    ASSERT_TRUE(user.sees(u"Calendar — Read"_s));
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(isActive(u"Quorin Chat"_s));
    ASSERT_TRUE(user.click(u"Approve"_s));
    EXPECT_TRUE(user.sees(u"Dentist"_s));
    EXPECT_EQ(auditRows(data), 1);

    const auto command = [&](const QString& text) {
        ASSERT_TRUE(waitUntil([] { return isActive(u"Quorin Chat"_s); }));
        output(u"xdotool"_s, {u"type"_s, text + u'\r'});
        ASSERT_TRUE(user.sees(u"Calendar — Read"_s));
    };
    ASSERT_NO_FATAL_FAILURE(command(u"check my calendar for 1 day"_s));
    ASSERT_TRUE(user.click(u"Days:"_s));
    ASSERT_TRUE(waitUntil([] { return isActive(u"Approve Action"_s); }));
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(user.sees(u"No events found"_s));

    ASSERT_NO_FATAL_FAILURE(command(u"check my calendar"_s));
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_EQ(auditRows(data), 3);
}
