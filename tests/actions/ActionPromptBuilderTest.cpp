/*
 * Checks the text exchange with the model in both directions: the system prompt built from the
 * enabled providers, and the answers from which requests are parsed and action blocks are
 * stripped. It also covers commands so plain that they become requests without a model. The tests
 * change Settings::shared(), a single object for the whole process, so a switch set in one test
 * stays set for those that run after it.
 */
#include "actions/ActionPromptBuilder.h"

#include "actions/ActionDate.h"
#include "config/Settings.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace ActionPromptBuilder;

namespace {
/// "email read limit=5", or "" for no request.
std::string summary(const std::optional<ActionRequest>& request)
{
    if (!request)
        return {};
    QString text = request->kind();
    // The parameters come sorted by key, not in the order of the answer: limit, a and b are
    // printed as "a=2.5 b=1 limit=5". Both placeholders are replaced in one call, so a percent
    // sign in a value does no harm.
    for (const auto& [key, value] : request->parameters.asKeyValueRange())
        text += u" %1=%2"_s.arg(key, value);
    return text.toStdString();
}
} // namespace

TEST(ActionPromptBuilderTest, ListsEnabledProviders)
{
    using enum ActionProviderType;
    Settings::shared().automationEnabled.set(true);
    EXPECT_EQ(buildActionSystemPrompt({}), QString());
    // The pattern has to match the whole prompt, so it also fixes the order of the providers and
    // the place of the mail rules at the end of the email entry.
    EXPECT_THAT(buildActionSystemPrompt({calendar, email}).toStdString(),
                testing::MatchesRegex("<available_actions>\n.*and parameters:\n\n- calendar: .*\n\n- email: "
                                      ".*mail rules\n\nDISAMBIGUATION:.*</available_actions>"));

    Settings::shared().automationEnabled.set(false);
    // MCP has its own switch and works while automation is off. It adds no entry to the list,
    // hence the empty space before the next heading.
    Settings::shared().mcpEnabled.set(true);
    EXPECT_EQ(buildActionSystemPrompt({email}), QString());
    EXPECT_TRUE(buildActionSystemPrompt({mcp}).contains(u"and parameters:\n\n\nDISAMBIGUATION:"));
}

TEST(ActionPromptBuilderTest, ShowsAReminderOnlyIfTheUserAsksForOne)
{
    using enum ActionProviderType;
    const QString reminder = u"\"reminder\": \"0\""_s;
    // The wish is recognized in English and German. Without a calendar there is nothing to set a
    // reminder with, so the example falls back to reading.
    for (const QString& question : {u"Remind me tomorrow at ten to call Ann"_s, u"Erinnere mich an den Zahnarzt"_s}) {
        EXPECT_TRUE(example({calendar, email}, question).contains(reminder)) << question.toStdString();
        EXPECT_TRUE(example({email}, question).contains(u"\"read\""_s)) << question.toStdString();
    }
    // The second question contains the word "reminder" but asks to remove one, so the word alone
    // must not be enough.
    for (const QString& question : {u"Put lunch with Tom on Friday"_s, u"Delete my reminder for the dentist"_s})
        EXPECT_FALSE(example({calendar}, question).contains(reminder)) << question.toStdString();
}

TEST(ActionPromptBuilderTest, TellsTheModelTheLocalTime)
{
    // Auckland is at least twelve hours ahead of UTC, so a prompt with the UTC time or a wrong
    // offset would miss the expected minute by far. The C library takes over the changed variable
    // with tzset().
    qputenv("TZ", "Pacific/Auckland");
    tzset();
    // Leaves a minute of tolerance, as a time given without seconds lies up to 59 seconds in the
    // past.
    const QDateTime before = QDateTime::currentDateTime().addSecs(-60);
    const QString line = currentTime();
    // Takes the first word after " is ", which must be a complete date with time that the app's
    // own parser can read back.
    const QDateTime promptTime = parseDate(line.section(u" is "_s, 1).section(u' ', 0, 0)).value();
    EXPECT_TRUE(before <= promptTime && promptTime <= QDateTime::currentDateTime()) << qPrintable(line);
}

TEST(ActionPromptBuilderTest, ExtractsActionsFromAnAnswer)
{
    // The closing brace is left out so that the cases can add parameters or damage the end.
    const std::string read = R"({"provider":"email","actionType":"read")"; // enough if it has its own code block
    const std::string readSome = read + R"(,"parameters":{"limit":5}})";
    const std::string send = R"({"provider":"email","actionType":"send","parameters":{"to":["a@x.org","b@x.org"]}})";
    // Expected requests are joined with "; ", and an empty text means that nothing may be run.
    // Lenient cases accept single quotes, trailing commas, comments and other names: "create" for
    // a calendar becomes "send", and unknown keys beside the action become parameters. Lists are
    // joined with commas, true becomes 1 and null is dropped. An action cut off within its
    // parameters is refused, since some may be missing. The same action given twice counts once.
    const struct
    {
        // The last field is the text left for the user. It is not checked if no request is
        // expected.
        std::string answer, requests, shown;
    } cases[] = {
        {"Sure.\n```action\n" + read + R"(,"parameters":{"limit":5,"a":2.5,"b":true,"c":null}})" + "\n```",
         "email read a=2.5 b=1 limit=5", "Sure."},
        {"A ```action " + read + R"(,"parameters":{"body":"```c\n}\"{\n```"}} ``` B)",
         "email read body=```c\n}\"{\n```", "A B"},
        {"```action\n" + read + "}\n12 × 12 is 144.", "email read", "12 × 12 is 144."},
        {" " + read + "}\n", "email read", ""},
        {"Both:\n```json\n" + readSome + "\n```\n\n```json\n" + send + "\n```",
         "email read limit=5; email send to=a@x.org, b@x.org", "Both:"},
        {"```json\n[" + readSome + ",\n" + send + "]\n```", "email read limit=5; email send to=a@x.org, b@x.org", ""},
        {"```js\na({})\n```\n\n```js\nb()\n```\n```action\n" + read + "}\n```\n```js\nc()\n```", "email read",
         "```js\na({})\n```\n\n```js\nb()\n```\n```js\nc()\n```"},
        {"1. So:\n ```js\n b()\n ```\n" + readSome + "\nDone.", "email read limit=5",
         "1. So:\n ```js\n b()\n ```\nDone."},
        {"```c\nif (c == '\"') {\n```\n```action\n" + read + "}\n```", "email read", "```c\nif (c == '\"') {\n```"},
        {R"(An example: ```json {"provider":"email","action":"send","to":"a@x.org","body":"Hi"} ```)", "", {}},
        {"```action\n```\n```json\n" + read + "}\n```", "", {}},
        {R"(```js dispatch({"actionType": "send", "parameters": {"provider": "email"}}) ```)", "", {}},
        {R"(```action {"provider":"sms","actionType":"read"}```)", "", {}},
        {"Cut ```action\n" + read, "", {}},
        {"```action\n" + read + ",}\n```", "email read", ""},
        {"```action\n" + read + ", \"reasoning\": \"x\" // why}\n```", "email read", ""},
        {"```action\n{'provider': 'Email', 'action': 'send_email', 'to': 'a@x.org', 'body': 'so \"it\" is',}\n```",
         "email send body=so \"it\" is to=a@x.org", ""},
        {R"(```action {"provider":"calendar","actionType":"create","title":"A"}```)", "calendar send title=A", ""},
        {R"(```action {"provider":"calendar","actionType":"update_event"}```)", "calendar modify", ""},
        {"```action\n" + read + ",\"parameters\":{\"limit\":5\n```", "", {}}, // some parameters may be missing
        {send + "\n{ " + send.substr(1), "email send to=a@x.org, b@x.org", ""},
        {"```action " + std::string(1'000'000, '{'), "", {}},
        {"Only {words}.", "", {}},
        {R"({"action": {"provider": "email", "actionType": "read", "parameters": {"limit": "3"}}})",
         "email read limit=3", ""},
    };
    for (const auto& [answer, expected, shown] : cases) {
        // One answer consists of a million braces, so the trace shows just the beginning.
        SCOPED_TRACE(answer.substr(0, 200));
        std::string requests;
        const QList<ActionRequest> actions = parseActionRequests(QString::fromStdString(answer));
        for (const ActionRequest& request : actions)
            requests += (requests.empty() ? "" : "; ") + summary(request);
        EXPECT_EQ(requests, expected);
        if (!requests.empty())
            EXPECT_EQ(stripActionBlocks(QString::fromStdString(answer), {}, true).toStdString(), shown);
    }
}

TEST(ActionPromptBuilderTest, FlagsActionsThatMayBeExamples)
{
    const QString event = uR"({"provider": "calendar", "actionType": "send", "parameters": {"title": "Lunch"}})"_s;
    const QString example = u"As JSON:\n```json\n"_s + event + u"\n```"_s;
    // JSON outside an action block may be an illustration, so it is parsed with a doubt and stays
    // visible. In the third case the same event also has an action block: the two give one request
    // without a doubt, and only that block is removed.
    const std::pair<QString, QString> cases[] = {
        {example, example},
        {event, event},
        {example + u"\n```action\n"_s + event + u"\n```"_s, example},
    };
    for (const auto& [answer, shown] : cases) {
        const QList<ActionRequest> actions = parseActionRequests(answer);
        ASSERT_EQ(actions.size(), 1);
        EXPECT_EQ(actions[0].doubts.isEmpty(), answer.contains(u"```action"));
        EXPECT_EQ(stripActionBlocks(answer), shown);
    }
}

TEST(ActionPromptBuilderTest, DetectsUnreadableActions)
{
    // One unreadable action block is enough, even beside a readable one. A block that repeats JSON
    // from the text the model has read is no attempt to act, even if the spacing differs. Blocks
    // in another language do not count, and "actionscript" is one although it begins with
    // "action".
    const std::tuple<bool, const char*, const char*> cases[] = {
        {true, "Sure. ```action\n{\"provider\": \"calendar\", \"actionType\": \"plan\"}\n```", ""},
        {true, "```action {\"provider\": \"email\", \"actionType\": \"read\"}``` ```action\nread my mail```", ""},
        {false, "```action {\"provider\": \"email\", \"actionType\": \"read\"}```", ""},
        {false, "It says ```action\n{\"provider\": \"x\"}\n```", "Explain {\"provider\":\"x\"}"},
        {false, "```actionscript\nvar a = {};\n```", ""},
        {false, "```json\n{\"actionType\": \"plan\"}\n```", ""},
    };
    for (const auto& [isUnread, answer, read] : cases)
        EXPECT_EQ(hasUnparsedAction(QString::fromUtf8(answer), QString::fromUtf8(read)), isUnread) << answer;
}

TEST(ActionPromptBuilderTest, RecognizesPlainCommandsWithoutAModel)
{
    // With automation off the command is still recognized as plain, but it does not become a
    // request.
    Settings::shared().automationEnabled.set(false);
    EXPECT_FALSE(detectDirectIntent(u"check my email"_s));
    EXPECT_TRUE(plainCommand(u"check my email"_s));

    Settings::shared().automationEnabled.set(true);
    // Without a number, ten items are read; "week" and "upcoming" mean seven days. A reply ends up
    // in "body" for email and in "message" for chats. Quotes around the whole reply are removed,
    // but those in "yes" or "no" belong to the text and stay.
    const std::pair<const char*, const char*> cases[] = {
        {"Check my email", "email read limit=10"},
        {"Please show me my inbox.", "email read limit=10"},
        {"show me my last five emails", "email read limit=5"},
        {"list the 3 newest mails, please", "email read limit=3"},
        {"show me what's in my inbox", "email read limit=10"},
        {"read my 3 texts", "messages read limit=3"},
        {"check messages", "messages read limit=10"},
        {"show my schedule for 3 days", "calendar read days=3"},
        {"show me my calendar for this week", "calendar read days=7"},
        {"check my upcoming appointments", "calendar read days=7"},
        {"reply to email #4 “Thanks!”", "email reply body=Thanks! messageIndex=4"},
        {"reply to email 2: I'll check it tomorrow", "email reply body=I'll check it tomorrow messageIndex=2"},
        {"reply to email 2 saying I'll read my messages", "email reply body=I'll read my messages messageIndex=2"},
        {"Reply to chat 2 saying I mail it at 5\nBye", "messages reply message=I mail it at 5\nBye messageIndex=2"},
        {"reply to text 1 with \"yes\" or \"no\"", "messages reply message=\"yes\" or \"no\" messageIndex=1"},
        {"reply to chat 1 saying it is \"fine\" now", "messages reply message=it is \"fine\" now messageIndex=1"},
    };
    // Each of these resembles a command but has a condition, a question or a gap that a fixed
    // pattern would get wrong. "read my email from Bob" must not read all mail, "reply to email 2"
    // lacks the text, and the number with twenty digits does not fit into an integer.
    const char* const forTheModel[] = {
        "what's in my inbox",
        "check my inbox?",
        "Summarize what happened in the calendar reform of 1582",
        "show me how to write an email to my landlord",
        "show a message box in python",
        "check my email to Anna for mistakes",
        "read my email from Bob",
        "check my text",
        "check the messages about my mail",
        "check the text of the proposal from the engineering and design teams",
        "show the events of a QPushButton",
        "show my next 3 events",
        "show my calendar for 99999999999999999999 days",
        "check calendar invites in my inbox",
        "read the schedule of the S7 aloud",
        "list all email providers in Europe",
        "check my calendar and email Bob a free hour",
        "show text",
        "checkmate in 3 mails",
        "write: check my email",
        "reply to 1 with yes",
        "reply to email 2",
        "reply to email 2: ",
        "reply to the email about the 3 offers saying no",
        "reply to Anna's message saying I'll come at 5",
        "reply to email 1 with the numbers from the budget",
        "reply to email 2 saying that I can't come",
        "reply to Anna: I'll check my email",
    };
    for (const char* command : forTheModel)
        EXPECT_EQ(summary(detectDirectIntent(QString::fromUtf8(command))), "") << command;
    for (const auto& [command, request] : cases)
        EXPECT_EQ(summary(detectDirectIntent(QString::fromUtf8(command))), request) << command;
}

TEST(ActionPromptBuilderTest, InterpretsMessagesAsEmailByDefault)
{
    using enum ActionProviderType;
    // The first half needs the switch for messages to be off, since turning it on below changes
    // the result of the same command.
    Settings& settings = Settings::shared();
    settings.automationEnabled.set(true);
    settings.automationEmailEnabled.set(true);
    EXPECT_EQ(summary(detectDirectIntent(u"check my messages"_s)), "email read limit=10");
    EXPECT_EQ(summary(detectDirectIntent(u"reply to message 2: yes"_s)), "email reply body=yes messageIndex=2");
    // "Text messages" is unambiguous, so it does not fall back to email.
    EXPECT_EQ(summary(detectDirectIntent(u"check my text messages"_s)), "messages read limit=10");
    // The prompt has to tell the model the same reading of "messages" that the direct commands
    // use, or the two ways would act on different accounts.
    EXPECT_TRUE(buildActionSystemPrompt({email}).contains(u"\"read my messages\", use the 'email'"));
    settings.automationMessagesEnabled.set(true);
    EXPECT_EQ(summary(detectDirectIntent(u"check my messages"_s)), "messages read limit=10");
    EXPECT_TRUE(buildActionSystemPrompt({email, messages}).contains(u"NOT email"));
}
