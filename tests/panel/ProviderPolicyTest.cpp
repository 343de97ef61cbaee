/*
 * Checks how an organization's list of allowed providers limits the provider view: what it offers,
 * what replaces a forbidden choice, and which controls remain usable.
 */
#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/provider/AIProviderConfigView.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QPushButton>

using namespace Qt::StringLiterals;

TEST(ProviderPolicyTest, OffersOnlyAllowedProviders)
{
    // The rules are written before the settings and the view are first used.
    writeFile(
        AppPaths::supportDirectory() + u"/enterprise-config.plist"_s,
        R"(<plist version="1.0"><dict><key>allowedProviders</key><array><string>groq</string></array></dict></plist>)");
    install<SecretStore, ScriptedSecretStore>();
    Settings& settings = Settings::shared();
    settings.file().setValue(u"Quorin_EnterpriseAPIKeys"_s, QStringList{u"groq"_s});
    settings.aiProvider.set(int(AIProvider::openAI));

    const AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    auto* providers = controlNamed<QComboBox>(view, u"AI Provider"_s);
    QStringList offered;
    for (int i = 0; i < providers->count(); ++i)
        offered << providers->itemText(i);
    // Ollama is offered although the list names only groq, as it runs locally. The forbidden
    // OpenAI choice has already been replaced by Groq.
    EXPECT_EQ(offered, (QStringList{u"Groq"_s, u"Ollama (Local)"_s}));
    EXPECT_EQ(settings.aiProvider(), int(AIProvider::groq));
    EXPECT_TRUE(shows(view, u"Your organization doesn't allow OpenAI (ChatGPT)."_s));

    // Groq is selected already, so choosing it changes no value but must still clear the note.
    choose(providers, u"Groq"_s); // the user confirms it
    EXPECT_TRUE(waitUntil([&] { return !shows(view, u"doesn't allow"_s); }));
    EXPECT_TRUE(shows(view, u"Managed by your organization"_s));
    // With a managed key, a push button may be visible or enabled, but not both.
    for (const auto* button : view.findChildren<QPushButton*>())
        EXPECT_FALSE(button->isVisibleTo(&view) && button->isEnabled());
}
