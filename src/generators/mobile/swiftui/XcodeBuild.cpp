/*
 * Runs Apple's command-line tools and turns their output into versions and build errors. The
 * output of a build is searched for error lines, whose paths are taken relative to the project's
 * folder. An empty list of errors means that the build passed, so a timeout, or a failure without
 * a recognized error, gets an entry of its own.
 */
#include "generators/mobile/swiftui/XcodeBuild.h"

#include "base/Log.h"
#include "generators/mobile/FirstErrors.h"
#include "generators/mobile/ToolVersion.h"
#include "generators/ShellCommandRunner.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool isErrorLine(const QString& line)
{
    return line.contains(u": error:") || line.contains(u": fatal error:");
}

/// An error line looks like this: "/Users/me/App/App/HomeView.swift:3:5: error: cannot find 'x' in scope".
QList<BuildError> parseBuildErrors(const QString& output, const QDir& folder)
{
    // The folder may appear as given or with its symbolic links resolved, like /tmp and
    // /private/tmp on a Mac. The captured path can't start with a slash, so Swift files outside
    // the folder don't match. With the folder /Users/me/App, the line above gives
    // `App/HomeView.swift`.
    const QRegularExpression place(uR"(^(?:%1/|%2/)?([^/:][^:]*\.swift):\d)"_s.arg(
        QRegularExpression::escape(folder.absolutePath()), QRegularExpression::escape(folder.canonicalPath())));
    return firstErrors(output, isErrorLine, place);
}
} // namespace

Task<QString> XcodeBuild::getXcodeVersion(std::stop_token stop)
{
    return toolVersion({u"xcodebuild"_s, u"-version"_s}, uR"((Xcode \d+\.\d+))"_s, stop);
}

Task<QString> XcodeBuild::getSwiftVersion(std::stop_token stop)
{
    // The pattern captures just the number, so "Swift version 6.1.2" gives 6.1.
    const QString number = co_await toolVersion({u"swift"_s, u"--version"_s}, uR"(Swift version (\d+\.\d+))"_s, stop);
    co_return number.isEmpty() ? QString() : u"Swift %1"_s.arg(number);
}

Task<BuildResult> XcodeBuild::runBuildValidation(QString folder, QString name, std::chrono::seconds limit,
                                                 std::stop_token stop)
{
    logLine(u"🔨 [SwiftUISupport] Running xcodebuild"_s);
    const ProcessResult tool = co_await ShellCommandRunner::run(
        {u"xcodebuild"_s, u"-project"_s, name + u".xcodeproj"_s, u"-scheme"_s, name, u"-destination"_s,
         u"generic/platform=iOS Simulator"_s, u"-configuration"_s, u"Debug"_s, u"build"_s, u"ONLY_ACTIVE_ARCH=YES"_s,
         u"CODE_SIGNING_ALLOWED=NO"_s},
        folder, limit, stop);
    const QString output = QString::fromUtf8(tool.output);
    QList<BuildError> errors = parseBuildErrors(output, folder);
    // A timeout is reported next to any errors found before it. The exit code is used only if
    // there's nothing more specific to show.
    if (tool.end == ProcessResult::End::timedOut)
        errors << BuildError{.line = u"Build timed out after %1 seconds"_s.arg(limit.count())};
    else if (errors.isEmpty() && !tool.succeeded())
        errors << BuildError{.line = u"xcodebuild failed with exit code %1"_s.arg(tool.status)};
    logLine(errors.isEmpty() ? u"🔨 [SwiftUISupport] Build passed"_s
                             : u"🔨 [SwiftUISupport] Build failed with %1 errors"_s.arg(errors.size()));
    co_return BuildResult{errors.isEmpty() ? BuildResult::Outcome::passed : BuildResult::Outcome::failed, errors,
                          output};
}
