/*
 * Checks which language the user's list of languages leads to, both as a code and in the
 * instruction that is added to a prompt.
 */
#include "config/LanguageHelper.h"
#include "config/Settings.h"
#include "support/ScriptedDesktop.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(LanguageHelperTest, AnswersAreAskedForInTheUsersLanguage)
{
    auto* desktop = new ScriptedDesktop;
    Desktop::install(std::unique_ptr<Desktop>(desktop));
    // A region matters for the instruction but not for the code: "zh-TW" gives "zh" and
    // Traditional Chinese. A user who dictates in English gets English answers despite "de".
    // English alone, or an empty list, needs no instruction.
    const struct
    {
        QStringList preferred;
        QString code;
        QString language;
        bool speaksEnglish = false;
    } cases[] = {
        {{u"en-GB"_s}, u"en"_s, {}},
        {{u"de-AT"_s, u"en"_s}, u"de"_s, u"German"_s},
        {{u"de"_s}, u"de"_s, u"English"_s, true},
        {{u"en"_s}, u"en"_s, {}, true},
        {{u"zh-TW"_s}, u"zh"_s, u"Traditional Chinese"_s},
        {{}, u"en"_s, {}},
    };
    for (const auto& [preferred, code, language, speaksEnglish] : cases) {
        desktop->languages = preferred;
        Settings::shared().useEnglishSpeechRecognition.set(speaksEnglish);
        EXPECT_EQ(LanguageHelper::preferredLanguageCode(), code);
        const QString instruction =
            u"\n\nCRITICAL: Your entire response MUST be in "_s + language + u". Do not use any other language."_s;
        EXPECT_EQ(LanguageHelper::responseLanguageInstruction(), language.isEmpty() ? QString() : instruction);
    }
}
