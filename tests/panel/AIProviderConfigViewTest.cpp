/*
 * Drives the provider settings view through its visible controls and checks what reaches the
 * settings, the secret store and the other views. Ollama is played by a local HTTP server whose
 * paths stand for different installations, while keys go into a scripted store that can be locked
 * or refuse writes. Most results arrive through the event loop, so the tests wait for a text to
 * appear before they compare the stored values. The fixture doesn't reset the shared settings, so
 * the tests choose their provider before they build a view.
 */
#include "panel/provider/AIProviderConfigView.h"

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"

#include <gtest/gtest.h>
#include <QLineEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

class AIProviderConfigViewTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        secrets = install<SecretStore, ScriptedSecretStore>();
        qputenv("https_proxy", "http://127.0.0.1:9"); // keys from the tests must not reach a vendor
    }

    // Compares visibility relative to the view, so it also finds buttons in a view that was never
    // shown. Nothing is reported if no button matches; the caller has to check the effect.
    static void click(const AIProviderConfigView& view, const QString& button)
    {
        for (auto* candidate : view.findChildren<QPushButton*>())
            if (candidate->isVisibleTo(&view) && candidate->text() == button)
                candidate->click();
    }

    /// Opens the dialog, replaces the text in its field, and saves.
    static void enterKey(const AIProviderConfigView& view, const QString& button, const QString& key)
    {
        click(view, button);
        ASSERT_TRUE(waitUntil(shownAlert)) << button.toStdString();
        // The dialog must give the focus to its key field when it opens, because the field is
        // found that way and not by name.
        auto* field = qobject_cast<QLineEdit*>(shownAlert()->focusWidget());
        EXPECT_EQ(field->echoMode(), QLineEdit::Password);
        field->setText(key);
        press(u"Save"_s);
        // Lets queued work run before the caller looks at the store and the labels.
        turnEventLoop();
    }

    static inline ScriptedSecretStore* secrets;
    Settings& settings = Settings::shared();
};

TEST_F(AIProviderConfigViewTest, ReplacesOnlyUnavailableModels)
{
    HttpServer server;
    server.answer("/full/api/tags", R"({"models": [{"name": "qwen3:8b"}, {"name": "llama3.2:latest"}]})");
    // The name finder:1b doesn't reveal an embedding model, so only the capabilities can rule it
    // out. The list under /vectors has no capabilities, and there the name has to be enough.
    server.answer("/newer/api/tags", R"({"models": [{"name": "nomic-embed-text:latest", "capabilities": ["embedding"]},
        {"name": "finder:1b", "capabilities": ["embedding"]}, {"name": "qwen3:8b", "capabilities": ["completion"]}]})");
    server.answer("/vectors/api/tags", R"({"models": [{"name": "nomic-embed-text:latest"}]})");
    server.answer("/mixed/api/tags", R"({"models": [{"name": "gpt-oss:120b-cloud"}, {"name": "qwen3:8b"}]})");
    server.answer("/clouds/api/tags", R"({"models": [{"name": "gpt-oss:120b-cloud"}]})");
    server.answer("/empty/api/tags", R"({"models": []})");
    server.answer("/other/api/tags", "<html>Welcome</html>");
    // A stored name without a tag counts as installed: "llama3.2" matches "llama3.2:latest" and
    // stays. "mistral" isn't in the lists, so it gives way to qwen3:8b, even under /mixed, where a
    // cloud model comes first. A cloud model is kept if it was stored, but never picked as a
    // replacement: under /clouds "mistral" remains. Without a usable answer the stored name
    // remains too.
    const struct
    {
        QString address;
        QString stored;
        QString status;
        QString explanation;
        QString expected;
    } cases[] = {
        {server.url() + u"/full"_s, u"llama3.2"_s, u"Running"_s, {}, u"llama3.2"_s},
        {server.url() + u"/full"_s, u"mistral"_s, u"Running"_s, {}, u"qwen3:8b"_s},
        {server.url() + u"/newer"_s, u"mistral"_s, u"Running"_s, {}, u"qwen3:8b"_s},
        {server.url() + u"/mixed"_s, u"mistral"_s, u"Running"_s, {}, u"qwen3:8b"_s},
        {server.url() + u"/mixed"_s, u"gpt-oss:120b-cloud"_s, u"Running"_s, {}, u"gpt-oss:120b-cloud"_s},
        {server.url() + u"/clouds"_s, u"mistral"_s, u"Running"_s, {}, u"mistral"_s},
        {server.url() + u"/vectors"_s, u"mistral"_s, u"No model yet"_s, u"in a terminal"_s, u"mistral"_s},
        {server.url() + u"/empty"_s, u"mistral"_s, u"No model yet"_s, u"in a terminal"_s, u"mistral"_s},
        {server.url() + u"/other"_s, u"mistral"_s, u"Not connected"_s, u"another program"_s, u"mistral"_s},
        {u"http://127.0.0.1:9"_s, u"mistral"_s, u"Not connected"_s, u"isn't running"_s, u"mistral"_s},
        {u"my server"_s, u"mistral"_s, u"Not connected"_s, u"its address"_s, u"mistral"_s},
    };
    for (const auto& [address, stored, status, explanation, expected] : cases) {
        SCOPED_TRACE(address.toStdString());
        settings.ollamaBaseURL.set(address);
        settings.ollamaModel.set(stored);
        settings.aiProvider.set(int(AIProvider::ollama));
        AIProviderConfigView view(AIProviderConfigView::Storage::primary());
        view.show();
        // The list of models arrives asynchronously. The stored model may only be compared once
        // the status shows that the answer was handled.
        EXPECT_TRUE(waitUntil([&] { return shows(view, status); }));
        // An empty explanation is contained in every label, so this line matters for the cases
        // that have a text.
        EXPECT_TRUE(shows(view, explanation));
        EXPECT_EQ(settings.ollamaModel(), expected);
    }
}

TEST_F(AIProviderConfigViewTest, FindsNewlyInstalledModelsAndAppliesTheSelection)
{
    HttpServer server;
    // Two answers for the same path: the first request finds no models, a later one finds two.
    // Nothing in the test asks again, so the view has to repeat the request by itself to get from
    // "No model yet" to "Running".
    server.answer("/api/tags", R"({"models": []})");
    server.answer("/api/tags", R"({"models": [{"name": "llama3.2:latest"}, {"name": "qwen3:8b"}]})");
    settings.ollamaBaseURL.set(server.url());
    settings.ollamaModel.set(u"llama3.2"_s);
    settings.aiProvider.set(int(AIProvider::appleIntelligence));
    // Created before the selection, to prove that an existing service object picks up the new
    // model without being rebuilt.
    CurrentAIService current;
    AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    view.show();
    EXPECT_TRUE(shows(view, u"This computer doesn't have Apple Intelligence."_s));

    choose(controlNamed<QComboBox>(view, u"AI Provider"_s), u"Ollama (Local)"_s);
    EXPECT_TRUE(waitUntil([&] { return shows(view, u"No model yet"_s); }));
    EXPECT_TRUE(waitUntil([&] { return shows(view, u"Running"_s); }));
    choose(controlNamed<QComboBox>(view, u"Model"_s), u"qwen3:8b"_s);
    EXPECT_TRUE(waitUntil([&] { return current.get()->model() == u"qwen3:8b"_s; }));
}

TEST_F(AIProviderConfigViewTest, OffersAppleIntelligenceOnlyIfChosen)
{
    // The judge keeps a different provider throughout, so its view must not offer Apple
    // Intelligence even while the primary view does.
    settings.judgeProvider.set(int(AIProvider::anthropic));
    for (const AIProvider chosen : {AIProvider::appleIntelligence, AIProvider::ollama}) {
        settings.aiProvider.set(int(chosen));
        const AIProviderConfigView primary(AIProviderConfigView::Storage::primary());
        const AIProviderConfigView judge(AIProviderConfigView::Storage::judge());
        const auto offers = [](const AIProviderConfigView& view) {
            return controlNamed<QComboBox>(view, u"AI Provider"_s)->findText(u"Apple Intelligence"_s) >= 0;
        };
        EXPECT_EQ(offers(primary), chosen == AIProvider::appleIntelligence);
        EXPECT_FALSE(offers(judge));
    }
}

TEST_F(AIProviderConfigViewTest, PreservesAnUnknownProviderUntilReplaced)
{
    constexpr int newerVersions = 99;
    settings.aiProvider.set(newerVersions);
    const AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    // Merely opening the view must not overwrite a number that it can't interpret. The value
    // changes only after the user picks a provider.
    EXPECT_EQ(settings.aiProvider(), newerVersions);
    EXPECT_TRUE(shows(view, u"Choose your AI provider again"_s));
    choose(controlNamed<QComboBox>(view, u"AI Provider"_s), u"Groq"_s);
    EXPECT_EQ(settings.aiProvider(), int(AIProvider::groq));
}

TEST_F(AIProviderConfigViewTest, SavesReplacesAndDeletesKeys)
{
    settings.aiProvider.set(int(AIProvider::groq));
    settings.judgeProvider.set(int(AIProvider::groq));
    const AIProviderConfigView primary(AIProviderConfigView::Storage::primary());
    const AIProviderConfigView judge(AIProviderConfigView::Storage::judge());
    int changes = 0;
    const auto connection = QObject::connect(&settings, &Settings::apiKeyChanged, [&] { ++changes; });
    // The steps build on each other. The first entry loses its outer whitespace and its inner line
    // break and is stored as "gsk-1". Entering the same key again leaves the count at 1, so it
    // sends no signal. A blank entry deletes the key, which counts as the third change and brings
    // back the "Set…" button.
    const struct
    {
        QString button;
        QString entered;
        QString stored;
        QString status;
        int changes;
    } steps[] = {
        {u"Set…"_s, u" \n gsk-\n1 \n"_s, u"gsk-1"_s, u"Saved"_s, 1},
        {u"Change…"_s, u"gsk-1"_s, u"gsk-1"_s, u"Saved"_s, 1},
        {u"Change…"_s, u"gsk-2"_s, u"gsk-2"_s, u"Saved"_s, 2},
        {u"Change…"_s, u"  "_s, {}, u"Missing"_s, 3},
    };
    for (const auto& step : steps) {
        // Must be worked out before the key is entered, because the signal raises the counter
        // during that call. In the first step 1 differs from 0, so a check of the key is expected;
        // in the second both are 1, and in the last the status is "Missing".
        const bool isNewKey = step.changes != changes && step.status == u"Saved";
        SCOPED_TRACE(step.entered.toStdString());
        enterKey(primary, step.button, step.entered);
        EXPECT_EQ(secrets->secrets.value(u"GroqAPIKey"_s), step.stored);
        EXPECT_EQ(changes, step.changes);
        EXPECT_TRUE(shows(primary, step.status));
        // The judge uses the same provider, so its view has to follow a key that was entered in
        // the other one.
        EXPECT_TRUE(shows(judge, step.status));
        // The check of a new key fails to reach the service because the suite points the proxy at
        // a local port.
        EXPECT_TRUE(!isNewKey || waitUntil([&] { return shows(primary, u"Quorin can't reach Groq"_s); }))
            << "the result of checking a new key isn't shown";
    }
    // The settings outlive this test, but the lambda refers to its local counter.
    QObject::disconnect(connection);

    secrets->refusesWrites = true;
    enterKey(primary, u"Set…"_s, u"gsk-3"_s);
    ASSERT_TRUE(shownAlert()) << "the user thinks that the key was saved";
    secrets->refusesWrites = false;
    // The key isn't typed again, so the alert has to remember the one that couldn't be written.
    press(u"Try Again"_s);
    EXPECT_TRUE(waitUntil([] { return secrets->secrets.value(u"GroqAPIKey"_s) == u"gsk-3"; }));
}

TEST_F(AIProviderConfigViewTest, DoubleClickingOpensOneDialog)
{
    settings.aiProvider.set(int(AIProvider::mistral));
    AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    view.show();
    click(view, u"Set…"_s);
    // The second click comes before the first dialog is answered. One "Cancel" must then be enough
    // to leave no dialog behind.
    click(view, u"Set…"_s);
    press(u"Cancel"_s);
    EXPECT_TRUE(staysSo([] { return !shownAlert(); }, 10ms));
}

TEST_F(AIProviderConfigViewTest, FindsTheKeyAfterUnlockingTheKeyring)
{
    // Replaces the whole map, so keys from earlier tests are gone.
    secrets->secrets = {{u"PerplexityAPIKey"_s, u"pplx-1"_s}};
    secrets->isLocked = true;
    settings.aiProvider.set(int(AIProvider::perplexity));
    const AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    EXPECT_TRUE(shows(view, u"Unlock your keyring"_s));
    // The view isn't rebuilt or clicked after this, so it has to notice the unlocking itself.
    secrets->unlock();
    EXPECT_TRUE(waitUntil([&] { return shows(view, u"Saved"_s); }));
}
