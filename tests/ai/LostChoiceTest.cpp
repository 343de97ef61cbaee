#include "ai/CurrentAIService.h"
#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(LostChoiceTest, UsesNoModelUntilAProviderIsChosen)
{
    install<SecretStore, ScriptedSecretStore>()->secrets = {{u"OpenAIAPIKey"_s, u"old key"_s}};
    writeFile(AppPaths::supportDirectory() + u"/settings.json"_s, R"({"aiProvider": 5, "ollamaMo)");
    CurrentAIService current;
    ASSERT_FALSE(current.isAvailable());
    EXPECT_EQ(await(current.check()), qtTrId("aiService.choiceLost"));

    Settings::shared().aiProvider.set(int(AIProvider::groq));
    EXPECT_TRUE(waitUntil([&] { return current.get()->provider() == AIProvider::openAI; }));
}
