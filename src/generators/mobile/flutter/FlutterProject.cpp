#include "generators/mobile/flutter/FlutterProject.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "generators/mobile/FirstErrors.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileValues.h"
#include "generators/ShellCommandRunner.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;
using End = ProcessResult::End;

namespace {
QString textOf(const ProcessResult& tool)
{
    return QString::fromUtf8(tool.output).trimmed();
}

QString firstLineOf(const QString& output)
{
    return firstCharacters(output.left(output.indexOf(u'\n')), 200);
}

bool isErrorLine(const QString& line)
{
    // A warning isn't an error, even if it's about error_screen.dart or a field `_error`.
    static const QRegularExpression advice(uR"(^(warning|info) )"_s);
    // "home_screen 2.dart" was in an earlier run's way, and isn't part of this app.
    static const QRegularExpression keptFile(uR"(\blib/[^\s:]+ \d+\.dart:\d)"_s);
    if (line.contains(advice) || line.contains(keptFile))
        return false;
    return line.startsWith(u"error") || line.startsWith(u"Error:") || line.contains(u": Error:") ||
           (line.contains(u".dart:") && line.contains(u"error", Qt::CaseInsensitive));
}

/// An error line looks like this: "error - lib/main.dart:3:5 - Undefined name 'x'. - undefined_identifier".
QList<BuildError> parseBuildErrors(const QString& output, const ProjectPart& part)
{
    // Other packages also have a folder called lib.
    const QRegularExpression place(
        uR"((?:^|\s)(?:%1/)?(lib/[^\s:]+\.dart):\d)"_s.arg(QRegularExpression::escape(part.folder)));
    QStringList lines = output.split(u'\n');
    // A screen that only an earlier run needed isn't part of this app.
    lines.removeIf([&](const QString& line) {
        const QRegularExpressionMatch match = place.match(line);
        return match.hasMatch() && !part.owns(match.captured(1));
    });
    return firstErrors(lines.join(u'\n'), isErrorLine, place);
}
/// Flutter's tool shows the name of the package, such as "book_shelf", instead of the app's.
void showName(const QDir& project, const QString& appName)
{
    QFile manifest(project.filePath(u"android/app/src/main/AndroidManifest.xml"_s));
    if (!manifest.open(QIODevice::ReadOnly))
        return;
    const QString text = QString::fromUtf8(manifest.readAll());
    const QString label =
        MobileValues::fill(MobileFramework::flutter, u"label.inc"_s, {{u"name"_s, appName.simplified()}});
    writeFile(manifest.fileName(),
              QString(text).replace(u"android:label=\"%1\""_s.arg(DartNames::packageName(appName)), label).toUtf8());
}
} // namespace

Task<std::optional<QString>> FlutterProject::getFlutterVersion(std::chrono::seconds limit, std::stop_token stop)
{
    static const QRegularExpression version(uR"(Flutter \d+\.\d+\.\d+)"_s);
    const ProcessResult tool = co_await ShellCommandRunner::run({u"flutter"_s, u"--version"_s}, {}, limit, stop);
    logLine(u"🔍 [FlutterSupport] Flutter version check: status=%1"_s.arg(tool.status));
    if (tool.end == End::timedOut)
        throw Error(u"flutter --version: "_s + ShellCommandRunner::timedOutText(limit));
    if (!tool.succeeded())
        co_return std::nullopt;
    const QString output = textOf(tool);
    if (const QRegularExpressionMatch match = version.match(output); match.hasMatch())
        co_return match.captured();
    co_return output.isEmpty() ? u"Flutter (version unavailable)"_s : firstLineOf(output);
}

Task<QString> FlutterProject::getDartSDKVersion(std::stop_token stop)
{
    static const QRegularExpression version(uR"(\d+\.\d+\.\d+)"_s);
    const ProcessResult tool = co_await ShellCommandRunner::run({u"dart"_s, u"--version"_s}, {}, toolLimit, stop);
    co_return tool.succeeded() ? version.match(textOf(tool)).captured() : QString();
}

Task<Scaffold> FlutterProject::initializeFlutterProject(QString folder, QString appName, QString bundleOrg,
                                                        std::stop_token stop)
{
    // The tool writes only files that are missing.
    const QString sampleTest = u"test/widget_test.dart"_s;
    QStringList createdFiles = {u"pubspec.yaml"_s, u"lib/main.dart"_s, u"README.md"_s, sampleTest};
    QDir project(folder);
    createdFiles.removeIf([&](const QString& path) { return project.exists(path); });

    logLine(u"🔧 [FlutterSupport] Initializing Flutter project"_s);
    const ProcessResult tool = co_await ShellCommandRunner::run({u"flutter"_s, u"create"_s, u"."_s, u"--project-name"_s,
                                                                 DartNames::packageName(appName), u"--org"_s, bundleOrg,
                                                                 u"--platforms=ios,android"_s},
                                                                folder, {}, stop);
    logLine(u"🔧 [FlutterSupport] Flutter create output: "_s + firstCharacters(textOf(tool), 1000));
    if (!tool.succeeded()) {
        const QString reason = tool.end == End::timedOut ? ShellCommandRunner::timedOutText({}) : textOf(tool);
        throw Error(qtTrId("generators.flutter.creationFailed").arg(firstCharacters(reason, 200)));
    }
    // This is a test for the sample app, which is about to be replaced.
    if (createdFiles.removeOne(sampleTest) && project.remove(sampleTest) && project.rmdir(u"test"_s))
        logLine(u"🔧 [FlutterSupport] Removed default test directory"_s);
    showName(project, appName);
    // If this fails, the missing packages are fetched when the analyzer asks for them.
    co_await fetchPackages(folder, stop);
    logLine(u"🔧 [FlutterSupport] Ran flutter pub get after create"_s);
    co_return Scaffold{folder, createdFiles};
}

Task<bool> FlutterProject::fetchPackages(QString folder, std::stop_token stop)
{
    const ProcessResult tool =
        co_await ShellCommandRunner::run({u"flutter"_s, u"pub"_s, u"get"_s}, folder, toolLimit, stop);
    co_return tool.succeeded();
}

Task<BuildResult> FlutterProject::runBuildValidation(ProjectPart part, std::stop_token stop)
{
    logLine(u"🔨 [FlutterSupport] Running dart analyze"_s);
    const ProcessResult tool =
        co_await ShellCommandRunner::run({u"dart"_s, u"analyze"_s}, part.folder, toolLimit, stop);
    if (tool.end == End::timedOut)
        co_return BuildResult{Outcome::failed, {}, ShellCommandRunner::timedOutText(toolLimit)};
    const QString output = textOf(tool);
    // An exit status up to 3 is the worst severity found. Anything above means that nothing was analyzed.
    if (tool.end != End::exited || tool.status > 3)
        co_return BuildResult{Outcome::failed, {}, firstLineOf(output)};
    const QList<BuildError> errors = parseBuildErrors(output, part);
    logLine(errors.isEmpty() ? u"🔨 [FlutterSupport] Analyze passed"_s
                             : u"🔨 [FlutterSupport] Analyze failed with %1 errors"_s.arg(errors.size()));
    co_return BuildResult{errors.isEmpty() ? Outcome::passed : Outcome::failed, errors, output};
}
