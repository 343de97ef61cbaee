#include "ai/prompts/LanguageHelper.h"
#include "support/ScriptedDesktop.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(LanguageHelperTest, UsesTheDesktopLanguage)
{
    auto* desktop = new ScriptedDesktop;
    Desktop::install(std::unique_ptr<Desktop>(desktop));
    const struct
    {
        QStringList preferred;
        QString code;
        QString language;
    } cases[] = {
        {{u"en-GB"_s}, u"en"_s, u"English"_s},
        {{u"de-AT"_s, u"en"_s}, u"de"_s, u"German"_s},
        {{u"zh-TW"_s}, u"zh"_s, u"Traditional Chinese"_s},
        {{}, u"en"_s, u"English"_s},
    };
    for (const auto& [preferred, code, language] : cases) {
        desktop->languages = preferred;
        EXPECT_EQ(LanguageHelper::preferredLanguageCode(), code);
        EXPECT_EQ(LanguageHelper::preferredLanguage(), language);
    }
}
