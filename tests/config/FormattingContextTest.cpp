/*
 * Checks that the language of a text is named in English, or not at all if the text is too short
 * or has no words, and that a format's name is that of its kind, without the target language.
 */
#include "config/FormattingContext.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(FormattingContextTest, NamesTheLanguageOfATextOrNone)
{
    const struct
    {
        const char* preferred;
        QString text;
        std::optional<QString> language;
    } cases[] = {
        {"en", u"Please tell Anna that the meeting is cancelled"_s, u"English"_s},
        {"en", u"Kannst du mir bitte den Bericht schicken?"_s, u"German"_s},
        {"en", u"Увидимся завтра в офисе"_s, u"Russian"_s},
        {"en", u"明天在办公室见，谢谢"_s, u"Chinese"_s},
        {"en", u"明天在辦公室見，謝謝"_s, u"Traditional Chinese"_s},
        // One sentence in two languages that hardly differ
        {"da", u"Vi ses i morgen på kontoret"_s, u"Danish"_s},
        {"sv", u"Vi ses imorgon på kontoret"_s, u"Swedish"_s},
        // Two words that look Estonian
        {"en", u"grazie mille"_s, {}},
        {"de", u"ok"_s, {}},
        {"en", u"12345 – 67"_s, {}},
        {"en", {}, {}},
    };
    for (const auto& [preferred, text, language] : cases) {
        // The preferred language decides between languages that hardly differ, so each case sets
        // it before detecting. LC_ALL takes precedence over the other locale variables, whatever
        // the machine uses.
        qputenv("LC_ALL", preferred);
        EXPECT_EQ(FormattingContext::detectLanguage(text), language) << text.toStdString();
    }
}

TEST(FormattingContextTest, AFormatIsStoredByTheNameOfItsKind)
{
    EXPECT_EQ(TextFormat(TextFormat::translation, u"French"_s).name(), u"translation"_s);
    EXPECT_EQ(TextFormat(TextFormat::terminal).name(), u"terminal"_s);
    EXPECT_EQ(TextFormat(TextFormat::rawPrompt).name(), u"rawPrompt"_s);
}
