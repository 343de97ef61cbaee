/*
 * Feeds sample output of Go, Gradle, Maven and javac to the parser and compares the extracted
 * errors with expected values. Paths must come out relative to the project folder, and repeated
 * messages must collapse into one error. The last test goes through `resultOf()` instead, which
 * also decides whether a failed command says anything about the code.
 */
#include "generators/backend/CompilerErrors.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(CompilerErrorsTest, FindsTheFileForEachError)
{
    // An empty file name means that the line must not count as an error, as with warnings. The
    // space and brackets in the folder's name would break a parser that splits at spaces or puts
    // the folder unescaped into a regular expression.
    const std::pair<const char*, const char*> cases[] = {
        {"internal/prices/gross.go:4:15: undefined: tax", "internal/prices/gross.go"},
        {"./main.go:3:1: syntax error: non-declaration statement outside function body", "main.go"},
        {"go.mod:7: unknown directive: requir", "go.mod"},
        {"/home/a b/[x]/src/main/java/com/app/A.java:12: error: cannot find symbol", "src/main/java/com/app/A.java"},
        {"[ERROR] /home/a b/[x]/src/main/java/com/app/A.java:[12,5] ';' expected", "src/main/java/com/app/A.java"},
        {"[ant:javac] [/home/a b/[x]/src/A.java]:3: error: x", "src/A.java"},
        {"Build file '/home/a b/[x]/build.gradle' line: 3", "build.gradle"},
        {"[WARNING] /home/a b/[x]/src/A.java:[1,1] deprecated", ""},
        {"/home/a b/[x]/src/A.java:3: warning: [removal] x", ""},
        {"# bookshelf/internal/prices", ""},
    };
    for (const auto& [line, file] : cases) {
        // Maven repeats every message.
        const auto errors =
            CompilerErrors::parseBuildErrors(u"%1\n%1\n"_s.arg(QLatin1String(line)), u"/home/a b/[x]"_s);
        EXPECT_EQ(errors.size(), *file ? 1 : 0) << line;
        // `value(0)` gives a default error for an empty list, so lines without an error compare as
        // "".
        EXPECT_EQ(errors.value(0).file.toStdString(), file);
    }
}

TEST(CompilerErrorsTest, IncludesTheMissingSymbol)
{
    const std::pair<const char*, const char*> outputs[] = {
        {"[ERROR] /a/A.java:[5,9] cannot find symbol\n[ERROR]   symbol:   class Book\n[ERROR]   location: class A\n",
         "[ERROR] A.java:[5,9] cannot find symbol: class Book"},
        {"/a/A.java:5: error: cannot find symbol\n  Book b;\n  ^\n  symbol:   class Book\n  location: class A\n",
         "A.java:5: error: cannot find symbol: class Book"},
    };
    for (const auto& [output, line] : outputs) {
        // The symbol stands on a later line than the error, so it has to be joined to the right
        // one even when the whole output is repeated.
        const auto errors = CompilerErrors::parseBuildErrors(QString::fromLatin1(output).repeated(2), u"/a"_s);
        ASSERT_EQ(errors.size(), 1);
        EXPECT_EQ(errors.first().line.toStdString(), line);
    }
}

TEST(CompilerErrorsTest, IgnoresNetworkFailures)
{
    // Both commands fail with status 1, but a failed download says nothing about the generated
    // code.
    for (const char* output : {"go: github.com/gin-gonic/gin@v1.9.1: Get \"x\": dial tcp: lookup x: no such host",
                               "[FATAL] Non-resolvable parent POM for a: Could not transfer artifact b"})
        EXPECT_EQ(CompilerErrors::resultOf({.status = 1, .output = output, .errors = {}}, u"/a"_s).outcome,
                  BuildResult::Outcome::notChecked);
}
