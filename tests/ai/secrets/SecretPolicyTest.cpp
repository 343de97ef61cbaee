#include "ai/secrets/SecretScanningAIService.h"
#include "ai/secrets/SecretScanningError.h"
#include "base/AppPaths.h"
#include "base/Files.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(SecretPolicyTest, BlocksSecretsDefinedByTheOrganization)
{
    writeFile(AppPaths::supportDirectory() + u"/enterprise-config.plist"_s, R"(<?xml version="1.0" encoding="UTF-8"?>
        <plist version="1.0"><dict>
            <key>enforceSecretScanning</key><true/>
            <key>secretPatterns</key><dict><key>Project</key><string>Secret \w+</string></dict>
        </dict></plist>)");
    install<SecretStore, ScriptedSecretStore>();
    const auto model = std::make_shared<ScriptedModel>([] { return AIReply(); }, AIProvider::groq);
    SecretScanningAIService service(model);

    auto request = service.formatText(u"When does Secret Falcon start?"_s, {});
    EXPECT_TRUE(shownText().contains(u"Project: Sec••••"_s)) << shownText().toStdString();
    EXPECT_FALSE(shownButton(u"Send Anyway"_s));
    press(u"OK"_s);
    EXPECT_THROW(await(std::move(request)), SecretScanningError);
    EXPECT_EQ(model->prompts, QStringList());
}
