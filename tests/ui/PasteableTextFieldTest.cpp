/*
 * Inserts text at the cursor of a field with a limit, and checks the text, the cursor and what the
 * field announces on the way.
 */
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
    // The limit counts what a reader sees as characters, and 0 means no limit. The cursor counts
    // UTF-16 units: the emoji has 7, the accented letter 2 and the flag 4, so three characters end
    // at 13.
    const Case cases[] = {
        {0, u"abc"_s, 3, u"defghij"_s, u"abcdefghij"_s, 10},
        {3, u""_s, 0, u"👩🏽‍💻e\u0301🇩🇪x"_s, u"👩🏽‍💻e\u0301🇩🇪"_s, 13},
        {3, u"abc"_s, 1, u"x"_s, u"axb"_s, 2},
        {3, u"abc"_s, 3, u"x"_s, u"abc"_s, 3},
        // The accent combines with the last character, so the text isn't too long.
        {3, u"abe"_s, 3, u"\u0301"_s, u"abe\u0301"_s, 4},
    };
    for (const Case& testCase : cases) {
        PasteableTextField field;
        field.setMaxLength(testCase.maxLength);
        field.setText(testCase.before);
        field.setCursorPosition(testCase.cursor);
        QStringList announcedTexts;
        // Connected after setText(), so only the insertion is recorded.
        QObject::connect(&field, &QLineEdit::textChanged, [&](const QString& text) { announcedTexts.append(text); });
        field.insert(testCase.entered);
        EXPECT_EQ(field.text(), testCase.after);
        EXPECT_EQ(field.cursorPosition(), testCase.cursorAfter) << testCase.after.toStdString();
        for (const QString& text : announcedTexts)
            EXPECT_EQ(text, testCase.after) << "announced text beyond the limit";
    }
}
