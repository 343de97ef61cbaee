#include "dictation/Replacement.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
struct Case
{
    QString selection;
    QString text;
    QString result;
};

void check(const Case& expected, bool isCode)
{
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
    const Case cases[] = {
        {u"\tMon\tTue\n9\tArt\t\n"_s, u"Mon\tWed\n9\tArt"_s, u"\tMon\tWed\n9\tArt\t\n"_s},
        {u"\tMon\tTue\t\n"_s, u"Time\tMon\tTue"_s, u"Time\tMon\tTue\t\n"_s},
        {u"\t\tTue\n"_s, u"Mon\tTue"_s, u"\tMon\tTue\n"_s},
        {u"\tMon\n9\tKunst\n"_s, u"| | Mon |\n|---|---|\n| 9 | **Art** |"_s, u"\tMon\n9\tArt\n"_s},
        {u"Brot\t3\nMilch\t1\n"_s, u"| | |\n|---|---|\n| Bread | 3 |\n| Milk | 1 |"_s, u"Bread\t3\nMilk\t1\n"_s},
        {u"fees"_s, u"| Tom |\n|---|\n| 40 |"_s, u"| Tom |\n|---|\n| 40 |"_s},
    };
    for (const auto& [selection, text, result] : cases)
        EXPECT_EQ(replacementForCells(selection, text).toStdString(), result.toStdString());
}

TEST(ReplacementTest, PreservesCodeIndentation)
{
    const QString loop = u"    s = 0\n    for g in all:\n        s += g\n"_s;
    const QString renamed = u"    t = 0\n    for g in all:\n        t += g\n"_s;
    const QString condition = u"    if (a) {\n        b();\n    }\n"_s;
    const QString negated = u"    if (!a) {\n        b();\n    }\n"_s;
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
        // The selection begins after the indentation
        {u"s = 0\n    return s"_s, u"    t = 0\n    return t"_s, u"t = 0\n    return t"_s},
        {u"s = 0\n    return s"_s, u"t = 0\nreturn t"_s, u"t = 0\n    return t"_s},
        {u"if a:\n        b()"_s, u"if a:  # so\n    b()"_s, u"if a:  # so\n        b()"_s},
        // The second line is removed
        {u"x := 1\n\t\tf(x)\n\t}"_s, u"f(1)\n\t}"_s, u"f(1)\n\t}"_s},
        {u"if a:\n        if b:\n            c()"_s, u"if a and b:\n    c()"_s, u"if a and b:\n        c()"_s},
        {u"if a:\n        b()"_s, u"if c:\n    d()"_s, u"if c:\n        d()"_s},
        {u"if a:\n        b()"_s, u"if c:\n        d()"_s, u"if c:\n        d()"_s},
        {u"if a:\n        b()"_s, u"e()\nif a:\n    b()"_s, u"e()\n    if a:\n        b()"_s},
        {u"f(a,\n      b)"_s, u"try:\n    f(a,\n      b)\nfinally:\n    c()"_s,
         u"try:\n        f(a,\n          b)\n    finally:\n        c()"_s},
        {u"def f():\n    return 1"_s, u"def g():\n    return 2\n\ng()"_s, u"def g():\n    return 2\n\ng()"_s},
        {loop, u"s = 0\nfor g in all:\n    s += g"_s, loop}, // nothing had to be changed
        // "Indent this"
        {u"s = 0\nreturn s\n"_s, u"    s = 0\n    return s"_s, u"    s = 0\n    return s\n"_s},
        {{}, u"    return s"_s, u"    return s"_s},
        {u"\n"_s, u"def f():\n    return 1"_s, u"def f():\n    return 1\n"_s},
    };
    for (const Case& expected : cases)
        check(expected, true);
}

TEST(ReplacementTest, SeparatesCodeFromEarlierCode)
{
    const QString method = u"def b():\n    return 2"_s;
    const struct
    {
        QString last, code, result;
    } cases[] = {
        {u"def a():\n    return 1"_s, method, u"\ndef b():\n    return 2"_s},
        {u"    def a():\n        return 1"_s, method, u"\n    def b():\n        return 2"_s},
        {u"x = 1  # so:"_s, u"y = 2"_s, u"\ny = 2"_s},
        {u"# First step:"_s, u"y = 2"_s, u"\ny = 2"_s},
        {u"x = a[len(a) // 2]"_s, u"y = 2"_s, u"\ny = 2"_s},
        {u"    for a in b:"_s, u"c(a)"_s, u"\n        c(a)"_s},
        {u"\tif a {"_s, u"c(a)"_s, u"\n\t\tc(a)"_s},
        {u"\tx()\n"_s, u"y()"_s, u"\ty()\n"_s}, // replaced a line
        {u"\tx();"_s, u"if (a) {\n    if (b)\n        c();\n}"_s, u"\n\tif (a) {\n\t\tif (b)\n\t\t\tc();\n\t}"_s},
        {u"\tx();"_s, u"if (a)\n  if (b)\n    c(d,  e);"_s, u"\n\tif (a)\n\t\tif (b)\n\t\t\tc(d,  e);"_s},
        {u"    x()\n    "_s, u"y()"_s, u"y()\n    "_s}, // is before another statement
        {u"x = a"_s, u"* 2"_s, u" * 2"_s},
        {u"x ="_s, u"2"_s, u" 2"_s},
        {u"x = a"_s, u".strip()"_s, u".strip()"_s},
        {u"f(a"_s, u", b)"_s, u", b)"_s},
        {u"    return 1"_s, method, u"\ndef b():\n    return 2"_s},
    };
    for (const auto& [last, code, result] : cases)
        EXPECT_EQ(codeAfter(last, code).toStdString(), result.toStdString()) << last.toStdString();
}

TEST(ReplacementTest, FitsCodeIntoItsLine)
{
    const QString function = u"def a(b):\n    return b"_s;
    const QString method = u"def a(self):\n    return 1"_s;
    const QString decorated = u"@cache\nasync def a(\n    b,\n) -> int:\n    return b"_s;
    const QString print = u"print(a)"_s;
    const QString braces = u"int a() {\n    return 1;\n}"_s;
    const struct
    {
        QString line, code, result;
        QString after = {};
    } cases[] = {
        // In Python, only the indentation shows that a function isn't part of the last one.
        {u"    return 1"_s, function, u'\n' + function},
        {u"    "_s, function, u'\n' + function},
        {u"    "_s, decorated, u'\n' + decorated},
        {u"    "_s, u"class A(B):\n    c = 1"_s, u"\nclass A(B):\n    c = 1"_s},
        {u"    "_s, u"class Meta:\n    c = 1"_s, u"class Meta:\n        c = 1"_s},
        {u"        "_s, method, u"\n    def a(self):\n        return 1"_s},
        {u"    "_s, method, u"def a(self):\n        return 1"_s},
        {u"class A:"_s, method, u"\n    def a(self):\n        return 1"_s},
        // The next line must not become part of the new function.
        {u"    "_s, function, u"def a(b):\n        return b"_s, u"\n\n    return a(1)\n"_s},
        {u"        "_s, function, u"\n    def a(b):\n        return b"_s, u"\n    c = 1"_s},
        {u"        return 1"_s, function, u"\n    def a(b):\n        return b"_s, u"\n\n    def c(self):"_s},
        {u"    return 1"_s, function, u'\n' + function, u"\n\ndef c():"_s},
        // The cursor is at the start of a line with text.
        {u""_s, function, function + u'\n', u"import b\nc = 1"_s},
        {u"    "_s, function, u"def a(b):\n        return b\n    "_s, u"c = 1"_s},
        {u""_s, u"import a"_s, u"import a\n"_s, u"import b"_s},
        {u""_s, u"a"_s, u"a"_s, u" + b"_s},
        {u""_s, u"a"_s, u"a"_s, u".b()"_s},
        // In other languages, the line is inside of brackets.
        {u"    return 1;"_s, braces, u"\n    int a() {\n        return 1;\n    }"_s},
        {u"    "_s, braces, u"int a() {\n        return 1;\n    }"_s},
        {u"    "_s, u"if a:\n    b()"_s, u"if a:\n        b()"_s},
        {u"  "_s, u"ports:\n  - 80"_s, u"ports:\n    - 80"_s},

        {u"    a = 1"_s, print, u"\n    print(a)"_s},
        {u"    a = 1  # it's \"one\"."_s, print, u"\n    print(a)"_s},
        {u"#include <vector>"_s, braces, u'\n' + braces},
        {u"    "_s, print, print},
        {u""_s, print, print},
        // The user has begun the line.
        {u"    a ="_s, print, print},
        {u"    return "_s, print, print},
        {u"    self."_s, print, print},
        {u"    f(b"_s, print, print},
        {u"    std::"_s, print, print},
        {u"    a = \"b"_s, print, print},
        {u"    const a = "_s, braces, u"int a() {\n        return 1;\n    }"_s},
        {u"    return a"_s, u"* 2"_s, u" * 2"_s},
    };
    for (const auto& [line, code, result, after] : cases)
        EXPECT_EQ(codeInLine(line, code, after).toStdString(), result.toStdString())
            << line.toStdString() << '|' << after.toStdString();
}

TEST(ReplacementTest, FindsTheIndentationBeforeASelection)
{
    const std::pair<QString, QString> cases[] = {
        {u"def a():\n        return 1"_s, u"    "_s},
        {u"def a():\n    return 1"_s, {}},
        {u"if a:\n      if b:\n        c()"_s, u"    "_s},
        {u"a()\n\tb()"_s, u"\t"_s},
        {u"    a()\n    b()"_s, {}},
        {u"a()"_s, {}},
    };
    for (const auto& [selection, indentation] : cases)
        EXPECT_EQ(indentationBefore(selection).toStdString(), indentation.toStdString()) << selection.toStdString();
}
