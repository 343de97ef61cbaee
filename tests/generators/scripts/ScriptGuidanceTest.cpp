/*
 * Checks which headed guidance sections a script prompt gets. The first test asks for the guidance
 * of a language and a purpose directly and reads the section headings back out of the text. The
 * second goes through a ScriptStack, to see that guidance reaches the prompt for a side file but
 * stays out of the main script's.
 */
#include "generators/scripts/ScriptGuidance.h"

#include "generators/scripts/ScriptStack.h"

#include <gtest/gtest.h>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

TEST(ScriptGuidanceTest, ChoosesPromptGuidanceByPurpose)
{
    using enum ScriptLanguage;
    const struct
    {
        ScriptLanguage language;
        QString purpose;
        const char* sections;
    } cases[] = {
        {bash, u"Nightly backup of my files via cron"_s, "FILE OPERATIONS, BACKUP SCRIPT, AUTOMATION SCRIPT"},
        {bash, {}, ""},
        {applescript, u"Email a directory"_s, "MAIL AUTOMATION"},
        {c, u"Truncate a text"_s, "STRING HANDLING, PROCESS EXECUTION"},
        {cpp, u"A vector of objects"_s, "OBJECT-ORIENTED, CONTAINER"},
        {objc, u"The metadata of a vector"_s, "JSON/PLIST"},
        {swift, u"Parse a URL"_s, "JSON/DATA HANDLING, NETWORK OPERATIONS"},
        {javascript, u"files"_s, ""},
        {perl, u"files"_s, ""},
        {powershell, u"files"_s, ""},
        {python, u"files"_s, ""},
        {ruby, u"files"_s, ""},
    };
    for (const auto& [language, purpose, sections] : cases) {
        const QString guidance = ScriptGuidance::getFrameworkGuidance(language, purpose);
        QStringList found;
        // A dot doesn't match a newline, so a match yields one heading line. Joining the headings
        // as found also pins their order in the text.
        for (const auto& match : QRegularExpression(u"\n\n(.+) GUIDANCE:\n"_s).globalMatch(guidance))
            found << match.captured(1);
        EXPECT_TRUE(guidance.startsWith(u"\nTARGET: "_s + displayName(language).toString())) << qPrintable(guidance);
        EXPECT_EQ(found.join(u", ").toStdString(), sections);
    }
}

TEST(ScriptGuidanceTest, OmitsGuidanceFromTheMainScriptsPrompt)
{
    const auto stack = std::make_shared<ScriptStack>(std::make_shared<ProjectDesign>(
        CodeGenerationRequest{.appName = u"keep"_s, .problemSolving = u"Make a backup"_s}));
    // The app is named keep, so keep.sh is the main script. The purpose asks for a backup in both
    // rounds, which leaves the path to decide the result.
    for (const auto& [path, isGuided] : {std::pair(u"keep.conf"_s, true), {u"keep.sh"_s, false}}) {
        const QString prompt = std::get<Ladder>(stack->source({path}, {stack, {}})).prompts.first();
        EXPECT_EQ(prompt.contains(u"BACKUP SCRIPT GUIDANCE:"), isGuided) << qPrintable(path);
    }
}
