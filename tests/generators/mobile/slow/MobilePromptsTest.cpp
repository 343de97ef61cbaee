/*
 * Checks that the code examples in the prompts for mobile apps can be parsed, since a model tends
 * to copy the mistakes of its examples. allPrompts joins the prompts of one framework into one
 * text. The test extracts the fenced blocks from it, compares their language tags with those of
 * the framework, and passes their contents to syntaxErrors.
 */
#include "generators/mobile/MobileCompletion.h"
#include "generators/mobile/MobileDesignPrompts.h"
#include "generators/mobile/MobileFilePrompts.h"
#include "Grammars.h"

#include <gmock/gmock.h>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// All prompts of a framework, except the shortest version of each, which only has the beginning of a file for the
/// model to complete.
QString allPrompts(MobileFramework framework, const QString& paths)
{
    // The design has one screen with a model and two UI elements, which gives the prompts
    // something to describe.
    const ScreenDefinition screen{u"HomeScreen"_s, u"Press a button"_s, {u"Note"_s}, {}, {u"Button"_s, u"Date"_s}};
    const ProjectDesign design{{.appName = u"Notes"_s, .mobileFramework = framework, .approvedScreens = {screen}}};
    const MobileInterfaces interfaces{u"fields"_s, u"methods"_s};
    QString prompts =
        MobileDesignPrompts::getDataModelDesignPrompt(design) + MobileDesignPrompts::getScreenDesignPrompt(design) +
        MobileDesignPrompts::getScreenRefinementPrompt(design, {}) +
        MobileDesignPrompts::getFileListPrompt(design, {}, {}) +
        MobileCompletion::buildPlaceholderCompletionPrompt(design, u"// __LLM_BUILD_METHOD__"_s, screen, interfaces);
    if (framework != MobileFramework::kotlin)
        prompts +=
            MobileCompletion::buildPlaceholderCompletionPrompt(design, u"// __LLM_SERVICE_METHODS__"_s, {}, interfaces);
    // The role follows from the path: one that contains "Home" is a screen. Only the first version
    // in each ladder is used.
    for (const QString& path : paths.split(u' '))
        prompts += MobileFilePrompts::ladder(
                       design, {path, path.contains(u"Home") ? FileRole::screen : FileRole::other}, {}, {}, u"fields"_s)
                       .first();
    return prompts;
}
} // namespace

TEST(MobilePromptsTest, ContainsOnlyValidCodeExamples)
{
    // The second value lists the allowed tags of the code blocks, the third the files whose
    // prompts are requested.
    const std::tuple<MobileFramework, QString, QString> cases[] = {
        {MobileFramework::flutter, u"dart"_s,
         u"pubspec.yaml lib/main.dart lib/models/a.dart lib/Home_screen.dart lib/add_a.dart lib/page.dart"_s},
        {MobileFramework::kotlin, u"kotlin"_s, u"a/AppService.kt a/screens/Home.kt a/models/A.kt"_s},
        {MobileFramework::reactNative, u"typescript|tsx"_s,
         u"src/services/AppService.ts src/screens/Home.tsx src/types/A.ts"_s},
        {MobileFramework::swiftUI, u"swift"_s,
         u"AppService.swift Models/A.swift HomeView.swift AddView.swift AView.swift"_s},
    };
    // The lazy group ends at the first fence that starts a line, so neighbouring blocks aren't
    // merged. Group 1 is the tag and group 2 the code.
    static const QRegularExpression block(u"^```(\\w+)\n(.*?)^```"_s,
                                          QRegularExpression::MultilineOption |
                                              QRegularExpression::DotMatchesEverythingOption);
    for (const auto& [framework, languages, paths] : cases) {
        QStringList examples;
        for (const QRegularExpressionMatch& match : block.globalMatch(allPrompts(framework, paths))) {
            EXPECT_TRUE(languages.contains(match.captured(1))) << match.captured().toStdString();
            examples << match.captured(2);
        }
        // Without this check, the test would pass if the pattern found no examples at all.
        EXPECT_GT(examples.size(), 5);
        // The last tag selects the grammar. For "typescript|tsx" that is tsx, which therefore
        // parses the examples with either tag.
        EXPECT_EQ(syntaxErrors(languages.section(u'|', -1), examples), "");
    }
}
