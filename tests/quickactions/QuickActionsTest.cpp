/*
 * Triggers the quick actions by click or through ExplanationRequests and checks the prompts,
 * windows, alerts and pasted text that follow. Text comes either from the scripted pasteboard, as
 * a selection, or from a scripted camera and recognizer, as words read from the window. Several
 * tests guard the second source: window text must not reach a cloud model while privacy mode is
 * on, not even through a follow-up question. Most actions return before their work is done, so the
 * tests wait for a visible result before they check anything.
 */
#include "quickactions/QuickActions.h"

#include "ai/secrets/SecretScanningError.h"
#include "config/KeychainManager.h"
#include "dictation/requests/RequestError.h"
#include "quickactions/ExplanationRequests.h"
#include "quickactions/ModelAnswer.h"
#include "quickactions/QuickActionFixture.h"
#include "quickactions/WindowText.h"
#include "screen/ScreenCaptureService.h"
#include "support/ScriptedCamera.h"
#include "support/ScriptedTextRecognizer.h"

#include <QLineEdit>

class QuickActionsTest : public QuickActionFixture
{
protected:
    static void SetUpTestSuite()
    {
        QuickActionFixture::SetUpTestSuite();
        // Installed once for all tests of the suite. The recognizer pointer is kept so that each
        // test can script the lines it "reads".
        install<WindowCamera, ScriptedCamera>();
        recognizer = install<TextRecognizer, ScriptedTextRecognizer>();
    }

    void SetUp() override
    {
        QuickActionFixture::SetUp();
        // These settings and the recognizer are shared, and tests change them:
        // ProtectsWindowTextFromCloudModels turns privacy mode off, for example. Each test
        // therefore starts from the same values.
        Settings::shared().screenContextEnabled.set(true);
        Settings::shared().screenContextPrivacyMode.set(true);
        recognizer->lines = {u"seen words"_s};
    }

    static void choose(AIProvider provider)
    {
        // The key is saved whichever provider is chosen, because Groq can't be used without one. A
        // failed ASSERT leaves only this function, not the calling test.
        ASSERT_TRUE(await(KeychainManager::shared().save(u"GroqAPIKey"_s, u"key"_s)));
        Settings::shared().aiProvider.set(int(provider));
        // The service does not change at once with the setting. Without this wait the next request
        // could still go to the previous provider.
        ASSERT_TRUE(waitUntil([&] { return CurrentAIService::shared().get()->provider() == provider; }));
    }

    static inline ScriptedTextRecognizer* recognizer;
};

TEST_F(QuickActionsTest, ChoosesPromptAndHeadersByContext)
{
    // The second and third rows differ only in the target: window text is called captured in an
    // editor but selected in the notes application.
    const struct
    {
        void (*click)(const std::optional<Application>&);
        Application target;
        QString text;
        const char* prompt;
        QString title, header;
    } cases[] = {
        {QuickActions::explainCode, editor, u"old words"_s, "Analyze the following text.", u"Code Explanation"_s,
         u"Selected Code"_s},
        {QuickActions::explainCode, editor, u"seen words"_s, "The following text was captured", u"Explanation"_s,
         u"Captured Text"_s},
        {QuickActions::explainCode, notes, u"seen words"_s, "The user has selected text", u"Explanation"_s,
         u"Selected Text"_s},
        {QuickActions::fixCode, editor, u"old words"_s, "Please improve and fix", u"Code Explanation"_s,
         u"Selected Code"_s},
    };
    model.answer("/api/generate", reply("The answer."));
    for (const auto& [click, target, text, prompt, title, header] : cases) {
        // An empty pasteboard means that copying yields nothing, so the action has to fall back to
        // the "seen words" of the recognizer.
        pasteboard->selected = text == u"old words" ? ScriptedPasteboard::ofText(text) : Pasteboard::Contents();
        click(target);
        ASSERT_TRUE(waitUntil(shownExplanation));
        EXPECT_THAT(lastPrompt(), AllOf(testing::StartsWith(prompt), testing::HasSubstr(text.toStdString()),
                                        testing::HasSubstr(" in English")));
        EXPECT_EQ(shownExplanation()->windowTitle(), title);
        EXPECT_TRUE(std::ranges::count(shownExplanation()->findChildren<QLabel*>(), header, &QLabel::text));
        EXPECT_EQ(explanationTexts(), (QStringList{text, u"The answer."_s}));
        // Otherwise the wait in the next round would end at once with this old window.
        shownExplanation()->close();
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(QuickActionsTest, ReportsMissingTextAndFailures)
{
    model.answer("/api/generate", R"({"error": "broken"})", 500);
    QuickActions::fixCode(editor);
    EXPECT_TRUE(takeAlertText().startsWith(u"Couldn't Fix the Code"));

    // The keystroke for copying would go to some other window.
    QuickActions::explainCode({});
    EXPECT_TRUE(takeAlertText().startsWith(u"Nothing Is Selected"));
    QuickActions::translate({});
    EXPECT_TRUE(takeAlertText().startsWith(u"No Text Is Selected"));
    QuickActions::runCustomCommand({.promptTemplate = u"Shout"_s}, {});
    EXPECT_TRUE(takeAlertText().startsWith(u"No Text Is Selected"));

    // Comes last because it replaces the model for the rest of the test.
    useNoModel();
    QuickActions::explainCode(editor);
    EXPECT_TRUE(takeAlertText().startsWith(u"AI Service Not Available"));
}

TEST_F(QuickActionsTest, ReportsDeclinedPromptsOnlyIfRequested)
{
    const auto declined = []() -> Task<QString> {
        throw SecretScanningError();
        // Never reached, but it makes the lambda a coroutine, so the error is raised inside the
        // task and meets the handling in modelAnswer.
        co_return {};
    };
    // By default a declined prompt yields an empty answer. Only callers that set
    // reportsDeclinedPrompt get an exception.
    EXPECT_EQ(await(modelAnswer(declined(), {}, {})), QString());
    EXPECT_THROW(await(modelAnswer(declined(), {.reportsDeclinedPrompt = true}, {})), RequestError);
}

TEST_F(QuickActionsTest, SendsSelectedTextOnlyIfNeeded)
{
    model.answer("/api/generate", reply("New"));
    // The placeholder is filled with the selection only if the command requires it. Otherwise it
    // becomes empty, even though "old words" are selected.
    for (const auto& [needsSelection, prompt] : {std::pair{true, "Shout [old words]"}, {false, "Shout []"}}) {
        // A paste left from the first round would end the wait below too early.
        pasteboard->pasted.clear();
        QuickActions::runCustomCommand(
            {.promptTemplate = u"Shout [{{selected_text}}]"_s, .requiresSelectedText = needsSelection}, notes);
        ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty() && !shownProgress(); }));
        EXPECT_THAT(lastPrompt(), testing::StartsWith(prompt));
    }
}

TEST_F(QuickActionsTest, SpokenRequestsWaitForWindowText)
{
    model.answer("/api/generate", reply("The answer."));
    recognizer->lines = {u"just read"_s};
    // The capture is only started here, and the request has no selection, so it must wait for the
    // recognizer to deliver "just read".
    ScreenCaptureService::shared().startCapture(editor);
    await(ExplanationRequests::processImprovementRequest({.text = u"Refactor this"_s, .target = editor}, {}));
    ASSERT_TRUE(shownExplanation());
    EXPECT_EQ(explanationTexts().first(), u"just read"_s);
    // The capture belongs to the editor. Asking for another window must not return its text.
    EXPECT_EQ(await(windowText(notes)), QString());
}

TEST_F(QuickActionsTest, ProtectsWindowTextFromCloudModels)
{
    choose(AIProvider::groq);
    const auto read = [&] {
        // Each reading makes a new capture, so that changed settings and lines take effect.
        ScreenCaptureService::shared().startCapture(editor);
        return await(windowText(editor));
    };
    EXPECT_EQ(read(), QString());
    Settings::shared().screenContextPrivacyMode.set(false);
    EXPECT_EQ(read(), u"seen words"_s);
    // Even with privacy mode off, text containing a key is withheld as a whole, and the space
    // inside the key must not hide it.
    recognizer->lines = {u"key = sk-proj-Ab3dEf6hIj9k Lm2nOp5qRs8tUv1wXy4zAb7c"_s};
    EXPECT_EQ(read(), QString());
}

TEST_F(QuickActionsTest, FollowUpsProtectWindowText)
{
    const std::function<void()> requests[] = {
        [&] { QuickActions::explainCode(editor); },
        [&] { QuickActions::fixCode(editor); },
        [&] {
            // The clicked actions above capture the window themselves, but a handler called
            // directly needs a capture that has already begun.
            ScreenCaptureService::shared().startCapture(editor);
            await(ExplanationRequests::processExplanationRequest({.text = u"Explain this"_s, .target = editor}, {}));
        },
    };
    const auto followUp = [] {
        // Earlier answers stay in the window, so a reply is recognized by the growing number of
        // texts.
        const qsizetype before = explanationTexts().size();
        auto* field = shownExplanation()->findChild<QLineEdit*>();
        field->setText(u"Why?"_s);
        Q_EMIT field->returnPressed();
        EXPECT_TRUE(waitUntil([&] { return explanationTexts().size() > before; }));
        return explanationTexts().last().toStdString();
    };
    model.answer("/api/generate", reply("The answer."));
    // With nothing selected, all three requests have to use window text.
    pasteboard->selected = {};
    for (const auto& request : requests) {
        request();
        ASSERT_TRUE(waitUntil(shownExplanation));
        // The window was opened with a local model. Switching afterwards must block the follow-up,
        // because the conversation contains window text.
        choose(AIProvider::groq);
        EXPECT_THAT(followUp(), testing::StartsWith("Nothing was sent."));
        // Back on the local model the same conversation continues with its text intact. This also
        // leaves the right provider for the next round.
        choose(AIProvider::ollama);
        EXPECT_EQ(followUp(), "The answer.");
        EXPECT_THAT(lastPrompt(), testing::HasSubstr("\n```\nseen words"));
        shownExplanation()->close();
    }
}
