#include "generators/backend/go/GoStack.h"

#include "base/Log.h"
#include "generators/backend/Backends.h"
#include "generators/backend/CompilerErrors.h"
#include "generators/ShellCommandRunner.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
Task<BuildResult> run(QString command, QString folder, std::stop_token stop)
{
    static const QRegularExpression noCompiler(uR"x("(\S+)": executable file not found)x"_s);
    const ProcessResult tool = co_await ShellCommandRunner::run(command.split(u' '), folder, {}, stop);
    const BuildResult result = CompilerErrors::resultOf(tool, folder);
    if (const auto missing = noCompiler.match(result.output); missing.hasMatch())
        co_return BuildResult{.outcome = BuildResult::Outcome::notChecked,
                              .output = qtTrId("generators.backend.notChecked").arg(missing.captured(1))};
    co_return result;
}
} // namespace

std::optional<QString> GoStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    static const QRegularExpression package(uR"(^package \w)"_s, QRegularExpression::MultilineOption);
    if (file.path.endsWith(u".go") && !reply.contains(package)) {
        logLine(u"⚠️ [CodeParser] Go file has no recognizable Go code"_s);
        return {};
    }
    // The router calls this function. Without it, the compiler would blame the router.
    if (file.role == FileRole::route && !reply.contains(u"func Register%1Routes("_s.arg(file.subject)))
        return {};
    if (file.role == FileRole::manifest && !(reply.contains(u"module ") && reply.contains(u"go ")))
        return {};
    return BackendStack::accept(file, reply, before);
}

Task<BuildResult> GoStack::install(ProjectPart part, std::stop_token stop)
{
    co_return withVersionAdvice(co_await run(u"go mod tidy"_s, part.folder, stop));
}

Task<BuildResult> GoStack::check(ProjectPart part, std::stop_token stop)
{
    // Without a C compiler, Go would silently leave out SQLite, and the service would fail only when it starts.
    const QString setting = databaseOf(request()).type == DatabaseType::sqlite ? u"env CGO_ENABLED=1 "_s : QString();
    // -mod=mod: a repair may have changed the imports since the installation.
    return run(setting + u"go build -mod=mod -buildvcs=false ./..."_s, part.folder, stop);
}
