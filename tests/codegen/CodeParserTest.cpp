#include "codegen/files/replies/CodeParser.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const QStringList patterns = {u"echo "_s, u"print("_s, u"#include"_s};
} // namespace

TEST(CodeParserTest, TakesTheCodeOutOfAReply)
{
    const QString python = uR"(import sys

def main():
    print(sys.argv)

main())"_s;
    const QString writesReadme = uR"(import pathlib
pathlib.Path("README.md").write_text("""
```bash
./run
```
""")
print("written"))"_s;
    const struct
    {
        const char* what;
        QString reply;
        QString code;
    } cases[] = {
        {"the first block", u"Here it is:\n```python\n"_s + python + u"\n```\nRun it:\n```bash\npython3 x.py\n```"_s,
         python},
        {"a tag with signs", u"```c++\n#include <iostream>\nint main() {}\n```"_s,
         u"#include <iostream>\nint main() {}"_s},
        {"a block in a list", u"1. Save this:\n\n   ```python\n   if x:\n\n       print(x)\n   ```\n2. Run it."_s,
         u"if x:\n\n    print(x)"_s},
        {"a block that is never closed", u"Sure, here is the script:\n\n```\n"_s + python, python},
        {"a fence that closes what none opened", python + u"\n```\nThis prints the arguments."_s, python},
        {"a fence behind the last word", u"```python\n"_s + python + u"```\nHave fun!"_s, python},
        {"fences in a string", u"```python\n"_s + writesReadme + u"\n```"_s, writesReadme},
        {"a fence that ends a string", u"```python\nprint(\"\"\"\n```bash\n./run\n```\"\"\")\n```\nDone."_s,
         u"print(\"\"\"\n```bash\n./run\n```\"\"\")"_s},
        {"fences in a string of bare code", u"#!/usr/bin/env python3\n"_s + writesReadme,
         u"#!/usr/bin/env python3\n"_s + writesReadme},
        {"a heading before the block", u"# Arguments\r\n\r\n```python\r\nprint(1)\r\n```"_s, u"print(1)"_s},
        {"words around bare code",
         u"I wrote this for you\n\n"_s + python + u"\n\nRun it with ./x.py (needs Python 3).\n- no options\nEnjoy!"_s,
         python},
        {"what a lost fence leaves", u"bash\n#!/bin/bash\necho hi"_s, u"#!/bin/bash\necho hi"_s},
        {"a heading before bare code", u"# Greeting\n\nThis greets.\n\n#!/bin/bash\necho hi"_s,
         u"#!/bin/bash\necho hi"_s},
        {"a script that writes another", u"echo hi\ncat > a <<EOF\n#!/bin/bash\nEOF"_s,
         u"echo hi\ncat > a <<EOF\n#!/bin/bash\nEOF"_s},
        {"a block after bare code", u"#!/bin/bash\necho hi\n\nRun it:\n\n```bash\n./hi.sh\n```\nEnjoy!"_s,
         u"#!/bin/bash\necho hi"_s},
        {"an example after bare code", u"#!/bin/bash\necho hi\n\nUsage:\n./hi.sh"_s, u"#!/bin/bash\necho hi"_s},
        {"a last line without any sign", u"#!/bin/bash\ncp -r src backup\necho \"All files are in the backup now\""_s,
         u"#!/bin/bash\ncp -r src backup\necho \"All files are in the backup now\""_s},
        {"a call of one name", u"#!/bin/bash\nmain() {\n  echo hi\n}\nmain"_s,
         u"#!/bin/bash\nmain() {\n  echo hi\n}\nmain"_s},
        {"a call of a name with signs", u"#!/usr/bin/env pwsh\nfunction Show-Report { 1 }\nShow-Report"_s,
         u"#!/usr/bin/env pwsh\nfunction Show-Report { 1 }\nShow-Report"_s},
        {"a call of a capital name", u"#!/usr/bin/env ruby\nrequire 'thor'\nReport::Main.start ARGV"_s,
         u"#!/usr/bin/env ruby\nrequire 'thor'\nReport::Main.start ARGV"_s},
        {"thoughts", u"<think>```python\nprint(0)\n```</think>\n```python\nprint(1)\n```"_s, u"print(1)"_s},
        {"a thought that never ended, with code", u"<think>So:\n```python\nprint(1)\n```"_s, u"print(1)"_s},
        {"a thought that never ended", u"<think>I could import sys and print(1)"_s, u""_s},
        {"a refusal", u"I'm sorry, but I can't help with that request."_s, u""_s},
        {"nothing", u" \n"_s, u""_s},
        {"a class begun twice", u"class A {\nclass A {\n  int a;\n}\n}"_s, u"class A {\n  int a;\n}"_s},
        {"classes of the same name in others",
         u"class A:\n    class Meta:\n        x = 1\nclass B:\n    class Meta:\n        x = 2"_s,
         u"class A:\n    class Meta:\n        x = 1\nclass B:\n    class Meta:\n        x = 2"_s},
    };
    for (const auto& [what, reply, code] : cases)
        EXPECT_EQ(CodeParser::cleanCodeResponse(reply, patterns).toStdString(), code.toStdString()) << what;
}

TEST(CodeParserTest, BareCodeKeepsItsBeginning)
{
    const QString files[] = {
        u"DIR=\"backup\"\nrm -rf \"$DIR\"/old"_s,
        u"CREATE TABLE notes\n(id INTEGER);"_s,
        u"PORT=3000\nHOST=localhost"_s,
        u"Column(\n  children: [],\n)"_s,
        u"Widget build(BuildContext context) {\n  return child;\n}"_s,
        u"User = get_user_model()\nprint(User)"_s,
        u"Set-StrictMode -Version Latest\n$x = 1"_s,
    };
    for (const QString& file : files) {
        for (const QString& words : {u""_s, u"Sure! Here is the file (as asked):\n\nFile: src/a\n"_s})
            EXPECT_EQ(CodeParser::cleanCodeResponse(words + file, patterns).toStdString(), file.toStdString());
    }
}

TEST(CodeParserTest, TakesTheRestOfAFile)
{
    const QString rest = u"        return total\n\nmain()"_s;
    const std::pair<const char*, QString> replies[] = {
        {"bare", rest},
        {"after a thought", u"<think>Where was I?</think>\n"_s + rest + u"\n"_s},
        {"fenced", u"```python\n"_s + rest + u"\n```"_s},
        {"with the closing fence of the first reply", rest + u"\n```\nThis sums them up."_s},
        {"with a last remark", rest + u"\n\nThe script is complete now"_s},
    };
    for (const auto& [what, reply] : replies)
        EXPECT_EQ(CodeParser::cleanContinuation(reply, patterns).toStdString(), rest.toStdString()) << what;
    EXPECT_EQ(CodeParser::cleanContinuation(u"I'm sorry, but the file is complete already."_s, patterns), u""_s);
}

TEST(CodeParserTest, KnowsAFileThatWasCutOff)
{
    const QString start = u"some lines of a program\n"_s;
    const char* const complete[] = {
        "#endif",
        "end if",
        "/* done */",
        "exit $?",
        "# all in lowercase",
        "puts list.empty?",
        "cp -r src backup/",
        "main \"$@\"",
        "print(\"{\")",
        "case $1 in\n-h) usage ;;\nesac",
    };
    for (const char* end : complete)
        EXPECT_TRUE(CodeParser::isCodeComplete(start + QString::fromLatin1(end))) << end;
    const char* const cutOff[] = {
        "if", "x =", "print(", "for x in y:", "a &&", "return", "ok ?", "function f() {", "/*", "a,", "list(csv.rea",
    };
    for (const char* end : cutOff)
        EXPECT_FALSE(CodeParser::isCodeComplete(start + QString::fromLatin1(end))) << end;
    EXPECT_FALSE(CodeParser::isCodeComplete(u"int x;"_s));
}

TEST(CodeParserTest, RefusesWhatIsNoFile)
{
    EXPECT_TRUE(CodeParser::isValidCodeResponse(u"# Create the folder\nmkdir -p backup"_s));
    EXPECT_FALSE(CodeParser::isValidCodeResponse(u"#!/bin/bash"_s));
    EXPECT_FALSE(CodeParser::isValidCodeResponse(u"CRITICAL: Output ONLY code. Do NOT explain anything."_s));
}
