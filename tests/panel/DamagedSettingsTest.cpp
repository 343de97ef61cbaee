/*
 * Checks that the provider view admits a lost choice when the settings file can't be parsed, and
 * that choosing a provider clears the message.
 */
#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/provider/AIProviderConfigView.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(DamagedSettingsTest, ExplainsWhyNoProviderIsChosen)
{
    install<SecretStore, ScriptedSecretStore>();
    // The comma between the two members is missing, so the whole file is invalid JSON. It must be
    // written before the view is built.
    writeFile(AppPaths::supportDirectory() + u"/settings.json"_s, R"({"holdKey": "F12" "aiProvider": 5})");
    const AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    EXPECT_TRUE(shows(view, qtTrId("aiService.choiceLost")));
    auto* providers = controlNamed<QComboBox>(view, u"AI Provider"_s);
    EXPECT_EQ(providers->currentText(), QString());
    choose(providers, u"Ollama (Local)"_s);
    EXPECT_FALSE(shows(view, qtTrId("aiService.choiceLost")));
}
