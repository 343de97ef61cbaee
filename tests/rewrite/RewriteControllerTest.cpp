#include "rewrite/RewriteController.h"

#include "dictation/PasteManager.h"
#include "rewrite/RewritePanel.h"
#include "support/PanelFixture.h"
#include "ui/controls/IconButton.h"
#include "ui/controls/PasteableTextView.h"

#include <QPushButton>
#include <QWindow>

using namespace Qt::StringLiterals;

class RewriteControllerTest : public PanelFixture
{
protected:
    static void pressChord()
    {
        RewriteController::shared().triggerRewrite();
        ASSERT_TRUE(says(u"Rewrite as..."_s));
    }

    static void rewrite()
    {
        pressChord();
        submit(u"shorter"_s);
    }

    static bool hasPasted(const QString& text)
    {
        return waitUntil([] { return !pasteboard->pasted.isEmpty(); }) &&
               std::exchange(pasteboard->pasted, {}) == QStringList{text};
    }

    Settings& settings = Settings::shared();
};

TEST_F(RewriteControllerTest, DigitsSelectStylesExceptInTheField)
{
    TextDelivery::shared().setEditorDelivery([](QString, QString) -> Task<bool> { co_return true; });
    settings.rewriteVisibleActions.set(u"Friendly,Concise"_s);
    model.answer("/api/generate", reply("<think>Hm.</think>New words"));
    pressChord();
    pressKey(Qt::Key_2);
    EXPECT_EQ(field()->text(), u"2"_s);
    QWidget* const button = FloatingPanel::shown()->findChildren<QPushButton*>().at(1);
    pressKey(Qt::Key_4, button);
    pressKey(Qt::Key_3, button); // there's no visible button for it
    EXPECT_TRUE(hasPasted(u"New words"_s));
    EXPECT_TRUE(isClosed());
    // The prompt doesn't contain instructions for polishing a dictation.
    EXPECT_TRUE(model.requests().back().body.contains(R"("prompt":"Rewrite the following text in a warm)"))
        << model.requests().back().body.toStdString();
    EXPECT_TRUE(model.requests().back().body.contains("old words"));
    TextDelivery::shared().setEditorDelivery({});
}

TEST_F(RewriteControllerTest, ALateClickEventDoesNotCancelARewrite)
{
    model.answer("/api/generate", reply("New words"));
    pressChord();
    QWidget* const panel = FloatingPanel::shown();
    const auto buttons = panel->findChildren<QPushButton*>();
    const QPushButton* const style = *std::ranges::find_if(buttons, &QWidget::isVisible);
    const QPoint place = style->mapTo(panel, style->rect().center());
    constexpr quint64 time = 42;
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        const Qt::MouseButtons held = type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton;
        QMouseEvent event(type, place, panel->mapToGlobal(place), Qt::LeftButton, held, Qt::NoModifier);
        event.setTimestamp(time);
        QApplication::sendEvent(panel->windowHandle(), &event);
    }
    QCursor::setPos(panel->pos() - QPoint(5, 5));
    Q_EMIT pointer->pressed(time);
    EXPECT_TRUE(hasPasted(u"New words"_s));
}

TEST_F(RewriteControllerTest, ClosingThePanelCancelsTheRewrite)
{
    const std::function<void()> ways[] = {
        [] { pressKey(Qt::Key_Escape); },
        [] { FloatingPanel::shown()->findChild<IconButton*>()->click(); },
    };
    for (const auto& close : ways) {
        HttpServer slow;
        slow.on("/api/generate");
        useModel(slow);
        pressChord();
        submit(u"one two three four five six seven eight"_s);
        EXPECT_TRUE(says(u"Rewriting: one two three four five six se..."_s));
        ASSERT_TRUE(receivesRequest(slow));
        close();
        ASSERT_TRUE(slow.waitUntilDisconnected()) << "way " << &close - ways;
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(RewriteControllerTest, ReopeningDoesNotCancelARewrite)
{
    HttpServer::Answer& answer = model.on("/api/generate");
    rewrite();
    ASSERT_TRUE(receivesRequest(model));
    pressChord();
    answer.send(reply("New words")).finish();
    EXPECT_TRUE(hasPasted(u"New words"_s));
    EXPECT_TRUE(says(u"Rewrite as..."_s));
}

TEST_F(RewriteControllerTest, TheNextDictationWaitsForTheNewText)
{
    for (const QByteArray& answer : {reply("New words"), QByteArray(R"({"error": "busy"})")}) {
        HttpServer slow;
        HttpServer::Answer& reply = slow.on("/api/generate");
        useModel(slow);
        rewrite();
        ASSERT_TRUE(receivesRequest(slow));
        const Task<OneAtATime::Turn> next = PasteManager::shared().takePlace();
        turnEventLoop();
        EXPECT_FALSE(next.isReady());
        reply.send(answer).finish();
        EXPECT_TRUE(waitUntil([&] { return next.isReady(); })) << answer.toStdString();
    }
    EXPECT_TRUE(hasPasted(u"New words"_s));
}

TEST_F(RewriteControllerTest, ClickingElsewhereDoesNotCancelARewrite)
{
    pressChord();
    clickElsewhere();
    EXPECT_TRUE(isClosed());

    HttpServer::Answer& answer = model.on("/api/generate");
    rewrite();
    ASSERT_TRUE(receivesRequest(model));
    clickElsewhere();
    EXPECT_FALSE(isClosed());
    answer.send(reply("New words")).finish();
    EXPECT_TRUE(hasPasted(u"New words"_s));
    EXPECT_TRUE(isClosed());
}

TEST_F(RewriteControllerTest, RestoresUnsentInstructions)
{
    const QString typed = u"for somebody who has never heard of it"_s;
    pressChord();
    field()->insert(typed);
    clickElsewhere();
    pressChord();
    EXPECT_EQ(field()->selectedText(), typed);
    model.answer("/api/generate", R"({"error": "busy"})");
    pressKey(Qt::Key_Return);
    EXPECT_TRUE(says(u"Rewrite failed. Ollama couldn't answer: busy"_s));
    pressChord();
    EXPECT_EQ(field()->selectedText(), typed) << "the user can try again";
    Settings::shared().ollamaModel.set(u"large-cloud"_s);
    useModel(model);
    const Pasteboard::Contents selected =
        std::exchange(pasteboard->selected, Pasteboard::ofText(u"Password: "_s + u"tr0ub4dor"_s));
    pressKey(Qt::Key_Escape);
    EXPECT_TRUE(waitUntil(isClosed));
    pressChord();
    field()->insert(typed);
    pressKey(Qt::Key_Return);
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Don't Send"_s);
    EXPECT_TRUE(waitUntil(isClosed));
    pressChord();
    EXPECT_EQ(field()->selectedText(), typed) << "the user can edit the selected text, and try again";
    pasteboard->selected = selected;
    Settings::shared().ollamaModel.set(u"llama3.2"_s);
    useModel(model);
    pressKey(Qt::Key_Escape);
    EXPECT_TRUE(waitUntil(isClosed));
    pressChord();
    EXPECT_EQ(field()->text(), QString());

    model.answer("/api/generate", reply("New words"));
    for (const QString& next : {typed, QString()}) {
        field()->insert(next);
        FloatingPanel::shown()->findChildren<QPushButton*>().first()->click();
        EXPECT_TRUE(hasPasted(u"New words"_s));
        pressChord();
        EXPECT_EQ(field()->text(), next) << "should drop an instruction that the user has ignored";
    }
}

TEST_F(RewriteControllerTest, NeverPastesUnusableReplies)
{
    const QString cutOff = qtTrId("aiService.cutOff");
    for (const auto& [answer, reason] : {
             std::pair(reply(" "), u"llama3.2 sent an empty answer."_s),
             std::pair(reply("<think>Hm"), u"The model's answer is empty."_s),
             std::pair(QByteArray(R"({"error": "busy"})"), u"Ollama couldn't answer: busy"_s),
             std::pair(QByteArray(R"({"response": "The first half", "done": true, "done_reason": "length"})"), cutOff),
         }) {
        HttpServer bad;
        bad.answer("/api/generate", answer);
        useModel(bad);
        rewrite();
        EXPECT_TRUE(says(u"Rewrite failed. "_s + reason)) << answer.toStdString();
    }
    HttpServer refusing;
    refusing.answer("/api/generate", reply("I'm sorry, but I can't help with that request."));
    useModel(refusing);
    rewrite();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(u"I can't help with that request."_s));
    press(u"Cancel"_s);

    // The failed panel closes after a delay, which must not affect the next one.
    pressChord();
    ASSERT_TRUE(staysSo([] { return !isClosed(); }, RewriteController::failureTime + 300ms));

    settings.aiProvider.set(int(AIProvider::anthropic)); // which has no API key
    ASSERT_TRUE(waitUntil([] { return !CurrentAIService::shared().isAvailable(); }));
    submit(u"shorter"_s);
    EXPECT_TRUE(says(u"No AI provider configured"_s));
    EXPECT_TRUE(waitUntil(isClosed));
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(RewriteControllerTest, ConfirmsDangerousTerminalCommands)
{
    workspace->frontmost->kind = ApplicationKind::terminal;
    model.answer("/api/generate", reply("rm -rf build"));
    rewrite();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_EQ(pasteboard->pasted, QStringList());
    press(u"Paste Anyway"_s);
    EXPECT_TRUE(hasPasted(u"rm -rf build"_s));
}

TEST_F(RewriteControllerTest, AsksTheUserWhenTheJudgeObjects)
{
    int rewrites = 0;
    model.answer("/api/generate", [&](const HttpServer::Request& request) {
        if (request.body.contains("verdict"))
            return reply(R"({\"verdict\": \"rejected\"})");
        return ++rewrites > 6 ? reply("Done!") : reply("Try " + QByteArray::number(rewrites));
    });
    settings.judgeProvider.set(int(AIProvider::ollama));
    settings.judgePathRewrite.set(true);
    settings.judgeEnabled.set(true);
    useModel(model);
    const auto answer = [](const QStringList& buttons) {
        rewrite();
        for (const QString& button : buttons) {
            ASSERT_TRUE(waitUntil(shownAlert));
            EXPECT_TRUE(isClosed());
            for (auto* text : shownAlert()->findChildren<PasteableTextView*>()) {
                if (button == u"Accept Edited" && !text->isReadOnly())
                    text->insertPlainText(u"My "_s);
            }
            press(button);
        }
        turnEventLoop();
    };
    answer({u"Reject"_s});
    answer({u"Try Again"_s, u"Try Again"_s});
    answer({u"Try Again"_s, u"Accept As Is"_s});
    EXPECT_TRUE(hasPasted(u"Try 5"_s));
    answer({u"Accept Edited"_s});
    EXPECT_TRUE(hasPasted(u"My Try 6"_s));
    // If nobody had seen it, this wouldn't count as text.
    answer({u"Accept As Is"_s});
    EXPECT_TRUE(hasPasted(u"Done!"_s));

    // Half an answer isn't offered for acceptance.
    model.answer("/api/generate", R"({"response": "The first half", "done": true, "done_reason": "length"})");
    model.answer("/api/generate", reply(R"({\"verdict\": \"rejected\"})"));
    rewrite();
    EXPECT_TRUE(says(u"Rewrite failed. "_s + qtTrId("aiService.cutOff")));
    settings.judgeEnabled.set(false);
}

TEST_F(RewriteControllerTest, StaysOnTheScreenWithTheMousePointer)
{
    const QRect second(1920, 30, 1000, 700);
    const std::pair<QPoint, QPoint> cases[] = {
        {{2000, 100}, {2010, 110}},
        {{2910, 720}, {2300, 590}}, // in the corner, so it opens above and to the left
        {{2400, 0}, {1920, 30}},    // on a taskbar, with too little space on either side
    };
    for (const auto& [pointer, place] : cases)
        EXPECT_EQ(RewritePanel::placeNear(pointer, {600, 120}, second), place);
}
