#include "generators/backend/go/GoStack.h"

#include "base/Log.h"
#include "codegen/stack/ShellCommandRunner.h"
#include "generators/backend/CompilerErrors.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
Task<BuildResult> go(QString arguments, QString folder, std::stop_token stop)
{
    const ProcessResult tool =
        co_await ShellCommandRunner::run(QStringList{u"go"_s} + arguments.split(u' '), folder, {}, stop);
    co_return CompilerErrors::resultOf(tool, folder);
}
} // namespace

std::optional<QString> GoStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    static const QRegularExpression package(uR"(^package \w)"_s, QRegularExpression::MultilineOption);
    if (file.path.endsWith(u".go") && !reply.contains(package)) {
        logLine(u"⚠️ [CodeParser] Go file has no recognizable Go code"_s);
        return {};
    }
    // The router wouldn't compile without it, and the error would name the router.
    if (file.role == FileRole::route && !reply.contains(u"func Register%1Routes("_s.arg(file.subject)))
        return {};
    if (file.role == FileRole::manifest && !(reply.contains(u"module ") && reply.contains(u"go ")))
        return {};
    return BackendStack::accept(file, reply, before);
}

Task<BuildResult> GoStack::install(ProjectPart part, std::stop_token stop)
{
    co_return judged(co_await go(u"mod tidy"_s, part.folder, stop));
}

Task<BuildResult> GoStack::check(ProjectPart part, std::stop_token stop)
{
    // -mod=mod: a repair may have changed the imports since the installation.
    return go(u"build -mod=mod -buildvcs=false ./..."_s, part.folder, stop);
}
