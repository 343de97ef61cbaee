/*
 * Compiles the Kotlin sources with the project's own wrapper and turns Gradle's output into a list
 * of errors. `runBuildValidation` makes `gradlew` executable, runs it with the paths from
 * `AndroidTools`, and parses the output only if the build fails. Every failure it returns has at
 * least one error, if need be a general one from `failure`.
 */
#include "generators/mobile/kotlin/GradleBuild.h"

#include "base/Log.h"
#include "generators/ShellCommandRunner.h"

#include <QDir>
#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
constexpr qsizetype maxErrors = 200;

/// The compiler writes lines like "e: file:///home/me/My%20App/app/src/main/kotlin/…/Home.kt:12:5
/// Unresolved reference: foo".
QString extractFilePath(const QString& line)
{
    // Keeps only the part from `app/src/main/` on, so that the path is relative to the project:
    // the line above gives `app/src/main/kotlin/…/Home.kt`. Without a match, the path is empty.
    static const QRegularExpression path(uR"((?:^|.*[/\s])(app/src/main/[^:]+\.kt):)"_s);
    return QUrl::fromPercentEncoding(path.match(line).captured(1).toUtf8());
}

/// Gradle's own errors count only if the compiler has none, because they follow every failure and don't name a file.
QList<BuildError> parseErrors(const QString& output)
{
    QList<BuildError> kotlinErrors;
    QList<BuildError> gradleErrors;
    bool isInCause = false;
    for (const QStringView text : qTokenize(output, u'\n')) {
        const QStringView line = text.trimmed().left(2000);
        // A warning may quote the word `error:` without being one.
        const bool isError = line.contains(u"error:", Qt::CaseInsensitive) && !line.startsWith(u"w:");
        if ((line.startsWith(u"e:") || isError) && line.contains(u".kt:"))
            kotlinErrors << BuildError{extractFilePath(line.toString()), line.toString()};
        else if (isError || (isInCause && !line.isEmpty()) || line.contains(u"FAILURE:") ||
                 line.contains(u"BUILD FAILED"))
            gradleErrors << BuildError{{}, line.toString()};
        // Updated after the line was handled, so the heading itself isn't listed. The lines below
        // it are, up to the next blank one.
        isInCause = line == u"* What went wrong:" || (isInCause && !line.isEmpty());
        if (kotlinErrors.size() == maxErrors)
            break;
    }
    logLine(
        u"🔨 [Quorin] Parsed %1 Kotlin errors, %2 Gradle errors"_s.arg(kotlinErrors.size()).arg(gradleErrors.size()));
    // The loop ends at 200 Kotlin errors, but Gradle's are cut only here. They can't end the loop,
    // because a Kotlin error may still follow.
    return kotlinErrors.isEmpty() ? gradleErrors.mid(0, maxErrors) : kotlinErrors;
}

BuildResult failure(const QString& message, const QString& output = {})
{
    logLine(u"⚠️ [Quorin] "_s + message);
    return {Outcome::failed, {{.line = message}}, output};
}
} // namespace

bool GradleBuild::makeWrapperExecutable(const QString& folder)
{
    using enum QFileDevice::Permission;
    // Replaces all permissions by 0755 instead of adding to them.
    return QFile::setPermissions(QDir(folder).filePath(u"gradlew"_s),
                                 ReadOwner | WriteOwner | ExeOwner | ReadGroup | ExeGroup | ReadOther | ExeOther);
}

Task<BuildResult> GradleBuild::runBuildValidation(QString folder, AndroidTools tools, std::chrono::seconds limit,
                                                  std::stop_token stop)
{
    if (!QDir(folder).exists(u"gradlew"_s))
        co_return failure(u"Gradle wrapper (gradlew) not found - cannot validate build"_s);
    makeWrapperExecutable(folder);
    logLine(u"🔨 [Quorin] Running Kotlin build validation"_s);
    // Set after the user's profile was loaded, because that may name a different JDK.
    const ProcessResult tool = co_await ShellCommandRunner::run(
        {u"env"_s, u"JAVA_HOME="_s + tools.javaHome, u"ANDROID_HOME="_s + tools.sdk, u"ANDROID_SDK_ROOT="_s + tools.sdk,
         u"./gradlew"_s, u"compileDebugKotlin"_s, u"--no-daemon"_s},
        folder, limit, stop);
    // Comes before the exit status, so that a build cut short is reported as such, not by whatever
    // errors it had printed.
    if (tool.end == ProcessResult::End::timedOut)
        co_return failure(u"Gradle build timed out after %1 seconds"_s.arg(limit.count()));
    logLine(u"🔨 [Quorin] Gradle exit code: %1"_s.arg(tool.status));
    if (tool.succeeded())
        co_return BuildResult{};
    const QString output = QString::fromUtf8(tool.output);
    logLine(u"🔨 [Quorin] Gradle output length: %1 chars"_s.arg(output.size()));
    if (const QList<BuildError> errors = parseErrors(output); !errors.isEmpty())
        co_return BuildResult{Outcome::failed, errors, output};
    logLine(u"⚠️ [Quorin] No specific errors parsed from output. Check output format."_s);
    co_return failure(u"Gradle build failed with exit code %1"_s.arg(tool.status), output);
}
