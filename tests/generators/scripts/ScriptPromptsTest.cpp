/*
 * Checks the wording of the script prompts, along with the file names and language lookup that go
 * with them. The helpers turn a language and a list of target systems into a design with a fixed
 * name and purpose, so differences between prompts come from the language or the systems. Several
 * tests compare exact runs of newlines, so a change in a prompt's spacing fails them just like a
 * change of wording.
 */
#include "generators/scripts/ScriptPrompts.h"

#include "generators/scripts/ScriptFiles.h"
#include "generators/scripts/ScriptWords.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using Language = ScriptLanguage;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {
ProjectDesign design(Language language, const QList<TargetOS>& systems = {})
{
    // The inner braces fill the request within the design. "Disk Report" becomes the file stem
    // disk_report, which later tests look for.
    return {{.appName = u"Disk Report"_s,
             .problemSolving = u"Show what fills the disk"_s,
             .scriptLanguage = language,
             .targetOperatingSystems = systems}};
}

std::string script(Language language, const QList<TargetOS>& systems)
{
    return ScriptPrompts::script(design(language, systems)).toStdString();
}
} // namespace

TEST(ScriptPromptsTest, ProvidesPromptsForEveryLanguage)
{
    const QList<QList<TargetOS>> systems = {
        {}, {TargetOS::macOS}, {TargetOS::linux}, {TargetOS::windows}, {TargetOS::windows, TargetOS::macOS}};
    // The index is cast to the enum, so the table of names has to list the languages in enum
    // order, starting from zero.
    for (int i = 0; i < int(std::size(optionNames<Language>)); ++i) {
        const auto wanted = design(Language(i));
        const std::string name = optionNames<Language>[i].displayName.toString().toStdString();
        for (const QString& prompt : {ScriptPrompts::requirements(wanted), ScriptPrompts::completion(wanted),
                                      ScriptPrompts::readme(wanted, u"code"_s), ScriptPrompts::script(wanted)}) {
            EXPECT_THAT(prompt.toStdString(), HasSubstr(name));
            EXPECT_THAT(prompt.toStdString(), HasSubstr("Show what fills the disk"));
        }
        for (const auto& some : systems)
            EXPECT_THAT(script(Language(i), some), HasSubstr("disk_report"));
        EXPECT_FALSE(ScriptWords::signs(Language(i)).isEmpty()) << name << ": no reply would count as code";
    }
}

TEST(ScriptPromptsTest, NamesFilesAfterTheApplication)
{
    // Names become lower case, spaces turn into underscores, and hyphens, dots and slashes vanish,
    // so "Café ../Log" gives café_log and can't lead out of the folder. Python names that would
    // hide a module get a suffix: email.py would be found by "import email", so it becomes
    // email_script.py, while Ruby keeps email.rb. The compiled name is empty for languages that
    // run from their source.
    const struct
    {
        QString app;
        Language language;
        QString file;
        QString compiled;
    } cases[] = {
        {u"My Backup-Tool 2024"_s, Language::bash, u"my_backuptool_2024.sh"_s, u""_s},
        {u"Café ../Log"_s, Language::c, u"café_log.c"_s, u"café_log"_s},
        {u"हिन्दी ❤️"_s, Language::python, u"हिन्दी_.py"_s, u""_s},
        {u"Hi"_s, Language::applescript, u"hi.applescript"_s, u"hi.scpt"_s},
        {u"Email"_s, Language::python, u"email_script.py"_s, u""_s},
        {u"QRCode"_s, Language::python, u"qrcode_script.py"_s, u""_s},
        {u"Email"_s, Language::ruby, u"email.rb"_s, u""_s},
    };
    for (const auto& [app, language, file, compiled] : cases) {
        const CodeGenerationRequest request{.appName = app, .scriptLanguage = language};
        EXPECT_EQ(ScriptFiles::source(request), file);
        EXPECT_EQ(ScriptFiles::compiled(request), compiled);
    }
}

TEST(ScriptPromptsTest, RecognizesLanguagesByExtension)
{
    EXPECT_EQ(ScriptFiles::getLanguage(u".Py"_s), Language::python);
    EXPECT_EQ(ScriptFiles::getLanguage(u"swift"_s), Language::swift);
    EXPECT_EQ(ScriptFiles::getLanguage(u"CXX"_s), Language::cpp);
    // Case and a leading dot don't matter, but the rest has to match exactly: a trailing space
    // isn't trimmed, and neither a header nor "bash" stands for a language.
    for (const QString& other : {u""_s, u"."_s, u"sh "_s, u".h"_s, u".bash"_s})
        EXPECT_EQ(ScriptFiles::getLanguage(other), std::nullopt) << other.toStdString();
}

TEST(ScriptPromptsTest, DescribesTheTargetSystems)
{
    const std::string head = "PURPOSE: Show what fills the disk\n";
    EXPECT_THAT(script(Language::python, {}), HasSubstr(head + "\n\nOUTPUT ONLY THE SCRIPT CODE. "));
    EXPECT_THAT(script(Language::javascript, {TargetOS::linux}), HasSubstr(head + "\nOUTPUT ONLY THE SCRIPT CODE. "));

    const std::string mac = script(Language::bash, {TargetOS::macOS});
    EXPECT_THAT(mac, HasSubstr(head + "\n\nTARGET OPERATING SYSTEM(S): macOS\n\nmacOS-SPECIFIC GUIDANCE:\n- You may"));
    EXPECT_THAT(mac, HasSubstr("with AppleScript\nCRITICAL - BASH VERSION COMPATIBILITY:\n"));

    // The systems are requested as macOS, Linux but listed as Linux, macOS, so the prompt doesn't
    // follow the order of the request. With two systems the separate macOS section gives way to
    // the cross-platform one, which still has to mention Bash 3.2.
    const std::string both = script(Language::bash, {TargetOS::macOS, TargetOS::linux});
    EXPECT_THAT(both,
                HasSubstr("(S): Linux, macOS\n\nCROSS-PLATFORM GUIDANCE:\n- Script must work on: Linux, macOS\n"));
    EXPECT_THAT(both, HasSubstr("(standard POSIX)\nPlatform detection example:\n```\ncase"));
    EXPECT_THAT(both, Not(HasSubstr("CRITICAL - BASH VERSION")));
    EXPECT_THAT(both, HasSubstr("Bash 3.2"));
    const ProjectDesign here = design(Language::bash);
    for (const QString& prompt : {ScriptPrompts::script(here), ScriptPrompts::readme(here, u"code"_s)})
        EXPECT_THAT(prompt.toStdString(), Not(HasSubstr("3.2"))) << "only macOS has Bash 3.2";
}

TEST(ScriptPromptsTest, ShortPromptsIncludeTheStartOfTheScript)
{
    ProjectDesign wanted{
        {.appName = u"Disk Report"_s,
         .problemSolving = u"List files,\ntouch each file below a folder and tell how many there are"_s,
         .scriptLanguage = Language::perl}};
    wanted.requirements = u"ORIGINAL USER REQUEST: …"_s;
    // Comparing the whole prompt proves that the requirements set above stay out of it. The line
    // break in the purpose becomes a space, and the comment in the script's head takes just the
    // first 50 characters of the purpose, which is why it ends in "tel".
    EXPECT_EQ(
        ScriptPrompts::completion(wanted),
        u"Complete this Perl script for Disk Report (List files, touch each file below a folder and tell how many "
        u"there are):\n\n```perl\n#!/usr/bin/env perl\nuse strict;\nuse warnings;\n\n"
        u"# Disk Report - List files, touch each file below a folder and tel\n\n```"_s);
}

TEST(ScriptPromptsTest, TailorsRepairPromptsToErrors)
{
    // An empty result means that there is no special prompt for this error: Python has one for
    // indentation but not for a NameError, and Bash has none for "x".
    const auto repair = [](Language language, const QString& error) {
        return ScriptPrompts::repair(design(language), u"text"_s, error).toStdString();
    };
    EXPECT_THAT(repair(Language::c, u"x"_s),
                HasSubstr("FILE: disk_report.c\n\nERRORS:\nx\n\nCURRENT CODE:\n```c\ntext\n"));
    EXPECT_THAT(repair(Language::python, u"expected an indented block"_s),
                StartsWith("Fix the indentation in this Python script. The error is:\nexpected an indented block\n\n"));
    EXPECT_EQ(repair(Language::python, u"NameError: x"_s), "");
    EXPECT_EQ(repair(Language::bash, u"x"_s), "");
}
