/*
 * Speaks requests for explanations and improvements to PasteManager, whose routes hand them to
 * ExplanationRequests, and checks what a scripted model is asked and what the user then sees.
 * SetUp installs the routes before each test, and say() stands for a finished dictation with a
 * selection and a target application. An answer is expected in an explanation window and a failure
 * in an alert.
 */
#include "quickactions/ExplanationRequests.h"

#include "dictation/requests/RequestClassifiers.h"
#include "support/PanelFixture.h"
#include "support/ShownExplanation.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

class ExplanationRequestsTest : public PanelFixture
{
protected:
    void SetUp() override
    {
        PanelFixture::SetUp();
        PasteManager::shared().setRoutes({
            {RequestClassifiers::isExplanationRequest, ExplanationRequests::processExplanationRequest},
            {RequestClassifiers::isImprovementRequest, ExplanationRequests::processImprovementRequest},
        });
        // A window left open by an earlier test would satisfy the checks for a shown explanation,
        // and would break ReportsModelErrors, which expects none.
        if (shownExplanation())
            shownExplanation()->close();
    }

    static Task<> say(const QString& text, const QString& selection, ApplicationKind kind = ApplicationKind::editor)
    {
        return PasteManager::shared().processAndPasteText(
            {.text = text, .target = Application{.kind = kind}, .selection = selection}, {});
    }
};

TEST_F(ExplanationRequestsTest, ChoosesPromptAndTitleByContext)
{
    // The same words give a programming prompt in an editor but a plain one in mail, whereas
    // "Refactor this" counts as code even in mail.
    const struct
    {
        QString said;
        ApplicationKind kind;
        const char* beginning;
        QString title;
    } cases[] = {
        {u"Explain this"_s, ApplicationKind::editor,
         "You are a helpful programming assistant. The user has selected content and asked for an explanation.\n\n"
         "Selected content:\n```\n<%question%>\n```\n\nUser's question: \"Explain this\"\n\n",
         u"Code Explanation"_s},
        {u"Explain this"_s, ApplicationKind::mail,
         "The user has selected text and asked for an explanation.\n\nSelected text:\n<%question%>\n\n",
         u"Explanation"_s},
        {u"Refactor this"_s, ApplicationKind::mail,
         "You are a helpful programming assistant. The user has selected code and wants", u"Code Explanation"_s},
    };
    model.answer("/api/generate", reply("The answer."));
    for (const auto& [said, kind, beginning, title] : cases) {
        // The selection resembles a template placeholder. The prompts must keep it verbatim beside
        // the real question, so inserted text must not be expanded a second time.
        await(say(said, u"<%question%>"_s, kind));
        const QString prompt = QJsonDocument::fromJson(model.requests().back().body)[u"prompt"_s].toString();
        EXPECT_THAT(prompt.toStdString(), testing::StartsWith(beginning));
        ASSERT_TRUE(shownExplanation());
        EXPECT_EQ(shownExplanation()->windowTitle(), title);
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(ExplanationRequestsTest, ReportsModelErrors)
{
    model.answer("/api/generate", R"({"error": "broken"})", 500);
    // The failure reaches the caller as an exception and the user as an alert, so both are
    // checked.
    EXPECT_THROW(await(say(u"Explain this"_s, u"x = 1"_s)), Error);
    EXPECT_FALSE(shownExplanation());
    ASSERT_TRUE(shownAlert());
    press(u"OK"_s);
}

TEST_F(ExplanationRequestsTest, OffersToPasteMisunderstoodText)
{
    // Nothing resets this between the rounds, so "Return", which must not request a retry, has to
    // come first.
    std::optional<Transcript::Purpose> written;
    // Ends the connection when the test returns, because the lambda refers to a local variable
    // while the shared PasteManager lives on.
    const QObject scope;
    QObject::connect(&PasteManager::shared(), &PasteManager::retryRequested, &scope,
                     [&](const Transcript& transcript) { written = transcript.purpose; });
    for (const auto& [button, purpose] : {std::pair{u"Return"_s, std::optional<Transcript::Purpose>()},
                                          {u"Write It as Text"_s, Transcript::Purpose::text}}) {
        await(say(u"Explain this to Anna tomorrow"_s, {}, ApplicationKind::notes)); // must not delay the next request
        ASSERT_TRUE(shownAlert());
        press(button);
        EXPECT_TRUE(waitUntil([&] { return !shownAlert() && written == purpose; }));
    }
}
