#include "generators/Npm.h"

#include "generators/ShellCommandRunner.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
Task<BuildResult> run(QString folder, QStringList packages, std::optional<std::chrono::seconds> limit,
                      std::stop_token stop)
{
    static const QRegularExpression errorLine(uR"(^npm (error|ERR!) .*\S)"_s, QRegularExpression::MultilineOption);
    // By default, npm tries for minutes to reach a missing network.
    static const QStringList retryOptions = {u"--fetch-retries=1"_s, u"--fetch-retry-mintimeout=1000"_s,
                                             u"--fetch-retry-maxtimeout=5000"_s};
    const ProcessResult npm = co_await ShellCommandRunner::run(
        QStringList{u"npm"_s, u"install"_s, u"--ignore-scripts"_s, u"--no-audit"_s, u"--no-fund"_s, u"--no-color"_s} +
            retryOptions + packages,
        folder, limit, stop);
    const QString output = QString::fromUtf8(npm.output);
    if (npm.succeeded())
        co_return BuildResult{.output = output};
    if (npm.end == ProcessResult::End::timedOut && limit)
        co_return BuildResult{Outcome::failed, {{.line = ShellCommandRunner::timedOutText(limit)}}, output};
    if (npm.end == ProcessResult::End::timedOut || Npm::isRegistryUnreachable(output))
        co_return BuildResult{.outcome = Outcome::notChecked, .output = qtTrId("generators.noRegistry")};

    BuildResult failure{.outcome = Outcome::failed, .output = output};
    for (const QRegularExpressionMatch& match : errorLine.globalMatch(output)) {
        if (failure.errors.size() < 10)
            failure.errors << BuildError{.line = match.captured()};
    }
    co_return failure;
}
} // namespace

bool Npm::isRegistryUnreachable(const QString& output)
{
    static const QRegularExpression noRegistry(
        uR"(^npm (error|ERR!) (network |code (ENOTFOUND|EAI_\w+|ECONN\w+|E(NET|HOST)UNREACH|ENOTCACHED|E50[234]|\w*TIMED?OUT)\b))"_s,
        QRegularExpression::MultilineOption);
    return output.contains(noRegistry);
}

Task<BuildResult> Npm::install(QString folder, std::stop_token stop)
{
    return run(folder, {}, {}, stop);
}

Task<BuildResult> Npm::install(QString folder, QStringList packages, std::stop_token stop)
{
    return run(folder, packages, {}, stop);
}

Task<BuildResult> Npm::installWithin(QString folder, std::optional<std::chrono::seconds> limit, std::stop_token stop)
{
    return run(folder, {}, limit, stop);
}
