/*
 * Runs a tool for at most two minutes and cuts its version out of the output; a pattern that
 * doesn't match gives an empty string, just as a failed run does.
 */
#include "generators/mobile/ToolVersion.h"

#include "generators/ShellCommandRunner.h"

#include <QRegularExpression>

Task<QString> toolVersion(QStringList command, QString pattern, std::stop_token stop)
{
    const ProcessResult tool = co_await ShellCommandRunner::run(command, {}, std::chrono::minutes(2), stop);
    co_return tool.succeeded() ? QRegularExpression(pattern).match(QString::fromUtf8(tool.output)).captured(1)
                               : QString();
}
