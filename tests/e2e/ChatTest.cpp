/*
 * Types into the chat of the running program while the model's answer is held back or incomplete.
 * openChat starts the program and returns once the chat has the keyboard, so the typed keys can't
 * end up elsewhere. The models' list is answered in both tests, and only the answer to the
 * question differs.
 */
#include "e2e/User.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <csignal>

using namespace Qt::StringLiterals;

namespace {
void openChat(Program& quorin, User& user)
{
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Ask AI"_s));
    QString active;
    ASSERT_TRUE(waitUntil([&active] {
        active = output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s});
        return active.startsWith(u"Quorin Chat");
    })) << "The active window is: "
        << active.toStdString();
}
} // namespace

TEST(ChatTest, SavesAPartialAnswerWhenQuitting)
{
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
    // Ends with a line break but says it isn't done, so the program shows the words and goes on
    // waiting. They have to be visible before the signal is sent, or there would be nothing to
    // save.
    model.on("/api/generate").send(R"({"response": "Air scatters", "done": false})"_ba + '\n'); // and then nothing
    Program quorin;
    User user{quorin};
    quorin.useOllama(model.url());

    ASSERT_NO_FATAL_FAILURE(openChat(quorin, user));
    output(u"xdotool"_s, {u"type"_s, u"why blue\r"_s});
    ASSERT_TRUE(user.sees(u"Air scatters"_s));
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());

    ASSERT_NO_FATAL_FAILURE(openChat(quorin, user));
    ASSERT_TRUE(user.click(u"why blue"_s));
    EXPECT_TRUE(user.sees(u"Air scatters"_s));
}

// The offer appears while the user may still be typing. The later words have to arrive in the
// chat's field instead of pressing something in the offer.
TEST(ChatTest, TypingDoesNotOpenTheOfferedSetupWizard)
{
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
    model.on("/api/generate"); // no answer yet
    Program quorin;
    User user{quorin};
    quorin.useOllama(model.url());
    ASSERT_NO_FATAL_FAILURE(openChat(quorin, user));
    output(u"xdotool"_s, {u"type"_s, u"remind me to water the plants\r"_s});
    ASSERT_TRUE(user.sees(u"Give it access to your email"_s));
    output(u"xdotool"_s, {u"type"_s, u"and to buy milk"_s});
    EXPECT_TRUE(user.sees(u"and to buy milk"_s));
}
