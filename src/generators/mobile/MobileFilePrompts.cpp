/*
 * Composes the prompts for files that a model writes without a template. The guidance table is
 * searched by role, then by path, and the row's name selects a text with rules for that kind of
 * file. The ladder joins these rules with the interfaces of other files and the framework's
 * general rules, and returns prompts with less and less context. The templates draw on one set of
 * values, which describes the design, the file, and a screen.
 */
#include "generators/mobile/MobileFilePrompts.h"
#include "codegen/files/PromptBuilder.h"

#include "base/text/Text.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileValues.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum MobileFramework;

namespace {
/// A file gets the first guidance of its framework that has the file's role. If none does, the path decides.
constexpr struct Guidance
{
    MobileFramework framework;
    // Completes the template's name: "model" leads to prompts/guidance-model.txt.
    QStringView name;
    // A regular expression that ignores case, except within (?-i:...). It may match anywhere in
    // the path, so special rows have to come before general ones: home_screen.dart also matches
    // the pattern of "buttons".
    QStringView path;
    std::optional<FileRole> role = {};
} guidances[] = {
    {flutter, u"pubspec", uR"(pubspec\.yaml)"},
    {flutter, u"main", uR"(main\.dart)"},
    {flutter, u"model", u"model", FileRole::model},
    {flutter, u"home", u"home_?screen"},
    {flutter, u"add", u"add_|_add"},
    {flutter, u"buttons", u"screen|page|view|home"},
    {kotlin, u"service", uR"((^|/)(?-i:AppService\.kt)$)"},
    {kotlin, u"screen", u"/screens/", FileRole::screen},
    {kotlin, u"model", u"/models/", FileRole::model},
    {reactNative, u"service", uR"(/services/(.*/)?(?-i:AppService\.ts)$)"},
    {reactNative, u"screen", u"/screens/", FileRole::screen},
    {reactNative, u"model", u"/types/", FileRole::model},
    {swiftUI, u"service", u"service", FileRole::service},
    {swiftUI, u"model", u"model|data", FileRole::model},
    {swiftUI, u"main", u"contentview|homeview"},
    {swiftUI, u"add", u"add|edit|new"},
    {swiftUI, u"buttons", u"view"},
};

bool matches(const QString& text, QStringView pattern)
{
    return text.contains(QRegularExpression(pattern.toString(), QRegularExpression::CaseInsensitiveOption));
}

QJsonObject valuesOf(const ProjectDesign& design, const PlannedFile& file, const MobileVersions& versions)
{
    const QFileInfo info(file.path);
    const QString name = info.fileName();
    const auto screen = std::ranges::find(design.screens, file.subject, &ScreenDefinition::name);
    // A file that belongs to no designed screen still needs values for one, so its base name and
    // the app's requirements stand in.
    const ScreenDefinition shown =
        screen == design.screens.end() ? ScreenDefinition{info.completeBaseName(), design.requirements} : *screen;
    QJsonObject values = MobileValues::of(design);
    values[u"framework"] = displayName(design.request.mobileFramework).toString();
    values[u"version"] = versions.framework;
    values[u"secondaryVersion"] = versions.secondary;
    values[u"dartVersion"] = versions.secondary.isEmpty() ? u"3.0.0"_s : versions.secondary;
    values[u"shortPurpose"] = firstCharacters(design.request.problemSolving, 100);
    values[u"screen"] = MobileValues::of(shown);
    // The flags that use patterns look at the name without folders: screens/add.dart isn't a
    // screen here, but add_screen.dart is.
    values[u"file"] = QJsonObject{{u"name"_s, name},
                                  {u"stem"_s, info.completeBaseName()},
                                  {u"dartClass"_s, DartNames::extractClassName(name)},
                                  {u"isModel"_s, file.role == FileRole::model || matches(name, u"model|data")},
                                  {u"isService"_s, matches(name, u"service")},
                                  {u"isScreen"_s, matches(name, u"screen|view|page")}};
    return values;
}
} // namespace

QString MobileFilePrompts::getFileGuidance(const ProjectDesign& design, const PlannedFile& file,
                                           const MobileVersions& versions)
{
    const MobileFramework framework = design.request.mobileFramework;
    // A row without a role doesn't equal any role, so this pass skips it.
    auto found = std::ranges::find_if(
        guidances, [&](const Guidance& row) { return row.framework == framework && row.role == file.role; });
    if (found == std::end(guidances)) {
        // A screen isn't a model, whatever its name is.
        found = std::ranges::find_if(guidances, [&](const Guidance& row) {
            // Rows with a role are open by path just to files with the role other. For Flutter,
            // lib/screens/model_screen.dart with the role screen finds no row in the first pass,
            // skips "model" here, and ends at "buttons".
            return row.framework == framework && (!row.role || file.role == FileRole::other) &&
                   matches(file.path, row.path);
        });
    }
    if (found == std::end(guidances))
        return {};
    return MobileValues::fill(framework, u"prompts/guidance-%1.txt"_s.arg(found->name),
                              valuesOf(design, file, versions));
}

QStringList MobileFilePrompts::ladder(const ProjectDesign& design, const PlannedFile& file,
                                      const QList<PlannedFile>& plan, const MobileVersions& versions,
                                      const QString& interfaces)
{
    const MobileFramework framework = design.request.mobileFramework;
    QJsonObject values = valuesOf(design, file, versions);
    values[u"interfaces"] = interfaces;
    values[u"isDart"] = framework == flutter;
    QStringList guidance = {MobileValues::fill(u"prompts/interfaces.txt"_s, values),
                            MobileValues::fill(framework, u"prompts/framework.txt"_s, values),
                            getFileGuidance(design, file, versions)};
    // The path counts as well, because a widget or component is part of the user interface without
    // having the role of a screen.
    if (file.role == FileRole::screen || matches(file.path, u"/(pages|widgets|components|views)/"))
        guidance << MobileValues::fill(framework, u"prompts/ui-design.txt"_s, values);
    guidance.removeAll(QString());
    const auto prompt = [&](const QString& context) {
        return PromptBuilder::buildSingleFilePrompt(design, displayName(framework).toString(), file.path, plan,
                                                    context.trimmed(), guidance.join(u"\n\n"));
    };
    // The second prompt drops the model design and architecture but keeps the rules and the plan.
    // The third uses neither of those, just the values, which include the interfaces.
    return {prompt(design.modelDesign + u"\n\n"_s + design.architecture), prompt({}),
            MobileValues::fill(framework, u"prompts/minimal.txt"_s, values)};
}
