/*
 * Drives the explanation window as a user would: it shows an explanation, sends follow-up
 * questions through the line edit, and compares the resulting cards and the prompts that reach a
 * local HTTP server. The controller is shared by all tests, so SetUp selects the test's own server
 * and shows a new explanation, which replaces the previous conversation. Answers arrive through
 * the event loop, so a test has to wait with isAnswered() before it looks at the cards.
 */
#include "chat/explanation/ExplanationController.h"

#include "base/Json.h"
#include "chat/explanation/AnswersPane.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/ShownExplanation.h"
#include "support/UseModel.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Spinner.h"

#include <gmock/gmock.h>
#include <QLineEdit>
#include <QScreen>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::HasSubstr;

class ExplanationControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
    }

    void SetUp() override
    {
        useModel(model);
        // The "%2" looks like a placeholder of QString::arg, so a prompt assembled with arg could
        // damage the code. The thought must not show up in cards or prompts.
        ExplanationController::shared().showExplanation(u"x = %2"_s, u"<think>Hm</think>Sets x."_s);
        window = shownExplanation();
        // Tests use window and field even after closing the window and showing another
        // explanation, so the controller has to keep the same widgets.
        field = window->findChild<QLineEdit*>();
    }

    static QByteArray reply(const QString& text)
    {
        return Json::compact(QJsonObject{{u"response"_s, text}, {u"done"_s, true}});
    }

    void ask(const QString& question)
    {
        field->setText(question);
        Q_EMIT field->returnPressed();
    }

    // Returns false if the spinner is still there when waitUntil gives up. A true result only
    // means that nothing is pending: it also follows an error or a question that wasn't sent.
    bool isAnswered() const
    {
        const bool hasEnded = waitUntil([&] { return !window->findChild<Spinner*>()->isVisibleTo(window); });
        turnEventLoop(); // so that the card is shown
        return hasEnded;
    }

    // Needs at least one request, as back() is undefined on an empty list. The result is empty
    // while the body isn't complete JSON, which some tests use to wait for the whole request.
    QString lastPrompt() const { return QJsonDocument::fromJson(model.requests().back().body)[u"prompt"_s].toString(); }

    static inline ScriptedPasteboard* pasteboard;
    HttpServer model;
    QWidget* window;
    QLineEdit* field;
};

TEST_F(ExplanationControllerTest, IncludesCodeAndHistoryInFollowUps)
{
    model.answer("/api/generate", reply(u"Renamed.\n```\ncount = 1\n```"_s));
    model.answer("/api/generate", reply(u"It counts."_s));
    // Neither this blank question nor the second Return below may send anything, or it would use
    // up an answer meant for a later question.
    ask(u"  "_s);
    ask(u" Rename x "_s);
    Q_EMIT field->returnPressed();
    ASSERT_TRUE(isAnswered());
    const std::string beginning =
        "Question: Explain this:\n```\nx = %2\n```\n\nAnswer: Sets x.\n\nQuestion: Rename x\n\n";
    EXPECT_THAT(lastPrompt().toStdString(), HasSubstr(beginning + "Provide the complete modified code"));
    // Code comes before the answers here, so the changed code precedes "Sets x." although it
    // arrived later.
    EXPECT_THAT(explanationTexts(), ElementsAre(u"x = %2"_s, u"count = 1"_s, u"Sets x."_s, u"Renamed."_s));
    EXPECT_EQ(field->text(), QString());

    ask(u"Why?"_s);
    field->setText(u"And then?"_s); // this question has to wait for the first answer
    Q_EMIT field->returnPressed();
    ASSERT_TRUE(isAnswered());
    // The history keeps the full reply with its code block, but not the instruction to provide
    // complete code that followed the question in the first prompt.
    EXPECT_THAT(lastPrompt().toStdString(),
                HasSubstr(beginning + "Answer: Renamed.\n```\ncount = 1\n```\n\nQuestion: Why?"));
    EXPECT_THAT(explanationTexts(),
                ElementsAre(u"x = %2"_s, u"count = 1"_s, u"Sets x."_s, u"Renamed."_s, u"It counts."_s));
    EXPECT_EQ(field->text(), u"And then?"_s);

    // Copies the answers without the code, separated by rules.
    window->findChild<AnswersPane*>()->findChild<CopyButton*>()->click();
    EXPECT_EQ(await(pasteboard->text()), u"Sets x.\n\n---\n\nRenamed.\n\n---\n\nIt counts."_s);

    ExplanationController::shared().showExplanation(u"y = 2"_s, u"Sets y."_s);
    turnEventLoop(); // so that the card is shown
    EXPECT_THAT(explanationTexts(), ElementsAre(u"y = 2"_s, u"Sets y."_s));
}

TEST_F(ExplanationControllerTest, DropsOldestAnswersFromLongConversations)
{
    for (int attempt = 0; attempt < 2; ++attempt) // Quorin first tries another context length
        model.answer("/api/generate", R"({"error": "input exceeds the context length"})", 400);
    model.answer("/api/generate", reply(u"Because."_s));
    ask(u"Why?"_s);
    ASSERT_TRUE(isAnswered());
    EXPECT_EQ(explanationTexts().last(), u"Because."_s);
    // The code is followed directly by the new question: "Answer: Sets x." was dropped to make
    // room, but the code has to stay.
    EXPECT_THAT(lastPrompt().toStdString(), HasSubstr("x = %2\n```\n\nQuestion: Why?"));
}

TEST_F(ExplanationControllerTest, DoesNotTreatEmailAsCode)
{
    // Replaces the explanation from SetUp with one in the style for text. A rewrite is still taken
    // out of its block, but neither the prompt nor the fixed sentence may speak of code.
    ExplanationController::shared().showExplanation(u"Dear Ann"_s, u"A greeting."_s, {}, ExplanationStyle::forText());
    model.answer("/api/generate", reply(u"```\nHi Ann\n```"_s));
    ask(u"Rewrite it"_s);
    ASSERT_TRUE(isAnswered());
    EXPECT_FALSE(lastPrompt().contains(u"code in"_s));
    EXPECT_THAT(explanationTexts(),
                ElementsAre(u"Dear Ann"_s, u"Hi Ann"_s, u"A greeting."_s, u"Here's the modified text."_s));
}

TEST_F(ExplanationControllerTest, ShowsErrorsAsCards)
{
    // "Exceeded" alone must not pass for a selection that is too large. The last two replies
    // arrive with status 200 but are incomplete: one never ends its thought, the other stopped at
    // the length limit.
    const struct
    {
        QByteArray body;
        int status;
        QString beginning;
    } cases[] = {
        {R"({"error": "input exceeds the context length"})", 400, u"The selection is too large"_s},
        {R"({"error": "Exceeded my patience"})", 500, u"Error: Could not get response."_s},
        {reply(u"<think>Hm"_s), 200, u"The AI model's response was incomplete"_s},
        {R"({"response": "x is", "done": true, "done_reason": "length"})", 200, u"This answer is incomplete"_s},
    };
    for (const auto& [body, status, beginning] : cases) {
        model.answer("/api/generate", body, status);
        ask(u"Why?"_s);
        ASSERT_TRUE(isAnswered());
        EXPECT_THAT(explanationTexts().last().toStdString(), testing::StartsWith(beginning.toStdString()));
    }
}

TEST_F(ExplanationControllerTest, PreservesUnsentQuestions)
{
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    Settings::shared().aiProvider.set(int(AIProvider::groq));
    // The service changes some time after the setting, and a question asked before that would go
    // to the previous model.
    ASSERT_TRUE(waitUntil([] { return CurrentAIService::shared().get()->provider() == AIProvider::groq; }));
    const QString question = u"What is wrong with DB_PASSWORD="_s + u"tr0ub4dor"_s;
    ask(question);
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Don't Send"_s);
    ASSERT_TRUE(isAnswered());
    // Declining gives the question back for editing and adds no card.
    EXPECT_EQ(field->text(), question);
    EXPECT_EQ(explanationTexts().last(), u"Sets x."_s);
}

TEST_F(ExplanationControllerTest, CancelsAnswersWhenClosed)
{
    // No reply is given, so the request stays open until closing the window cancels it.
    model.on("/api/generate");
    ask(u"Why?"_s);
    ASSERT_TRUE(waitUntil([&] { return !model.requests().empty() && !lastPrompt().isEmpty(); }));
    window->close();
    EXPECT_TRUE(model.waitUntilDisconnected());
    EXPECT_FALSE(shownExplanation());
    ExplanationController::shared().showExplanation(u"y = 2"_s, u"Sets y."_s);
    ASSERT_TRUE(isAnswered());
    EXPECT_THAT(explanationTexts(), ElementsAre(u"y = 2"_s, u"Sets y."_s));

    // The cancelled question must not block later ones.
    model.answer("/api/generate", reply(u"Because."_s));
    ask(u"And this?"_s);
    ASSERT_TRUE(isAnswered());
    EXPECT_EQ(explanationTexts().last(), u"Because."_s);
}

TEST_F(ExplanationControllerTest, DoesNotReplaceANewerExplanation)
{
    // Created before "y = 2" is shown, so an explanation that carries it is outdated by then and
    // is dropped. Once the window is closed there is nothing newer to protect, and the same object
    // is accepted.
    const Attention first;
    ExplanationController::shared().showExplanation(u"y = 2"_s, u"Sets y."_s);
    ExplanationController::shared().showExplanation(u"z = 3"_s, u"Sets z."_s, first);
    turnEventLoop(); // so that the card is shown
    EXPECT_THAT(explanationTexts(), ElementsAre(u"y = 2"_s, u"Sets y."_s));
    window->close();
    ExplanationController::shared().showExplanation(u"z = 3"_s, u"Sets z."_s, first);
    turnEventLoop();
    EXPECT_THAT(explanationTexts(), ElementsAre(u"z = 3"_s, u"Sets z."_s));
}

TEST_F(ExplanationControllerTest, FinishesAnswersAfterSwitchingModels)
{
    // Keeps the reply open, so that it can be sent after the switch to the other model.
    HttpServer::Answer& late = model.on("/api/generate");
    ask(u"Why?"_s);
    ASSERT_TRUE(waitUntil([&] { return !model.requests().empty() && !lastPrompt().isEmpty(); }));
    HttpServer nextModel;
    nextModel.answer("/api/generate", reply(u"So."_s));
    // A weak pointer, because a shared one would keep the old service alive and hide whether the
    // pending question does so itself.
    const std::weak_ptr<AIService> asked = CurrentAIService::shared().get();
    useModel(nextModel);
    ASSERT_TRUE(waitUntil([&] { return CurrentAIService::shared().get() != asked.lock(); }));

    late.send(reply(u"Because."_s)).finish();
    ASSERT_TRUE(isAnswered());
    // The late answer came from the old model, but this question has to go to the new one.
    ask(u"And now?"_s);
    ASSERT_TRUE(isAnswered());
    EXPECT_THAT(explanationTexts(), ElementsAre(u"x = %2"_s, u"Sets x."_s, u"Because."_s, u"So."_s));
}

TEST_F(ExplanationControllerTest, DoesNotResizeTheWindowForLongText)
{
    const QSize size = window->size();
    // A million characters without a space offer no place to wrap, so a label that asked for its
    // full width would stretch the window.
    const QString line(1'000'000, u'a');
    ExplanationController::shared().showExplanation(u"word "_s.repeated(40'000), line, {}, ExplanationStyle::forText());
    turnEventLoop();
    window->grab();
    EXPECT_EQ(window->size(), size);
    // EXPECT_EQ would print both long strings on failure.
    EXPECT_TRUE(explanationTexts().last() == line);
}

TEST_F(ExplanationControllerTest, OpensOnAnAvailableScreen)
{
    window->move(9000, 100);
    turnEventLoop();
    // A second controller plays the part of the next launch, after the first window was left far
    // to the right.
    ExplanationWindowController afterRestart;
    EXPECT_TRUE(afterRestart.screen()->geometry().contains(afterRestart.geometry().center()));
}
