#include "generators/backend/CompilerErrors.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

QList<BuildError> CompilerErrors::parseBuildErrors(const QString& output, const QString& folder)
{
    static const QRegularExpression place(uR"(([^\s\[('"]+\.(?:go|java|mod|xml|gradle))(?:\]|' line)?:\s?\[?\d)"_s);
    static const QRegularExpression remark(uR"(^\[(WARNING|INFO)\]|^Note: |:\d+: warning: )"_s);
    static const QRegularExpression symbol(uR"(^(\[ERROR\])?\s+symbol:\s*(.+))"_s); // the symbol that javac can't find
    const QDir root(folder);
    QList<BuildError> errors;
    bool isInError = false;
    for (QString line : output.split(u'\n')) {
        // Remove the folder first, because its name may contain anything. Tools may print it with links resolved.
        for (const QString& spelling : {root.canonicalPath(), root.absolutePath()}) {
            if (!spelling.isEmpty())
                line.remove(spelling + u'/');
        }
        const QRegularExpressionMatch match = place.match(line);
        if (match.hasMatch()) {
            isInError = !line.contains(remark);
            if (isInError)
                errors << BuildError{QDir::cleanPath(match.captured(1)), line.trimmed()};
        } else if (const QRegularExpressionMatch missing = symbol.match(line); isInError && missing.hasMatch()) {
            errors.last().line += u": "_s + missing.captured(2).simplified();
        }
    }
    QList<BuildError> different; // Maven reports errors twice
    for (const BuildError& error : std::as_const(errors)) {
        if (!different.contains(error))
            different << error;
    }
    return different;
}

BuildResult CompilerErrors::resultOf(const ProcessResult& tool, const QString& folder)
{
    static const QRegularExpression noRegistry(
        u"dial tcp|module lookup disabled|Could not transfer artifact|Could not (GET|HEAD) |UnknownHostException|"
        u"ConnectException|Plugin \\[id: 'org.springframework.boot'.* was not found"_s);
    const QString output = QString::fromUtf8(tool.output);
    if (tool.succeeded())
        return {.output = output};
    if (tool.end == ProcessResult::End::timedOut || output.contains(noRegistry))
        return {.outcome = Outcome::notChecked, .output = qtTrId("generators.noRegistry")};
    return {Outcome::failed, parseBuildErrors(output, folder), output};
}
