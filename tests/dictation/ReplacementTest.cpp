/*
 * Compares the results of three functions that fit a new text into the place of a selection with
 * exact expected strings. The tables cover spacing and final punctuation in prose, columns in
 * tab-separated cells, and indentation in code. Prose and code rows go through the same helper and
 * differ only in the flag it passes on; the other two tables call their functions directly. No row
 * prepares anything for another, so rows can be added or moved freely.
 */
#include "dictation/Replacement.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Rows are filled by position and all three fields are strings, so swapped values still compile.
// In the table for codeInLine(), the first field holds the indentation of the line instead of a
// selection.
struct Case
{
    QString selection;
    QString text;
    QString result;
};

void check(const Case& expected, bool isCode)
{
    // GoogleTest prints std::string as readable text, which it doesn't do for QString. EXPECT
    // rather than ASSERT lets the remaining rows run after a mismatch.
    EXPECT_EQ(replacementFor(expected.selection, expected.text, isCode).toStdString(), expected.result.toStdString());
}
} // namespace

TEST(ReplacementTest, PreservesSpacingAndPunctuation)
{
    const Case cases[] = {
        {u"I be late. "_s, u"I will be late."_s, u"I will be late. "_s},
        {u" I be late."_s, u"I will be late."_s, u" I will be late."_s},
        {u"\n\nI be late.\r\n"_s, u"I will be late."_s, u"\n\nI will be late.\r\n"_s},
        {u"\n"_s, u"I will be late."_s, u"I will be late.\n"_s},
        {u" "_s, u"very"_s, u" very "_s},
        {u","_s, u"and then"_s, u" and then"_s},
        {u","_s, u";"_s, u";"_s},
        {u"Tuesday "_s, u"Monday."_s, u"Monday "_s},
        {u"Tuesday"_s, u"Monday or Friday."_s, u"Monday or Friday"_s},
        {u"Tuesday."_s, u"Monday."_s, u"Monday."_s},
        {u"Tuesday"_s, u"Really?"_s, u"Really?"_s},
        {u"Tuesday"_s, u"3 p.m."_s, u"3 p.m."_s},
        {u"TODO"_s, u"Anna will bring the cake."_s, u"Anna will bring the cake."_s},
        {u"see you"_s, u"See you."_s, u"See you."_s},
        {{}, u"I will be late."_s, u"I will be late."_s},
    };
    for (const Case& expected : cases)
        check(expected, false);
}

TEST(ReplacementTest, KeepsCellsInTheirColumns)
{
    // Empty outer cells must come back, or the values shift sideways. For "\t\tTue" the answer
    // "Mon\tTue" lacks one of three columns, so it gets one tab, not two; "Time\tMon\tTue" fills
    // the first column and gets none in front. Markdown tables become tab-separated rows without
    // the divider, bold marks or an empty header, unless the selection was the single cell "fees".
    const Case cases[] = {
        {u"\tMon\tTue\n9\tArt\t\n"_s, u"Mon\tWed\n9\tArt"_s, u"\tMon\tWed\n9\tArt\t\n"_s},
        {u"\tMon\tTue\t\n"_s, u"Time\tMon\tTue"_s, u"Time\tMon\tTue\t\n"_s},
        {u"\t\tTue\n"_s, u"Mon\tTue"_s, u"\tMon\tTue\n"_s},
        {u"\tMon\n9\tKunst\n"_s, u"| | Mon |\n|---|---|\n| 9 | **Art** |"_s, u"\tMon\n9\tArt\n"_s},
        {u"Brot\t3\nMilch\t1\n"_s, u"| | |\n|---|---|\n| Bread | 3 |\n| Milk | 1 |"_s, u"Bread\t3\nMilk\t1\n"_s},
        {u"fees"_s, u"| Tom |\n|---|\n| 40 |"_s, u"| Tom |\n|---|\n| 40 |"_s},
        {{}, u"Food and drinks."_s, u"Food and drinks"_s},
        {{}, u"Call Anna. She knows."_s, u"Call Anna. She knows."_s},
        {u"Open."_s, u"Paid."_s, u"Paid."_s},
    };
    for (const auto& [selection, text, result] : cases)
        EXPECT_EQ(replacementForCells(selection, text).toStdString(), result.toStdString());
}

TEST(ReplacementTest, PreservesCodeIndentation)
{
    // The rows using this block vary how much of its four-space base indentation the answer has
    // lost: nothing, the first line's, or every line's. All must lead to the same result,
    // including the final line break.
    const QString loop = u"    s = 0\n    for g in all:\n        s += g\n"_s;
    const QString renamed = u"    t = 0\n    for g in all:\n        t += g\n"_s;
    const QString condition = u"    if (a) {\n        b();\n    }\n"_s;
    const QString negated = u"    if (!a) {\n        b();\n    }\n"_s;
    // An answer's indentation step is translated too: after "\tx()", four spaces inside the new
    // loop become one more tab. If the selection starts in the middle of a line, the hidden
    // indentation follows from the later lines: "if a:" with b() at eight spaces, answered with
    // d() at four, means four are missing, so d() moves to eight. With "def f():" both bodies are
    // at four, so nothing is added.
    const Case cases[] = {
        {u"."_s, u"->"_s, u"->"_s},
        {loop, u"    t = 0\n    for g in all:\n        t += g"_s, renamed},
        {loop, u"t = 0\n    for g in all:\n        t += g"_s, renamed},
        {loop, u"t = 0\nfor g in all:\n    t += g"_s, renamed},
        {condition, u"if (!a) {\n        b();\n    }"_s, negated},
        {condition, u"if (!a) {\n    b();\n}"_s, negated},
        // A later line is indented less than the first
        {u"        b();\n    } else {\n"_s, u"c();\n    } else {"_s, u"        c();\n    } else {\n"_s},
        {u"        b();\n    } else {\n"_s, u"c();\n} else {"_s, u"        c();\n    } else {\n"_s},
        {u"        x = 1\n    y = 2\n"_s, u"a = 1\n    b = 2"_s, u"        a = 1\n    b = 2\n"_s},
        {u"\tx()\n}\n"_s, u"y()\n}"_s, u"\ty()\n}\n"_s},
        {u"    x()\n"_s, u"for y in z:\n    x(y)"_s, u"    for y in z:\n        x(y)\n"_s},
        {u"\tx()\n"_s, u"for y in z:\n    x(y)\nx()"_s, u"\tfor y in z:\n\t\tx(y)\n\tx()\n"_s},
        // A line becomes a block
        {loop, u"if all:\n    s = 0\n    for g in all:\n        s += g"_s,
         u"    if all:\n        s = 0\n        for g in all:\n            s += g\n"_s},
        {loop, u"if all:\n        s = 0\n        for g in all:\n            s += g"_s,
         u"    if all:\n        s = 0\n        for g in all:\n            s += g\n"_s},
        // A single line becomes several
        {u"    b();\n"_s, u"if (a)\n    b();"_s, u"    if (a)\n        b();\n"_s},
        {u"    b();\n"_s, u"if (a) {\n        b();\n    }"_s, u"    if (a) {\n        b();\n    }\n"_s},
        {u"b();"_s, u"if (a)\n    b();"_s, u"if (a)\n    b();"_s},
        // Only the indentation changes
        {u"  a;\n  if (b) {\n  c;\n  }\n  }\n"_s, u"    a;\n    if (b) {\n      c;\n    }\n  }"_s,
         u"    a;\n    if (b) {\n      c;\n    }\n  }\n"_s},
        {u"s = 0\nreturn s\n"_s, u"    s = 0\n    return s"_s, u"    s = 0\n    return s\n"_s},
        {u"\n\tif a:\n\t\tb()\n"_s, u"    if a:\n        b()"_s, u"\n    if a:\n        b()\n"_s},
        // A block in YAML
        {u"a:\n  bcd: 1\n"_s, u"a:\n  b: 1"_s, u"a:\n  b: 1\n"_s},
        // The selection begins after the indentation
        {u"s = 0\n    return s"_s, u"    t = 0\n    return t"_s, u"t = 0\n    return t"_s},
        {u"s = 0\n    return s"_s, u"t = 0\nreturn t"_s, u"t = 0\n    return t"_s},
        // The second line is removed
        {u"x := 1\n\t\tf(x)\n\t}"_s, u"f(1)\n\t}"_s, u"f(1)\n\t}"_s},
        {u"if a:\n        if b:\n            c()"_s, u"if a and b:\n    c()"_s, u"if a and b:\n        c()"_s},
        {u"if a:\n        b()"_s, u"if c:\n    d()"_s, u"if c:\n        d()"_s},
        {u"if a:\n        b()"_s, u"if c:\n        d()"_s, u"if c:\n        d()"_s},
        {u"if a:\n        b()"_s, u"e()\nif a:\n    b()"_s, u"e()\n    if a:\n        b()"_s},
        {u"def f():\n    return 1"_s, u"def g():\n    return 2\n\ng()"_s, u"def g():\n    return 2\n\ng()"_s},
        {loop, u"s = 0\nfor g in all:\n    s += g"_s, loop}, // nothing had to be changed
        {{}, u"    return s"_s, u"    return s"_s},
        {u"\n"_s, u"def f():\n    return 1"_s, u"def f():\n    return 1\n"_s},
    };
    for (const Case& expected : cases)
        check(expected, true);
}

TEST(ReplacementTest, IndentsCodeLikeItsLine)
{
    // The first line gets no indentation, because the given one already stands before it. Later
    // lines do, except blank ones: with four spaces, b() moves from four to eight and c() from
    // zero to four. After a tab, each two-space step becomes a tab, while the double space inside
    // the call stays.
    const Case cases[] = {
        {u""_s, u"if a:\n    b()"_s, u"if a:\n    b()"_s},
        {u"    "_s, u"if a:\n    b()\n\nc()"_s, u"if a:\n        b()\n\n    c()"_s},
        {u"\t"_s, u"if (a) {\n  if (b)\n    c(d,  e);\n}"_s, u"if (a) {\n\t\tif (b)\n\t\t\tc(d,  e);\n\t}"_s},
    };
    for (const auto& [indentation, code, result] : cases)
        EXPECT_EQ(codeInLine(indentation, code).toStdString(), result.toStdString());
}
