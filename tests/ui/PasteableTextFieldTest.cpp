#include "ui/controls/PasteableTextField.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PasteableTextFieldTest, LimitsTextByVisibleCharacters)
{
    struct Case
    {
        int maxLength;
        QString before;
        int cursor;
        QString entered;
        QString after;
        int cursorAfter;
    };
    const Case cases[] = {
        {0, u"abc"_s, 3, u"defghij"_s, u"abcdefghij"_s, 10},
        {3, u""_s, 0, u"👩🏽‍💻e\u0301🇩🇪x"_s, u"👩🏽‍💻e\u0301🇩🇪"_s, 13},
        {3, u"abc"_s, 1, u"x"_s, u"axb"_s, 2},
        {3, u"abc"_s, 3, u"x"_s, u"abc"_s, 3},
        // The accent combines with the last character, so the text isn't too long.
        {3, u"abe"_s, 3, u"\u0301"_s, u"abe\u0301"_s, 4},
    };
    for (const Case& one : cases) {
        PasteableTextField field;
        field.setMaxLength(one.maxLength);
        field.setText(one.before);
        field.setCursorPosition(one.cursor);
        QStringList heard;
        QObject::connect(&field, &QLineEdit::textChanged, [&](const QString& text) { heard.append(text); });
        field.insert(one.entered);
        EXPECT_EQ(field.text(), one.after);
        EXPECT_EQ(field.cursorPosition(), one.cursorAfter) << one.after.toStdString();
        for (const QString& text : heard)
            EXPECT_EQ(text, one.after) << "a text beyond the limit was announced";
    }
}
