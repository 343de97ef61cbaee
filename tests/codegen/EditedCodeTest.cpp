/*
 * Checks how hasOnlyNewComments decides whether a newly generated file differs from the earlier
 * generated one in nothing but comments. It gets the user's edited file, the new file and only a
 * hash of the earlier one, so the earlier text has to be worked out from the other two.
 */
#include "codegen/files/EditedCode.h"

#include <gtest/gtest.h>
#include <QCryptographicHash>

using namespace Qt::StringLiterals;

TEST(EditedCodeTest, IgnoresCommentsWhenComparingTemplates)
{
    const QString earlier = u"// Prints\n// a total\nlet sum = 0; // euros\n\n/**\n * Adds\n */\nadd(1);\nadd(2);\n"_s;
    // Has the same three statements as the earlier text, while its comments are reworded, moved or
    // gone.
    const QString reworded = u"// Prints a sum\nlet sum = 0; // in euros\n\nadd(1);\n// The last one\nadd(2);\n"_s;
    const auto edit = [&](const QString& before, const QString& after) {
        return QString(earlier).replace(before, after);
    };
    const struct
    {
        const char* what;
        QString edited;
        QString generated;
        // Depends on the template alone: the user's own edits never make it false, but an added
        // print(sum) or a changed start value in the generated text does.
        bool isSameCode;
    } cases[] = {
        {"a changed line", edit(u"add(2)"_s, u"add(3)"_s), reworded, true},
        {"a new line", edit(u"add(1);"_s, u"add(0);\nadd(1);"_s), reworded, true},
        {"a removed line", edit(u"add(2);\n"_s, {}), reworded, true},
        {"a new line with a comment", edit(u"add(2);\n"_s, u"add(2);\n// Mine\nadd(3);\n"_s), reworded, true},
        {"new code in the template", edit(u"add(2)"_s, u"add(3)"_s), reworded + u"print(sum);\n"_s, false},
        {"changed code in the template", edit(u"add(2)"_s, u"add(3)"_s), edit(u"sum = 0"_s, u"sum = 1"_s), false},
    };
    const auto hashOf = [](const QString& text) {
        return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256).toHex();
    };
    for (const auto& [what, edited, generated, isSameCode] : cases)
        EXPECT_EQ(hasOnlyNewComments(edited, generated, hashOf(earlier)), isSameCode) << what;

    const QString schema = u"-- Runs at each start.\nCREATE TABLE film (id INTEGER);\n"_s;
    const QString newSchema =
        u"-- The server runs this file\n-- whenever it starts.\nCREATE TABLE film (id INTEGER);\n"_s;
    EXPECT_TRUE(hasOnlyNewComments(schema + u"CREATE INDEX mine ON film (id);\n"_s, newSchema, hashOf(schema)));

    // The edited text shares no line with this one, yet the generated text matches the hash as it
    // is.
    const QString airy = u"add(1);\n\n"_s.repeated(50);
    EXPECT_TRUE(hasOnlyNewComments(u"rewritten"_s, airy, hashOf(airy)));
}
