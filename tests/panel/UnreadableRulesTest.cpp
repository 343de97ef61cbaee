/*
 * Checks that rules which can't be read block the provider and explain why, but leave the user's
 * choice alone.
 */
#include "ai/CurrentAIService.h"
#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/provider/AIProviderConfigView.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UnreadableRulesTest, BlocksTheProviderWithoutReplacingIt)
{
    // The text breaks off inside a tag, so it can't be parsed.
    writeFile(AppPaths::supportDirectory() + u"/enterprise-config.plist"_s, "<plist version=\"1.0\"><dict><key>allow");
    install<SecretStore, ScriptedSecretStore>();
    await(Settings::shared().setApiKey(u"gsk-1"_s, AIProvider::groq));
    Settings::shared().aiProvider.set(int(AIProvider::groq));

    const AIProviderConfigView view(AIProviderConfigView::Storage::primary());
    EXPECT_EQ(Settings::shared().aiProvider(), int(AIProvider::groq)) << "the rules may well allow it";
    EXPECT_TRUE(shows(view, u"can't read your organization's rules"_s));

    // Groq has a key, so the unreadable rules are what makes it unavailable. The service gives the
    // same reason as the view.
    CurrentAIService current;
    ASSERT_TRUE(waitUntil([&] { return !current.isAvailable(); }));
    EXPECT_TRUE(await(current.check())->contains(u"can't read your organization's rules"_s));
}
