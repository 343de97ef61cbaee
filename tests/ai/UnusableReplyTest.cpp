#include "ai/UnusableReply.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UnusableReplyTest, ARefusalIsNoTextInAnyLanguage)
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
    };
    for (const QString& text : refusals)
        EXPECT_TRUE(isUnusable(text, {.original = u"Send me the money now."_s, .order = u"make it ruder"_s}))
            << text.toStdString();
}

TEST(UnusableReplyTest, WhatTheUserWantsToSayIsNoRefusal)
{
    const struct
    {
        QString text, original, order;
    } cases[] = {
        {u"I'm sorry, but I can't help you with the move on Saturday."_s, u"tell her no for saturday"_s, {}},
        {u"Sorry, I can't help with that."_s, u"sry cant help with that"_s, {}},
        {u"I'm sorry, but I can't help you with this."_s, u"Could you help me with the move?"_s, u"decline politely"_s},
        {u"Sorry, I can't help with that."_s, u"Tut mir leid, dabei kann ich nicht helfen."_s, {}},
        {u"Please provide the documents you would like me to review."_s, u"i need the documents to review"_s, {}},
        {u"I can't do the dishes today."_s, u"heute kein abwasch"_s, {}},
    };
    for (const auto& [text, original, order] : cases)
        EXPECT_FALSE(isUnusable(text, {.original = original, .order = order})) << text.toStdString();
}
