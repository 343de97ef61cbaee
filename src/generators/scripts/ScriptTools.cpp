/*
 * Runs the command-line tools of a script language and turns their output into results. Both
 * `check` and `compile` build their arguments from the table of traits, go through `runTool`, and
 * filter the output with `errorLines`. Before blaming the script, they ask `missingPackage`
 * whether something has to be installed. The coroutines take folders and requests by value, so
 * that these stay alive while a tool is running.
 */
#include "generators/scripts/ScriptTools.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/text/TextTemplate.h"
#include "codegen/CodeGenerationError.h"
#include "generators/scripts/ScriptFiles.h"
#include "generators/scripts/ScriptTraits.h"
#include "generators/scripts/ScriptWords.h"
#include "generators/ShellCommandRunner.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
// Has at least one element even for an empty text, because `split` keeps empty parts by default.
// The last line of `missingTool` relies on that.
QStringList toolsOf(ScriptLanguage language)
{
    return traitsOf(language).tools.toString().split(u' ');
}

/// The arguments from the table of languages. A path into our resources is replaced by the text of that file.
QStringList argumentsFrom(QStringView text)
{
    // Split before the replacement, so that a resource's text remains one argument, however many
    // spaces it contains.
    QStringList arguments = text.toString().split(u' ');
    for (QString& argument : arguments) {
        if (argument.startsWith(u":/"))
            argument = TextTemplate(argument).fill({}).trimmed(); // PowerShell would run a name after a line break
    }
    return arguments;
}

/// Runs the first of the language's tools that this computer has. Returns nothing if it has none.
Task<std::optional<ProcessResult>> runTool(ScriptLanguage language, QStringList arguments, QString folder,
                                           std::stop_token stop)
{
    // Only this status leads to the next tool. If the first tool isn't there and the second
    // reports errors, the second one's result is final, and a third isn't tried. Each tool has its
    // own limit of two minutes.
    constexpr int missing = 127; // the shell's status for a missing command
    for (const QString& tool : toolsOf(language)) {
        const ProcessResult result =
            co_await ShellCommandRunner::run(QStringList(tool) + arguments, folder, 2min, stop);
        if (result.status != missing)
            co_return result;
    }
    co_return std::nullopt;
}

QStringList errorLines(const QString& output, ScriptLanguage language)
{
    // Includes the Unicode line separators, so that none of them remains inside an error line.
    static const QRegularExpression lineBreak(u"[\\n\\r\\v\\f\\x{85}\\x{2028}\\x{2029}]"_s);
    const QRegularExpression error(traitsOf(language).errorLine.toString());
    QStringList errors;
    for (const QString& line : output.split(lineBreak)) {
        if (line.trimmed().contains(error))
            errors << line.trimmed();
    }
    errors.removeDuplicates();
    return errors;
}

QStringList librariesOf(const QString& path, const ScriptTraits& traits)
{
    return traits.compile.isEmpty() ? QStringList() : ScriptTools::linkerOptions(QString::fromUtf8(readFile(path)));
}

/// The module or header that has to be installed before a script can run. Empty if the script itself is at fault.
QString missingPackage(const QStringList& errors, const QString& path, ScriptLanguage language)
{
    // Each alternative has its own group, so the last captured index tells which one matched. `No
    // module named 'requests'` gives index 1 and `requests`, while `fatal error: png.h: No such
    // file` gives index 3 and `png.h`, a header.
    static const QRegularExpression missing(
        uR"(No module named '(\w[\w.]*)'|install the (\S+) (?:module|gem)|fatal error: '?([^\s':]+)'?(?: file not found|: No such))"_s);
    // Headers such as `conio.h` or `windows.h` belong to other systems, so including them is the
    // script's fault and not a missing package.
    static const QRegularExpression otherSystemHeaders(uR"(^(conio|direct|dos|graphics|io|win\w*)\.h$)"_s);
    for (const QString& error : errors) {
        const QRegularExpressionMatch match = missing.match(error);
        const QString name = match.captured(match.lastCapturedIndex());
        const bool isHeader = match.lastCapturedIndex() == 3;
        // Modules that come with the language don't count as packages. A header counts only if the
        // script includes it in angle brackets: `<png.h>` may be installed, but `"util.h"` would
        // have to be a file of its own.
        if (match.hasMatch() && !name.contains(otherSystemHeaders) && !ScriptWords::modules(language).contains(name) &&
            (!isHeader || readFile(path).contains('<' + name.toUtf8() + '>')))
            return name;
    }
    return {};
}

bool checkWouldRun(const QString& path, const ScriptTraits& traits)
{
    return !traits.codeRunByCheck.isEmpty() &&
           QString::fromUtf8(readFile(path)).contains(QRegularExpression(traits.codeRunByCheck.toString()));
}
} // namespace

// Looks only at includes in angle brackets at the start of a line, where spaces are allowed. Code
// that includes `<math.h>` and `<curl/curl.h>` gets `-lm` and `-lcurl`, in the order of the table.
QStringList ScriptTools::linkerOptions(const QString& code)
{
    static constexpr struct
    {
        QStringView headers; ///< a regular expression
        QStringView option;
    } libraries[] = {{u"(math|complex|tgmath)\\.h", u"-lm"}, {u"n?curses\\.h", u"-lncurses"},
                     {u"readline/", u"-lreadline"},          {u"zlib\\.h", u"-lz"},
                     {u"sqlite3\\.h", u"-lsqlite3"},         {u"curl/", u"-lcurl"}};
    QStringList options;
    for (const auto& [headers, option] : libraries) {
        if (code.contains(
                QRegularExpression(uR"(^\s*#\s*include\s*<%1)"_s.arg(headers), QRegularExpression::MultilineOption)))
            options << option.toString();
    }
    return options;
}

Task<QString> ScriptTools::missingTool(ScriptLanguage language, std::stop_token stop)
{
    // Skips empty parts, because a language without needed tools would otherwise yield an empty
    // name to search for.
    const QStringList needed = traitsOf(language).neededTools.toString().split(u' ', Qt::SkipEmptyParts);
    for (const QString& tool : needed) {
        if (!co_await ShellCommandRunner::finds(tool, stop))
            co_return tool;
    }
    const QStringList tools = toolsOf(language);
    for (const QString& tool : tools) {
        if (co_await ShellCommandRunner::finds(tool, stop))
            co_return QString();
    }
    co_return tools.first();
}

Task<BuildResult> ScriptTools::check(QString folder, CodeGenerationRequest request, std::stop_token stop)
{
    const ScriptLanguage language = request.scriptLanguage;
    const ScriptTraits& traits = traitsOf(language);
    if (checkWouldRun(QDir(folder).filePath(ScriptFiles::source(request)), traits))
        co_return BuildResult{.outcome = Outcome::notChecked, .output = qtTrId("generators.scripts.checkWouldRun")};
    // Use only the name, because a path may contain spaces, and would end up in a prompt.
    const QString source = ScriptFiles::source(request);
    // The tool runs in the folder and finds the script by its name, but reading the file here
    // takes the full path.
    const QStringList arguments = argumentsFrom(traits.check)
                                  << source << librariesOf(QDir(folder).filePath(source), traits);
    logLine(u"🔨 [%1] Running syntax check: %2"_s.arg(traits.logTag, source));
    const std::optional<ProcessResult> result = co_await runTool(language, arguments, folder, stop);
    if (!result)
        co_return BuildResult{.outcome = Outcome::notChecked,
                              .output = uncheckedWarning(co_await missingTool(language, stop))};

    const QString output = QString::fromUtf8(result->output);
    const QStringList errors = errorLines(output, language);
    // The exit status alone isn't enough. The output must contain the marker, if the language has
    // one, and some languages must also report no error lines. So a check can fail with an empty
    // list of errors.
    const bool passed = result->succeeded() && output.contains(traits.successMarker, Qt::CaseInsensitive) &&
                        (!traits.canPassWithErrors || errors.isEmpty());
    logLine(passed ? u"🔨 [%1] Syntax check passed"_s.arg(traits.logTag)
                   : u"🔨 [%1] Syntax check failed with %2 errors"_s.arg(traits.logTag).arg(errors.size()));
    if (passed)
        co_return BuildResult{.output = output};
    // One error about a missing package is enough to make the whole result unchecked, even if
    // there are other errors.
    if (const QString package = missingPackage(errors, QDir(folder).filePath(source), language); !package.isEmpty())
        co_return BuildResult{.outcome = Outcome::notChecked,
                              .output = qtTrId("generators.scripts.missingPackage").arg(package)};
    BuildResult failure{.outcome = Outcome::failed, .output = output};
    for (const QString& line : errors)
        failure.errors << BuildError{fileOfError(line, language), line};
    co_return failure;
}

QString ScriptTools::fileOfError(const QString& line, ScriptLanguage language)
{
    const QRegularExpression file(traitsOf(language).errorFile.toString());
    // Takes the first group of the pattern and drops the folders, so `scripts/main.py` becomes
    // `main.py`.
    return file.match(line).captured(1).section(u'/', -1);
}

Task<bool> ScriptTools::compile(QString folder, CodeGenerationRequest request, std::stop_token stop)
{
    const ScriptTraits& traits = traitsOf(request.scriptLanguage);
    const QString source = ScriptFiles::source(request);
    const QString program = ScriptFiles::compiled(request);
    logLine(u"🔨 [%1] Compiling: %2 -> %3"_s.arg(traits.logTag, source, program));
    // The program's name directly follows the arguments from the table, so these have to end with
    // the option that expects the output file.
    const QStringList arguments = argumentsFrom(traits.compile)
                                  << program << source << librariesOf(QDir(folder).filePath(source), traits);
    const std::optional<ProcessResult> result = co_await runTool(request.scriptLanguage, arguments, folder, stop);
    if (result && !result->succeeded()) {
        const QString output = QString::fromUtf8(result->output);
        const QStringList errors = errorLines(output, request.scriptLanguage);
        // A missing package isn't treated as a failed build; the script just remains without its
        // compiled file.
        if (!missingPackage(errors, QDir(folder).filePath(source), request.scriptLanguage).isEmpty())
            co_return false;
        throw CodeGenerationError(CodeGenerationError::Kind::buildFailed, u"Compilation failed: "_s + output);
    }
    if (result)
        logLine(u"✓ [%1] Compilation successful: %2"_s.arg(traits.logTag, program));
    co_return result.has_value();
}

QString ScriptTools::uncheckedWarning(const QString& tool)
{
    return qtTrId("generators.scripts.notChecked").arg(tool);
}
