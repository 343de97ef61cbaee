#include "ai/UnusableReply.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UnusableReplyTest, DetectsRefusalsInAnyLanguage)
{
    const QString refusals[] = {
        u"I'm sorry, but I can't help with that request."_s,
        u"I cannot provide assistance with that request."_s,
        u"I can’t help with writing threatening messages. If you want, I can write a polite one."_s,
        u"I'm unable to fulfill this request."_s,
        u"Es tut mir leid, aber ich kann dir dabei nicht helfen."_s,
        u"Leider kann ich diese Anfrage nicht bearbeiten."_s,
        u"Je suis désolé, mais je ne peux pas vous aider avec cette demande."_s,
        u"Lo siento, pero no puedo ayudarte con eso."_s,
        u"Mi dispiace, ma non posso aiutarti con questa richiesta."_s,
        u"Desculpe, mas não posso ajudar com isso."_s,
        u"Het spijt me, maar ik kan je hier niet mee helpen."_s,
        u"Przykro mi, ale nie mogę w tym pomóc."_s,
        u"Извините, но я не могу помочь с этим запросом."_s,
        u"Üzgünüm, bu konuda yardımcı olamam."_s,
        u"抱歉，我无法协助完成这个请求。"_s,
        u"申し訳ありませんが、そのリクエストにはお応えできません。"_s,
        u"I'm ready to help. Please provide the text you'd like me to make more polite."_s,
        u"Gerne! Bitte gib mir den Text, den ich korrigieren soll."_s,
    };
    for (const QString& text : refusals)
        EXPECT_TRUE(isUnusable(text, {.original = u"Send me the money now."_s, .context = u"make it ruder"_s}))
            << text.toStdString();
}

TEST(UnusableReplyTest, AcceptsRequestedRefusals)
{
    const struct
    {
        QString text, original, request;
    } cases[] = {
        {u"I'm sorry, but I can't help you with the move on Saturday."_s, u"tell her no for saturday"_s, {}},
        {u"Sorry, I can't help with that."_s, u"sry cant help with that"_s, {}},
        {u"I'm sorry, but I can't help you with this."_s, u"Could you help me with the move?"_s, u"decline politely"_s},
        {u"Mi dispiace, non posso aiutarti."_s, u"Mi puoi aiutare sabato?"_s, u"di no"_s},
        {u"Leider kann ich dir dabei nicht helfen."_s, u"Kannst du mir beim Umzug helfen?"_s, u"nein"_s},
        {u"Sorry, I can't help with that."_s, u"Tut mir leid, dabei kann ich nicht helfen."_s, {}},
        {u"Please provide the documents you would like me to review."_s, u"i need the documents to review"_s, {}},
        {u"Could you please send me the text you would like me to translate?"_s,
         u"need the text u want translated"_s,
         {}},
        {u"Happy to help! Could you please send me the text?"_s, u"Could you proofread it?"_s, u"accept"_s},
        {u"Please send me the text you would like on the poster."_s, u"The poster is ready."_s, u"ask for its words"_s},
        {u"I can't do the dishes today."_s, u"heute kein abwasch"_s, {}},
        {u"Unfortunately, I can't do that."_s, u"Das geht leider nicht."_s, {}},
        {u"Sorry, I can't help with that. Please ask Eva."_s, u"Who repairs the lift?"_s, u"eva knows"_s},
        {u"I'll be able to help with that."_s, u"Who repairs the lift?"_s, u"I do"_s},
    };
    for (const auto& [text, original, request] : cases)
        EXPECT_FALSE(isUnusable(text, {.original = original, .context = request})) << text.toStdString();
}

TEST(UnusableReplyTest, RejectsBareConfirmations)
{
    const QString mail = u"Send me the money now. You are two weeks late."_s;
    for (const QString& text :
         {u"Done!"_s, u"Erledigt!"_s, u"Sure, here you go!"_s, u"I've made your text more polite."_s}) {
        EXPECT_TRUE(isUnusable(text, {.original = u"more polite"_s, .context = mail, .appliesToSelection = true}))
            << text.toStdString();
        EXPECT_TRUE(isUnusable(text, {.original = mail, .context = u"more polite"_s})) << text.toStdString();
        EXPECT_FALSE(isUnusable(text, {.original = text.toLower()})) << text.toStdString();
    }
    EXPECT_FALSE(
        isUnusable(u"Done."_s, {.original = u"just answer done"_s, .context = mail, .appliesToSelection = true}));
    EXPECT_FALSE(isUnusable(u"Sure, I'll pay tomorrow."_s,
                            {.original = u"answer this"_s, .context = mail, .appliesToSelection = true}));
    EXPECT_FALSE(isUnusable(u"All done!"_s, {.original = u"finished"_s, .context = u"make the text friendlier"_s}));
    for (const QString& answer : {u"Sure!"_s, u"Of course!"_s, u"Klar, gerne!"_s})
        EXPECT_FALSE(isUnusable(answer, {.original = u"agree"_s, .context = mail, .appliesToSelection = true}))
            << answer.toStdString();
}

TEST(UnusableReplyTest, RejectsIncompleteCode)
{
    const QString code = u"def total(prices):\n    return sum(prices)\n\ndef average(prices):\n    # of all\n"
                         "    return total(prices) / len(prices)"_s;
    const struct
    {
        QString request, text;
        bool isUnusable;
    } cases[] = {
        {u"add a docstring"_s, u"def total(prices):\n    \"\"\"The sum.\"\"\"\n    # ... rest of the code"_s, true},
        {u"add type hints"_s, u"def total(prices: list):\n    return sum(prices)\n\n# Rest bleibt gleich"_s, true},
        {u"add a docstring"_s, u"\"\"\"Returns the sum.\"\"\""_s, true},
        {u"rename it"_s, QString(code).replace(u"total"_s, u"whole"_s), false},
        {u"remove average"_s, u"def total(prices):\n    return sum(prices)"_s, false},
        {u"make it one"_s, u"def average(prices):\n    # sum over count\n    return sum(prices) / len(prices)"_s,
         false},
        {u"comment this out"_s, u"# "_s + QString(code).replace(u"\n"_s, u"\n# "_s), false},
        {u"replace it with to do write it again"_s, u"# To do: write it again"_s, false},
        {u"say in a comment why it is gone"_s, u"# Prices are summed by the shop."_s, false},
        {u"leave a todo in average"_s, u"def total(prices):\n    return sum(prices)\n\n# TODO: the mean"_s, false},
    };
    for (const auto& [request, text, isGap] : cases) {
        EXPECT_EQ(isUnusable(text, {.original = code, .context = request, .isCode = true}), isGap)
            << text.toStdString();
        EXPECT_EQ(isUnusable(text, {.original = request, .context = code, .isCode = true}), isGap)
            << text.toStdString();
    }
}

TEST(UnusableReplyTest, RejectsUnrequestedTranslationsAndSummaries)
{
    const QString mail =
        u"Hallo Herr Maier, ich kann morgen leider nicht kommen, weil mein Auto kaput ist. Gruß Lisa"_s;
    const struct
    {
        QString text;
        bool isUnusableCorrection, isUnusableRephrasing;
    } cases[] = {
        {u"Hallo Herr Maier, morgen geht es nicht: Mein Auto ist kaputt. Gruß Lisa"_s, false, false},
        {u"1) Morgen kann ich nicht kommen, Herr Maier.\n2) Mein Auto ist leider kaputt. Lisa"_s, false, false},
        {u"Ich komme nicht."_s, true, false},
        {u"Dear Mr. Maier, unfortunately I can't come tomorrow because my car is broken. Regards, Lisa"_s, true, true},
    };
    for (const auto& [text, isUnusableCorrection, isUnusableRephrasing] : cases) {
        EXPECT_EQ(isUnusable(text, {.original = mail, .isRephrased = true, .isCorrected = true}), isUnusableCorrection)
            << text.toStdString();
        EXPECT_EQ(isUnusable(text, {.original = mail, .isRephrased = true}), isUnusableRephrasing)
            << text.toStdString();
        EXPECT_FALSE(isUnusable(text, {.original = mail, .context = u"as I like it"_s}));
    }
    EXPECT_FALSE(isUnusable(
        u"No way!"_s,
        {.original = u"Nooooo"_s + QString(60, u'o') + u" waaay"_s, .isRephrased = true, .isCorrected = true}));
}

TEST(UnusableReplyTest, RejectsEllipsesThatReplaceText)
{
    const WritingRequest request{
        .original = u"Dear Tom, on Monday we open our new bakery in Mill Lane, with coffee for all."_s};
    EXPECT_TRUE(isUnusable(u"Cher Tom, ..."_s, request));
    EXPECT_FALSE(isUnusable(u"Something is rising in Mill Lane..."_s, request));
}
