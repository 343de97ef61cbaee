/*
 * Checks that dictated greetings and closings get the commas and line breaks of a typed letter,
 * while similar sentences come back unchanged.
 */
#include "dictation/Salutations.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(SalutationsTest, WritesThemAsPeopleType)
{
    const struct
    {
        QString heard;
        QString typed;
    } cases[] = {
        {u"Hi, Laura."_s, u"Hi Laura,"_s},
        {u"Good morning, Mr. Brown."_s, u"Good morning Mr. Brown,"_s},
        {u"Hello, everybody."_s, u"Hello everybody,"_s},
        {u"Dear Anna,"_s, u"Dear Anna,"_s},
        {u"Kind regards, Tom."_s, u"Kind regards,\nTom"_s},
        {u"Yours sincerely Maria Keller."_s, u"Yours sincerely,\nMaria Keller"_s},
        {u"Best regards."_s, u"Best regards,"_s},
    };
    for (const auto& [heard, typed] : cases)
        EXPECT_EQ(withTypedSalutation(heard), typed);
    // These only resemble salutations: the text goes on after the name, no name follows, or, as in
    // "Best wishes from Boston.", the words after the closing aren't a signature.
    for (const QString& other :
         {u"Hello, I'm Tom."_s, u"Hi, Anna. Thanks."_s, u"Hello."_s, u"Hi, Laura. How are you?"_s, u"Hey, wait."_s,
          u"Best wishes from Boston."_s, u"Hello, World!"_s})
        EXPECT_EQ(withTypedSalutation(other), other);
}
