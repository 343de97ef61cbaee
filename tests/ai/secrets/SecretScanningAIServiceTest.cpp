/*
 * Checks that SecretScanningAIService passes ordinary prompts straight to its model but holds back
 * those with a secret until the user answers an alert. A test starts a request, presses a button
 * while the request is still open, and only then awaits the outcome: a reply, or
 * SecretScanningError after a refusal. The prompts recorded by the scripted model show what really
 * got through. Consent outlives a single test, so each test that agrees to send something needs a
 * token of its own.
 */
#include "ai/secrets/SecretScanningAIService.h"
#include "ai/secrets/SecretScanningError.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "ui/windows/QuestionWindow.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Shared by the tests in which nobody presses "Send Anyway". If one of them did, later prompts
// with this token would pass without a question.
const QString token = u"glpat-"_s + u"7Qm4ZrT9xWb2KdV8nLs5"_s;

struct SecretScanningAIServiceTest : testing::Test
{
    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    std::shared_ptr<ScriptedModel> model =
        std::make_shared<ScriptedModel>([] { return AIReply{.text = u"reply"_s}; }, AIProvider::groq);
    // Must stay below the model, because members are initialized in the order of their
    // declaration. GoogleTest builds a new fixture for each test, so the model's list of prompts
    // starts empty.
    SecretScanningAIService service{model};
};

} // namespace

TEST_F(SecretScanningAIServiceTest, SendsOrdinaryTextWithoutAsking)
{
    EXPECT_EQ(await(service.formatText(u"Good morning"_s, {})), u"reply"_s);
    EXPECT_EQ(model->prompts, QStringList{u"Good morning"_s});
}

TEST_F(SecretScanningAIServiceTest, SendsSecretsOnlyWithConsent)
{
    // Other tests need another token, because the user's consent lasts until the process ends.
    const QString token = u"glpat-"_s + u"5Hn8JkP2cVb6RtY3eWq1"_s;
    // Not awaited yet: the request can't finish before a button is pressed, so awaiting it here
    // would block the test.
    auto declined = service.formatText(token, {});
    EXPECT_TRUE(shownText().contains(u"GitLab token: glpa••••"_s)) << shownText().toStdString();
    // The alert may show the first four characters, but never the whole token.
    EXPECT_FALSE(shownText().contains(token));
    press(u"Don't Send"_s);
    EXPECT_THROW(await(std::move(declined)), SecretScanningError);
    EXPECT_EQ(model->prompts, QStringList());

    auto agreed = service.formatText(token, {});
    press(u"Send Anyway"_s);
    EXPECT_EQ(await(std::move(agreed)), u"reply"_s);
    EXPECT_EQ(model->prompts, QStringList{token});

    // The next question in a chat contains the earlier ones.
    const QString next = token + u"\nAnd who uses it?"_s;
    // No button is pressed here. The consent belongs to the token, not to the exact prompt, so a
    // longer text around it passes.
    EXPECT_EQ(await(service.formatText(next, {})), u"reply"_s);
    const QString other = u"glpat-"_s + u"9Xk2LmN4pQr7StV1wYz3"_s;
    // One agreed token doesn't cover a new one in the same prompt.
    auto withAnother = service.formatText(next + other, {});
    press(u"Don't Send"_s);
    EXPECT_THROW(await(std::move(withAnother)), SecretScanningError);

    // The consent above was given for groq. The same token needs a new answer when it would go to
    // another provider.
    const auto vendor = std::make_shared<ScriptedModel>([] { return AIReply{.text = u"reply"_s}; }, AIProvider::openAI);
    SecretScanningAIService elsewhere(vendor);
    auto toAnother = elsewhere.formatText(token, {});
    press(u"Don't Send"_s);
    EXPECT_THROW(await(std::move(toAnother)), SecretScanningError);
}

TEST_F(SecretScanningAIServiceTest, AsksOnceForTwoOpenRequests)
{
    const QString token = u"glpat-"_s + u"3Rt6YuI9oPa2SdF5gHj8"_s;
    auto first = service.formatText(token, {});
    auto second = service.formatText(u"Who uses "_s + token, {});
    // A single press must complete both requests, although their texts differ, because they
    // contain the same token.
    press(u"Send Anyway"_s);
    EXPECT_EQ(await(std::move(first)), u"reply"_s);
    EXPECT_EQ(await(std::move(second)), u"reply"_s);
    EXPECT_FALSE(shownAlert());
}

TEST_F(SecretScanningAIServiceTest, DetectsTheUsersStoredKeys)
{
    const QString key = u"QmZrTxWbKdVnLsQmZrTxWbKdVnLsQmZr"_s;
    // The key has no telling prefix, so it passes as ordinary text until it is stored in the
    // settings.
    EXPECT_EQ(await(service.formatText(key, {})), u"reply"_s);
    await(Settings::shared().setApiKey(key, AIProvider::mistral));
    // A stored key that is just a common word must not hold back each sentence with that word in
    // it.
    await(Settings::shared().setApiKey(u"none"_s, AIProvider::groq));
    EXPECT_EQ(await(service.formatText(u"There is none."_s, {})), u"reply"_s);

    auto request = service.formatText(u"Why is %1 refused?"_s.arg(key), {});
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownText().contains(u"Mistral API key: QmZr••••"_s)) << shownText().toStdString();
    press(u"Don't Send"_s);
    EXPECT_THROW(await(std::move(request)), SecretScanningError);
}

TEST_F(SecretScanningAIServiceTest, WithholdsSecretsWhenNobodyAnswers)
{
    std::stop_source stop;
    auto stopped = service.formatText(token, {}, stop.get_token());
    stop.request_stop();
    try {
        await(std::move(stopped));
        ADD_FAILURE() << "sent";
    } catch (const SecretScanningError&) {
        // Stopping a request must differ from declining it: only an AIServiceError of the kind
        // "cancelled" is right here.
        ADD_FAILURE() << "the user didn't decline";
    } catch (const AIServiceError& error) {
        EXPECT_EQ(error.kind, AIServiceError::Kind::cancelled);
    }

    // With nobody there to press a button, the request has to fail by itself, or await() would
    // never return.
    setUserPresent(false);
    EXPECT_THROW(await(service.formatText(token, {})), SecretScanningError);
    setUserPresent(true);
    EXPECT_EQ(model->prompts, QStringList());
}

TEST_F(SecretScanningAIServiceTest, FindsSecretsInSelectedText)
{
    // The typed text is harmless. The token comes from the selection, which is part of the prompt
    // in these formats.
    for (const TextFormat format : {TextFormat::code, TextFormat::email}) {
        auto request = service.formatText(u"Rename this"_s, {.appType = format, .selectedCode = token});
        press(u"Don't Send"_s);
        EXPECT_THROW(await(std::move(request)), SecretScanningError);
    }

    // In a terminal, the selection isn't part of the prompt.
    EXPECT_EQ(await(service.formatText(u"Hello"_s, {.appType = TextFormat::terminal, .selectedCode = token})),
              u"reply"_s);
    EXPECT_EQ(model->prompts, QStringList{u"Hello"_s});
}
