/*
 * Builds the prompts for each stage of a script, from its requirements to its repair, by filling
 * templates. Each public function collects the values that only its own prompt needs and passes
 * them to fill, which chooses the template and adds the values that all prompts share. The
 * functions keep no state and can be called in any order.
 */
#include "generators/scripts/ScriptPrompts.h"

#include "base/EnumTable.h"
#include "base/text/Text.h"
#include "generators/scripts/ScriptFiles.h"
#include "generators/scripts/ScriptTools.h"
#include "generators/Templates.h"

#include <QJsonObject>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// How a script is called and how it reads its first argument.
struct CommandLine
{
    QStringView usage;
    QStringView argument;
};

// AppleScript has no command line here, so its prompt gets empty strings for both values.
constexpr auto commandLines = enumTable<ScriptLanguage, CommandLine>({
    {ScriptLanguage::applescript, {}},
    {ScriptLanguage::bash, {u"./script.sh", u"$1"}},
    {ScriptLanguage::c, {u"./program", u"arg1"}},
    {ScriptLanguage::cpp, {u"./program", u"arg1"}},
    {ScriptLanguage::javascript, {u"./script.js", u"process.argv[2]"}},
    {ScriptLanguage::objc, {u"./program", u"arg1"}},
    {ScriptLanguage::perl, {u"./script.pl", u"$ARGV[0]"}},
    {ScriptLanguage::powershell, {u"./script.ps1", u"$args[0] or -ParamName"}},
    {ScriptLanguage::python, {u"./script.py", u"sys.argv[1]"}},
    {ScriptLanguage::ruby, {u"./script.rb", u"ARGV[0]"}},
    {ScriptLanguage::swift, {u"./script.swift", u"arg1"}},
});

/// Fills the prompt for the request's language, otherwise the one for all others. Empty if there's neither.
QString fill(const QString& kind, const ProjectDesign& design, QJsonObject values = {})
{
    const QString folder = u"scripts/"_s + kind;
    QString path = u"%1/%2.txt"_s.arg(folder, caseName(design.request.scriptLanguage));
    // A language needs its own template only where its prompt differs from the shared one.
    if (!hasTemplate(path))
        path = folder + u"/others.txt"_s;
    if (!hasTemplate(path))
        return {};
    values[u"app"_s] = design.request.appName;
    // The completion and the README bring their own purpose, which must not be overwritten. All
    // other prompts get the detailed requirements.
    if (!values.contains(u"purpose"_s))
        values[u"purpose"_s] = design.requirements;
    values[u"file"_s] = ScriptFiles::source(design.request);
    values[u"program"_s] = ScriptFiles::compiled(design.request);
    values[u"runsOnMac"_s] = design.request.targetOperatingSystems.contains(TargetOS::macOS);
    return fillTemplate(path, values);
}
} // namespace

QString ScriptPrompts::requirements(const ProjectDesign& design)
{
    const ScriptLanguage language = design.request.scriptLanguage;
    const auto& [usage, argument] = commandLines[int(language)];
    // A language counts as compiled if ScriptFiles has a name for its program, so the wording of
    // the prompt agrees with the files.
    const bool isProgram = !ScriptFiles::compiled(design.request).isEmpty();
    const QString kind = isProgram ? u"program"_s : u"script"_s;
    return fill(u"requirements"_s, design,
                {{u"article"_s, language == ScriptLanguage::objc ? u"an"_s : u"a"_s},
                 {u"language"_s, displayName(language).toString()},
                 {u"isProgram"_s, isProgram},
                 {u"isPowerShell"_s, language == ScriptLanguage::powershell},
                 {u"kind"_s, kind},
                 {u"KIND"_s, kind.toUpper()},
                 {u"usage"_s, usage.toString()},
                 {u"argument"_s, argument.toString()}});
}

QString ScriptPrompts::script(const ProjectDesign& design)
{
    const QList<TargetOS>& systems = design.request.targetOperatingSystems;
    QStringList names;
    for (TargetOS system : systems)
        names << displayName(system).toString();
    // The prompt stays the same whatever order the systems were chosen in.
    names.sort();
    // True only if the list has this system and no other. With macOS and Linux, all three "only"
    // values are false and "isPortable" is true. With an empty list, all four are false.
    const auto isOnly = [&](TargetOS system) { return systems == QList{system}; };
    return fill(u"script"_s, design,
                {{u"systems"_s, names.join(u", "_s)},
                 {u"only"_s, QJsonObject{{u"macOS"_s, isOnly(TargetOS::macOS)},
                                         {u"linux"_s, isOnly(TargetOS::linux)},
                                         {u"windows"_s, isOnly(TargetOS::windows)}}},
                 {u"isPortable"_s, systems.size() > 1}});
}

QString ScriptPrompts::completion(const ProjectDesign& design)
{
    // Use the user's own sentence, because the detailed specification is what confused the model.
    const QString purpose = design.request.problemSolving.simplified();
    // The purpose was put on one line by simplified(), which turns line breaks and repeated spaces
    // into single spaces. The template can also use just its first 50 characters.
    return fill(u"completion"_s, design, {{u"purpose"_s, purpose}, {u"purpose50"_s, firstCharacters(purpose, 50)}});
}

QString ScriptPrompts::readme(const ProjectDesign& design, const QString& code)
{
    // The purpose is the user's own description instead of the detailed requirements. The linker
    // options are worked out from the finished code, so they fit what it really uses.
    return fill(u"readme"_s, design,
                {{u"purpose"_s, design.request.problemSolving},
                 {u"code"_s, code},
                 {u"libraries"_s, ScriptTools::linkerOptions(code).join(u' ')}});
}

QString ScriptPrompts::repair(const ProjectDesign& design, const QString& text, const QString& errors)
{
    // Only these Python errors need more than the general prompt.
    static const QRegularExpression indentation(u"IndentationError|indented block|TabError"_s,
                                                QRegularExpression::CaseInsensitiveOption);
    // For Python, a NameError gives an empty prompt, while "TabError" or "expected an indented
    // block" goes on to the template. Other languages skip this check, so for them it only matters
    // whether a template exists.
    if (design.request.scriptLanguage == ScriptLanguage::python && !errors.contains(indentation))
        return {};
    return fill(u"repair"_s, design, {{u"text"_s, text}, {u"errors"_s, errors}});
}
