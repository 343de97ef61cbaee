/*
 * Checks replies for FastAPI projects and runs their tools in a virtual environment. `accept`
 * refuses text that doesn't look like Python or like a plain list of requirements, before
 * BackendStack applies its own rules. `install` creates `venv` and fills it from requirements.txt,
 * and `check` needs the interpreter in it, so it has to come later. Problems with the machine or
 * network are reported as `notChecked`, not as failures of the project.
 */
#include "generators/backend/python/PythonStack.h"

#include "base/text/TextTemplate.h"
#include "generators/ShellCommandRunner.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
/// Whether the text has only names and versions. With options, paths, or addresses, pip could fetch and run anything.
bool isListOfPackages(const QString& text)
{
    // "uvicorn[standard]>=0.20,<1.0" matches as a name, an extra, and two version limits. "-r
    // other.txt" fails at its first character, and "name @ address" at the "@". The lookahead
    // refuses names of archives, which would otherwise look like packages with dots.
    static const QRegularExpression requirement(
        uR"(^(?!.*\.(zip|tar|tgz|tbz|txz|tlz|whl))[a-z0-9][\w.-]*(\[[\w,-]+\])?( *,? *[<>=!~]=? *[\d.*]+\w*)*( +#.*)?$)"_s,
        QRegularExpression::CaseInsensitiveOption);
    QStringList lines = text.split(u'\n');
    lines.removeIf([](const QString& line) { return line.trimmed().isEmpty() || line.startsWith(u'#'); });
    // `all_of` is true for an empty list, so a reply with nothing but comments needs the separate
    // test.
    return !lines.isEmpty() &&
           std::ranges::all_of(lines, [](const QString& line) { return line.trimmed().contains(requirement); });
}
} // namespace

std::optional<QString> PythonStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    // One import, definition, class, or assignment at the start of a line is enough. Prose has
    // none of these, as a rule, and an empty reply fails.
    static const QRegularExpression code(uR"(^(import \w|from \S+ import |(async )?def |class |\w+ *=))"_s,
                                         QRegularExpression::MultilineOption);
    // Other code imports a route's `router` by name, so its file has to assign it at the top
    // level, with or without a type annotation.
    static const QRegularExpression router(uR"(^router\b.*=)"_s, QRegularExpression::MultilineOption);
    if (file.path.endsWith(u".py") && !reply.contains(file.role == FileRole::route ? router : code))
        return {};
    if (file.role == FileRole::manifest && !isListOfPackages(reply))
        return {};
    return BackendStack::accept(file, reply, before);
}

Task<BuildResult> PythonStack::install(ProjectPart part, std::stop_token stop)
{
    static const QRegularExpression noRegistry(
        u"(NewConnection|NameResolution|Proxy|ConnectTimeout|ReadTimeout)Error"_s);
    const QString pipPath = u"venv/bin/pip"_s;
    // An environment that already has pip is used again, so a repeated install skips this step.
    if (!QFileInfo::exists(part.fullPath(pipPath))) {
        // -I: no module in the project can replace one of Python's.
        const ProcessResult venv = co_await ShellCommandRunner::run(
            {u"python3"_s, u"-I"_s, u"-m"_s, u"venv"_s, u"venv"_s}, part.folder, {}, stop);
        if (!venv.succeeded()) {
            const QString reason = QString::fromUtf8(venv.output).simplified();
            co_return BuildResult{.outcome = Outcome::notChecked,
                                  .output = qtTrId("generators.backend.noVenv").arg(reason)};
        }
    }
    const ProcessResult pip = co_await ShellCommandRunner::run(
        {pipPath, u"install"_s, u"--only-binary=:all:"_s, u"--no-input"_s, u"--no-color"_s,
         u"--disable-pip-version-check"_s, u"-r"_s, u"requirements.txt"_s},
        part.folder, {}, stop);
    const QString output = QString::fromUtf8(pip.output);
    // Success is tested before the network errors, because pip also prints those for attempts that
    // it then repeats successfully.
    if (pip.succeeded())
        co_return BuildResult{.output = output};
    if (pip.end == ProcessResult::End::timedOut || output.contains(noRegistry))
        co_return BuildResult{.outcome = Outcome::notChecked, .output = qtTrId("generators.noRegistry")};

    BuildResult failure{.outcome = Outcome::failed, .output = output};
    // Without a line that starts with "error:", the list stays empty, but the outcome is still
    // `failed` and the whole output is kept.
    for (const QString& line : output.split(u'\n')) {
        if (line.startsWith(u"error:", Qt::CaseInsensitive))
            failure.errors << BuildError{.line = line};
    }
    co_return failure;
}

Task<BuildResult> PythonStack::check(ProjectPart part, std::stop_token stop)
{
    const QString script = TextTemplate(u":/generators/backend/python/check.py"_s).fill({});
    // Python ends its own options at `-c`, so the paths after the script arrive as its arguments
    // without a separator. The environment's interpreter is the one that sees the installed
    // packages.
    return runCheckScript(QStringList{u"venv/bin/python"_s, u"-c"_s, script} + part.texts.keys(), part.folder, stop);
}
