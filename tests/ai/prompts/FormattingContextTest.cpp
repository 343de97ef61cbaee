#include "ai/prompts/FormattingContext.h"
#include "support/ScriptedDesktop.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(FormattingContextTest, DetectsTheLanguageWhenCertain)
{
    auto* desktop = new ScriptedDesktop;
    Desktop::install(std::unique_ptr<Desktop>(desktop));
    const struct
    {
        QString preferred;
        QString text;
        std::optional<QString> language;
    } cases[] = {
        {u"en"_s, u"Please tell Anna that the meeting is cancelled"_s, u"English"_s},
        {u"en"_s, u"Kannst du mir bitte den Bericht schicken?"_s, u"German"_s},
        {u"en"_s, u"Увидимся завтра в офисе"_s, u"Russian"_s},
        {u"en"_s, u"明天在办公室见，谢谢"_s, u"Chinese"_s},
        {u"en"_s, u"明天在辦公室見，謝謝"_s, u"Traditional Chinese"_s},
        // The same sentence in two very similar languages
        {u"da"_s, u"Vi ses i morgen på kontoret"_s, u"Danish"_s},
        {u"sv"_s, u"Vi ses imorgon på kontoret"_s, u"Swedish"_s},
        // Two words that look like Estonian
        {u"en"_s, u"grazie mille"_s, {}},
        {u"de"_s, u"ok"_s, {}},
        {u"en"_s, u"12345 – 67"_s, {}},
        {u"en"_s, {}, {}},
    };
    for (const auto& [preferred, text, language] : cases) {
        desktop->languages = {preferred};
        EXPECT_EQ(FormattingContext::detectLanguage(text), language) << text.toStdString();
    }
}

TEST(FormattingContextTest, ReturnsTextFormatNames)
{
    EXPECT_EQ(TextFormat(TextFormat::translation, u"French"_s).name(), u"translation"_s);
    EXPECT_EQ(TextFormat(TextFormat::terminal).name(), u"terminal"_s);
    EXPECT_EQ(TextFormat(TextFormat::rawPrompt).name(), u"rawPrompt"_s);
}
