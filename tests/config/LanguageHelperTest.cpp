#include "config/LanguageHelper.h"
#include "config/Settings.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(LanguageHelperTest, AnswersAreAskedForInTheUsersLanguage)
{
    const struct
    {
        const char* preferred;
        QString code;
        QString language;
        bool speaksEnglish = false;
    } cases[] = {
        {"en_GB", u"en"_s, {}},
        {"de_AT", u"de"_s, u"German"_s},
        {"de", u"de"_s, u"English"_s, true},
        {"en", u"en"_s, {}, true},
        {"zh_TW", u"zh"_s, u"Traditional Chinese"_s},
        {"C", u"en"_s, {}},
    };
    for (const auto& [preferred, code, language, speaksEnglish] : cases) {
        qputenv("LC_ALL", preferred);
        Settings::shared().useEnglishSpeechRecognition.set(speaksEnglish);
        EXPECT_EQ(LanguageHelper::preferredLanguageCode(), code);
        const QString instruction =
            u"\n\nCRITICAL: Your entire response MUST be in "_s + language + u". Do not use any other language."_s;
        EXPECT_EQ(LanguageHelper::responseLanguageInstruction(), language.isEmpty() ? QString() : instruction);
    }
}
