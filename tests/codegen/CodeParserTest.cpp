/*
 * Checks how code is taken out of a model's reply and how it's judged, using plain strings without
 * a model or files. Tables pair samples with the expected result, and a mismatch is reported with
 * its sample while the loop goes on. The first tests clean replies and choose between blocks, the
 * later ones cover continuations, cut-off endings, placeholders and patches. Many samples have a
 * near twin with the opposite result, so a rule changed for one of them can easily break the
 * other.
 */
#include "codegen/files/replies/CodeParser.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Hints of code that are handed to the parser. Some samples, such as the CREATE TABLE one, contain
// none of them and must still be recognised.
const QStringList patterns = {u"echo "_s, u"print("_s, u"#include"_s};
// The ending matters where a reply holds several blocks, as it decides which tag fits.
const QString path = u"notes.py"_s;
} // namespace

TEST(CodeParserTest, ExtractsCodeFromReplies)
{
    const QString python = uR"(import sys

def main():
    print(sys.argv)

main())"_s;
    // Valid Python whose string holds fences of its own. Stopping at the first closing fence would
    // cut the program inside the string.
    const QString writesReadme = uR"(import pathlib
pathlib.Path("README.md").write_text("""
```bash
./run
```
""")
print("written"))"_s;
    // Some samples differ in one detail. A cat command that opens the block and writes a file is
    // reduced to the file's text, but one that follows echo hi belongs to the script and stays. A
    // class line begun twice is dropped once, along with one closing brace, while Meta inside both
    // A and B is no repetition.
    const struct
    {
        const char* what;
        // For the block in a list, the fence's own three spaces come off each line, so the seven
        // before print(x) become four and the nesting is kept.
        QString reply;
        // Empty if the reply holds nothing to use. A thought that never ended gives nothing even
        // though it mentions print(, one of the patterns, but a fenced block inside such a thought
        // is still taken.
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
        {"a fence after the last word", u"```python\n"_s + python + u"```\nHave fun!"_s, python},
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
        {"what a web page leaves", u"bash\nCopy code\n#!/bin/bash\necho hi"_s, u"#!/bin/bash\necho hi"_s},
        {"other marks of code", u"[PYTHON]\nprint(1)\n[/PYTHON]\nIt prints 1."_s, u"print(1)"_s},
        {"a command that writes the file",
         u"```bash\ncat > hi.sh << 'EOF'\n#!/bin/bash\necho hi\nEOF\nchmod +x hi.sh\n```"_s, u"#!/bin/bash\necho hi"_s},
        {"the end of a turn", u"#!/bin/bash\necho hi<|im_end|>"_s, u"#!/bin/bash\necho hi"_s},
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
        {"words that are data", u"=pod\n\nCounts.\n\n=cut\n\nLOOP:\nnext LOOP;\n\n__END__\n\nThis is the first line."_s,
         u"=pod\n\nCounts.\n\n=cut\n\nLOOP:\nnext LOOP;\n\n__END__\n\nThis is the first line."_s},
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
    // Compared as std::string because GoogleTest prints that as readable text, with a diff if
    // there are several lines.
    for (const auto& [what, reply, code] : cases)
        EXPECT_EQ(CodeParser::cleanCodeResponse(reply, patterns, path).toStdString(), code.toStdString()) << what;
}

TEST(CodeParserTest, RemovesTextAroundCode)
{
    // Each file has lines that look like remarks, headings or fences but belong to it, such as
    // Usage: in a here-document, Found: as a Go label, or blank lines within a quoted awk program.
    // Cutting at the first of them would shorten the file, so it matters whether a string, comment
    // or here-document is still open.
    const std::pair<QString, QString> files[] = {
        {u"largest_files.sh"_s, uR"(#!/bin/bash
usage() {
    cat <<EOF
Shows the largest files.

Usage:
./largest_files.sh FOLDER
EOF
}
echo "Report

This report is short." > report.txt
du -a "$1" | sort -rn | awk '{ print $2 }

END { print NR }')"_s},
        {u"hook.sh"_s, u"#!/bin/sh\ncat <<\\EOF\n\nError: This is not allowed.\nEOF"_s},
        {u"notes.js"_s, u"const help = `\nShows notes.\n\nUsage: it's notes FILE\n\nThe file isn't changed.\n`;\n"
                        u"/**\n * ```\n * show()\n * ```\n */\nconst show = () => 'a'\n  + ('b')"_s},
        {u"main.go"_s,
         u"func main() {\n\tfind()\n\nFound:\n\tfmt.Print(help)\n}\n\nconst help = `Finds \\\n\nUsage:\n`"_s},
        {u"notes.py"_s, uR"(TEMPLATE = """
# Report

```
{disk}
```

The report ends here.
"""
print(TEMPLATE))"_s},
        {u"tidy.pl"_s, u"print 1;\n\n__END__\n\n=head1 NAME\n\nThis tool tidies files.\n\n=cut"_s},
        {u"count.c"_s, u"/*\nCounts lines.\n\nUsage: count FILE\n*/\nint main(void)\n{\n    return 0;\n}"_s},
        {u"Dockerfile"_s, u"FROM node:18\n\nRUN npm ci\n\nCMD [\"npm\", \"start\"]"_s},
        {u"App.vue"_s, u"<template>\n<p>\n\nWelcome to the club\n\n</p>\n</template>"_s},
    };
    // Remarks that must vanish completely. They contain commands, fences, lists and a German
    // sentence, so the end of the file can't be found by English phrases alone, nor by the last
    // line that looks like code.
    const QString closings[] = {
        u""_s,
        u"\n\nTo run the script, save it and type:\n\nchmod +x %1\n./%1 ."_s,
        u"\n\nThis file does the following:\n\n1. It reads its arguments.\n\nYou can run it with:\n\n./%1"_s,
        u"\n\nUsage:\n./%1 ~/Downloads"_s,
        u"\n\n### How to run\n\nchmod +x %1\n./%1 ."_s,
        u"\n\n**How it works:**\n- It reads (all) arguments.\n\nLet me know if you need more!"_s,
        u"\n\nSave this as %1, then:\n\n```bash\nchmod +x %1\n./%1\n```"_s,
        u"\n\nUm sie auszuführen, geben Sie ein:\n\n./%1"_s,
    };
    for (const auto& [file, code] : files) {
        for (const QString& closing : closings) {
            // Nine files, eight closings and five forms make 360 replies. One form has lost its
            // opening fence, and the last one starts with an install command in a block of its
            // own, which mustn't be chosen.
            for (const QString& form : {u"%1"_s, u"Here's what you need:\n\n%1"_s, u"```\n%1\n```"_s, u"%1\n```"_s,
                                        u"Install this first:\n```bash\npip install requests\n```\n```\n%1\n```"_s}) {
                // Each %1 is filled before the parts are joined. In a joined text, a single arg()
                // call would also put the code into the closing, because it replaces every %1.
                const QString reply = form.arg(code) + closing.arg(file);
                EXPECT_EQ(CodeParser::cleanCodeResponse(reply, patterns, file).toStdString(), code.toStdString())
                    << reply.toStdString();
            }
        }
    }
}

TEST(CodeParserTest, SelectsTheMatchingCodeBlock)
{
    // The bash block is longer than print(1), so choosing by length would give the install
    // command. The python tag fits a.py and decides.
    const QString reply = u"```bash\npip install a-package-with-a-long-name\n```\n```python\nprint(1)\n```\n"
                          u"It prints:\n```\n1\n```"_s;
    EXPECT_EQ(CodeParser::cleanCodeResponse(reply, patterns, u"a.py"_s), u"print(1)"_s);
    // No tag fits .rb, so all three blocks are candidates, even the one with the printed output.
    EXPECT_EQ(CodeParser::candidates(reply, patterns, u"a.rb"_s).size(), 3);
    // The comment with the file's name has to go, because a shebang works only on the very first
    // line.
    EXPECT_EQ(CodeParser::cleanCodeResponse(u"```bash\n# a.sh\n\n#!/bin/bash\necho hi\n```"_s, patterns, u"a.sh"_s),
              u"#!/bin/bash\necho hi"_s);
}

TEST(CodeParserTest, DetectsScriptsThatCallThemselves)
{
    // The first script would start itself again on each run, without end. The second mentions a.sh
    // only in a string that began on the line before, so quotes have to be followed across line
    // breaks, and the script it does run has another name.
    EXPECT_TRUE(CodeParser::callsItself(u"#!/bin/bash\nls\n./a.sh .\necho done"_s, u"a.sh"_s));
    EXPECT_FALSE(CodeParser::callsItself(u"#!/bin/bash\necho 'Usage:\n./a.sh FOLDER'\n./b.sh"_s, u"a.sh"_s));
}

TEST(CodeParserTest, PreservesTheStartOfUnfencedCode)
{
    // These files begin with a capital letter, and some first lines could pass for a label or a
    // sentence. They must survive with and without an introduction, which has brackets itself, so
    // brackets alone don't prove code. The path is notes.py for all of them and gives no hint of
    // their language.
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
        for (const QString& text : {u""_s, u"Sure! Here is the file (as asked):\n\nFile: src/a\n"_s})
            EXPECT_EQ(CodeParser::cleanCodeResponse(text + file, patterns, path).toStdString(), file.toStdString());
    }
}

TEST(CodeParserTest, ExtractsContinuationsOfTruncatedCode)
{
    // The eight leading spaces are part of the result. This text continues code that stopped
    // inside a function, and trimming it would change the nesting in Python.
    const QString rest = u"        return total\n\nmain()"_s;
    // A lone fence here closes a block that an earlier reply opened. It marks the end of the code
    // and not the start of a new block.
    const std::pair<const char*, QString> replies[] = {
        {"bare", rest},
        {"after a thought", u"<think>Where was I?</think>\n"_s + rest + u"\n"_s},
        {"fenced", u"```python\n"_s + rest + u"\n```"_s},
        {"with the closing fence of the first reply", rest + u"\n```\nThis sums them up."_s},
        {"with a last remark", rest + u"\n\nThe script is complete now"_s},
    };
    for (const auto& [what, reply] : replies)
        EXPECT_EQ(CodeParser::cleanContinuation(reply, patterns, path).toStdString(), rest.toStdString()) << what;
    // A remark instead of code gives an empty text, so there's nothing to append.
    EXPECT_EQ(CodeParser::cleanContinuation(u"I'm sorry, but the file is complete already."_s, patterns, path), u""_s);
}

TEST(CodeParserTest, DetectsTruncatedFiles)
{
    // Goes before each ending, so that the last line decides. On its own, a short statement such
    // as the one at the end of this test is refused although it's closed.
    const QString start = u"some lines of a program\n"_s;
    // Several endings have a twin in the list below: exit $? ends with a variable but ok ? is half
    // a conditional, and end if closes what a bare if opens. The brace in print("{") is text, and
    // the bracket after -h has no partner in a case pattern, so plain counting would reject both.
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
    // Each stops where more must follow: a value after =, a body after a colon, or a closing
    // bracket, as in list(csv.rea, which breaks off within a word.
    const char* const cutOff[] = {
        "if", "x =", "print(", "for x in y:", "a &&", "return", "ok ?", "function f() {", "/*", "a,", "list(csv.rea",
    };
    for (const char* end : cutOff)
        EXPECT_FALSE(CodeParser::isCodeComplete(start + QString::fromLatin1(end))) << end;
    EXPECT_FALSE(CodeParser::isCodeComplete(u"int x;"_s));
}

TEST(CodeParserTest, RejectsPlaceholdersAndPatches)
{
    EXPECT_TRUE(CodeParser::isValidCodeResponse(u"# Create the folder\nmkdir -p backup"_s));
    // Orders in capitals are fine in a comment that has a command after it. The last check of this
    // test has the same tone in plain text, without any code, and is rejected.
    EXPECT_TRUE(CodeParser::isValidCodeResponse(
        u"# IMPORTANT: Do NOT remove the card.\n# Create the folder\nmkdir -p backup"_s));
    EXPECT_FALSE(CodeParser::isValidCodeResponse(u"#!/bin/bash"_s));
    // The remark becomes the whole body of the first function. main is complete, so it isn't
    // enough that some of the code works.
    const QString hollow = u"void print_usage(void) {\n    // %1\n}\nint main(void) { return 0; }"_s;
    for (const char* remark : {"Rest of the function remains the same", "... (no changes here)", "... rest of the code",
                               "existing code stays as is"})
        EXPECT_FALSE(CodeParser::isValidCodeResponse(hollow.arg(QString::fromLatin1(remark)))) << remark;
    // These share words such as rest of the and unchanged with the remarks above, but they
    // describe what the program does. A search for the words alone would reject them.
    for (const char* comment :
         {"The rest of the line is the name", "Copies the rest of the file", "Unchanged files are skipped"})
        EXPECT_TRUE(CodeParser::isValidCodeResponse(hollow.arg(QString::fromLatin1(comment)))) << comment;
    // isComplete is the expected verdict. The remark that no change is needed stands above exit 0,
    // so its branch has a body, but a bare unchanged in save() leaves nothing in the function, in
    // Python as in shell. Writing std::pair in the first element fixes the type for the braced
    // ones after it.
    for (const auto& [code, isComplete] : {std::pair("# The backup goes here\ntarget=/mnt/backup", true),
                                           {"if cmp -s a b; then\n    # No change needed.\n    exit 0\nfi", true},
                                           {"# The rest of the script stays the same\ntarget=/mnt/backup", false},
                                           {"# ... unchanged\ntarget=/mnt/backup", false},
                                           {"def save():\n    # unchanged\n\ndef load():\n    return 1", false},
                                           {"save() {\n    # unchanged\n}\nload() { cat list; }", false}})
        EXPECT_EQ(CodeParser::isValidCodeResponse(QString::fromLatin1(code)), isComplete) << code;
    // The second patch has no header and no @@ line, so the lines that start with minus and plus
    // have to give it away.
    for (const char* patch :
         {"--- a/run.sh\n+++ b/run.sh\n@@ -1,2 +1,2 @@\n-echo ho\n+echo hi", "  ls\n-echo ho there\n+echo hi there"})
        EXPECT_FALSE(CodeParser::isValidCodeResponse(QString::fromLatin1(patch))) << patch;
    EXPECT_FALSE(CodeParser::isValidCodeResponse(u"CRITICAL: Output ONLY code. Do NOT explain anything."_s));
}
