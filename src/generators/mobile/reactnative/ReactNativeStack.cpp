/*
 * Takes a React Native app from an empty folder to a checked project. The steps share m_versions:
 * findTools stores the installed Node version, scaffold uses it and adds the framework version of
 * the new project, and install picks package versions by that. In between, a plan is made from the
 * design's screens or from suggested paths, both starting from the fixed files. templateText
 * supplies the skeletons, and isThisFile and rejectionReason hold replies against the names that
 * those skeletons and the navigator depend on.
 */
#include "generators/mobile/reactnative/ReactNativeStack.h"

#include "generators/mobile/reactnative/ReactNativeProject.h"
#include "generators/mobile/reactnative/ReactNativeRelease.h"
#include "generators/mobile/reactnative/ReactNativeRepairs.h"
#include "generators/mobile/reactnative/ReactNativeTemplates.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/RoleFromPath.h"
#include "generators/mobile/ScreenFlow.h"
#include "generators/Npm.h"
#include "generators/ShellCommandRunner.h"

#include <algorithm>
#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
/// If the project doesn't have the tool, npx would fetch a stranger's package with that name and run it.
Task<ProcessResult> runInstalledTool(QStringList command, QString project, std::stop_token stop)
{
    // npm reads variables that start with `npm_config_` as settings, so npx fails here instead of
    // asking or downloading. `env` limits the setting to this one command.
    return ShellCommandRunner::run(QStringList{u"env"_s, u"npm_config_yes=false"_s, u"npx"_s} + command, project, 5min,
                                   stop);
}

QStringList linesOf(const ProcessResult& tool)
{
    // The lines keep their indentation, which the linter pattern in check() needs. Output that
    // consists of line breaks alone gives an empty list.
    return QString::fromUtf8(tool.output).split(u'\n', Qt::SkipEmptyParts);
}

/// An error line looks like this: "src/screens/HomeScreen.tsx(3,5): error TS2304: Cannot find name 'x'."
QList<BuildError> parseTscErrors(const QStringList& lines)
{
    // The path ends at the first parenthesis that holds two numbers, so `src/(tabs)/Home.tsx(3,5):
    // error` still gives `src/(tabs)/Home.tsx`.
    static const QRegularExpression place(uR"(^(.+?)\(\d+,\d+\): error)"_s);
    QList<BuildError> errors;
    // An error without a place starts with `error TS`, has no colon before it, and is not listed.
    // check() notices such a failure by the exit status instead.
    for (const QString& line : lines.filter(u": error TS"_s, Qt::CaseInsensitive))
        errors << BuildError{place.match(line.trimmed()).captured(1), line.trimmed()};
    return errors;
}

/// The error of each failed test, and where it occurred in the app's own files.
QList<BuildError> parseJestErrors(const QString& output)
{
    // Matches a stack frame such as `(src/screens/Home.tsx:12:5)`. Frames from node_modules don't
    // fit, so the first match is the innermost place in the app's own code.
    static const QRegularExpression place(uR"(\((src/[^\s:]+\.tsx?):\d+:\d+\))"_s);
    QList<BuildError> errors;
    // What comes before the first bullet isn't a test. Splitting always gives at least one piece,
    // so sliced(1) is valid even for empty output.
    const QStringList tests = output.split(u"\n  ● "_s).sliced(1);
    for (const QString& test : tests) {
        const QString name = test.section(u'\n', 0, 0);
        // The first paragraph after the test's name holds the message, and simplified() puts it on
        // one line: "opens Home: TypeError: x is undefined".
        const QString error = test.section(u"\n\n"_s, 1, 1).simplified();
        const BuildError found{place.match(test).captured(1), u"%1: %2"_s.arg(name, error)};
        // Jest can print a failure again in its summary, so equal entries are kept once.
        if (!errors.contains(found))
            errors << found;
    }
    return errors;
}
} // namespace

Task<ToolCheck> ReactNativeStack::findTools(std::stop_token stop)
{
    const ProcessResult node = co_await ShellCommandRunner::run({u"node"_s, u"--version"_s}, {}, 1min, stop);
    // The user's profile may print other lines first.
    if (const QStringList lines = linesOf(node); node.succeeded() && !lines.isEmpty()) {
        // For example "v22.1.0". scaffold() passes it on, so this has to run before it.
        m_versions.secondary = lines.last().trimmed();
        co_return ToolCheck{.name = traits().name};
    }
    co_return ToolCheck{.name = u"Node.js"_s, .missingForCreation = qtTrId("generators.reactNative.nodeRequired")};
}

Task<Scaffold> ReactNativeStack::scaffold(QString folder, std::stop_token stop)
{
    log(u"Setting up the React Native project. The first time, this can take a few minutes..."_s);
    // Uses the Node version from findTools(). The framework version can only be read afterwards,
    // from the folder that this call reports.
    Scaffold created = co_await ReactNativeProject::initializeProject(folder, request().appName, request().bundleId,
                                                                      m_versions.secondary, stop);
    m_versions.framework = ReactNativeProject::getReactNativeVersion(created.folder);
    // A version that the project itself requires replaces the installed one. If it states none,
    // the installed one stays.
    if (const QString node = ReactNativeProject::requiredNodeVersion(created.folder); !node.isEmpty())
        m_versions.secondary = node;
    co_return created;
}

QList<PlannedFile> ReactNativeStack::planFromScreens() const
{
    QList<PlannedFile> files = ReactNativeTemplates::fixedFiles(design());
    for (const ScreenDefinition& screen : design().screens)
        files << PlannedFile{u"src/screens/%1.tsx"_s.arg(screen.name), FileRole::screen, screen.name};
    return files;
}

// Keeps script files below src, except for src/App, because the plan already has App.tsx at the
// top level. Suggestions that don't fit are dropped silently.
QList<PlannedFile> ReactNativeStack::planFromPaths(const QStringList& suggestedPaths) const
{
    // Everything outside src belongs to the creation tool, and the compiler doesn't check JavaScript.
    static const QRegularExpression source(uR"(^src/(?!App\.).*\.[jt]sx?$)"_s);
    static const QRegularExpression javaScript(uR"(\.jsx?$)"_s);
    QList<PlannedFile> files = ReactNativeTemplates::fixedFiles(design());
    // Of the fixed files, those with a specific role stay. The rest are planned only if a path
    // suggests them.
    files.removeIf([](const PlannedFile& file) { return file.role == FileRole::other; });
    // filter() returns a new list, so changing `path` here leaves the caller's list alone.
    for (QString& path : suggestedPaths.filter(source)) {
        // The role decides the new extension of a JavaScript file: a service `api.js` becomes
        // `api.ts`, while a screen `Home.jsx` becomes `Home.tsx`. TypeScript paths keep theirs.
        const FileRole role = roleFromPath(MobileFramework::reactNative, path);
        path.replace(javaScript, role == FileRole::model || role == FileRole::service ? u".ts"_s : u".tsx"_s);
        // Ignores case, because on many Macs and on Windows `appservice.ts` and `AppService.ts`
        // are one file. The list grows during the loop, so repeated suggestions are caught too.
        if (std::ranges::find(files, path.toLower(), [](const PlannedFile& file) { return file.path.toLower(); }) ==
            files.end())
            files << PlannedFile{path, role};
    }
    return files;
}

std::optional<QString> ReactNativeStack::templateText(const PlannedFile& file) const
{
    // Entities come first because their files are also among the fixed files, and would otherwise
    // reach getStaticFileContent. A file that fits none of the three cases has no template, and
    // gives an empty optional.
    if (const EntityDefinition* entity = entityOf(file))
        return ReactNativeTemplates::generateModelFile(*entity);
    if (const ScreenDefinition* screen = screenOf(file))
        return ReactNativeTemplates::generateScreenSkeleton(withCodeNames(*screen), design());
    if (ReactNativeTemplates::fixedFiles(design()).contains(file))
        return ReactNativeTemplates::getStaticFileContent(file.path, design());
    return {};
}

bool ReactNativeStack::isThisFile(const PlannedFile& file, const ScannedCode& reply) const
{
    // Templates import these by name. A reply without the name is a fragment, or a different file.
    const bool isNamed = screenOf(file) || file.path.endsWith(u"/AppService.ts");
    // For other files, a declaration of any name will do, or an opening bracket as in `export { a
    // }` and `const [a]`.
    const QString name = isNamed ? QFileInfo(file.path).baseName() : uR"([\w{\[])"_s;
    return reply.code().contains(
        QRegularExpression(uR"(\b(function|const|class|interface|type|enum|export)\s+)"_s + name));
}

ScreenDefinition ReactNativeStack::withCodeNames(const ScreenDefinition& screen) const
{
    // The subtraction turns the address into an index, so `screen` must be an element of
    // design().screens and not a copy. It also relies on linked() keeping the order of the
    // screens.
    return ScreenFlow::linked(design().screens)[&screen - design().screens.data()];
}

QString ReactNativeStack::rejectionReason(const PlannedFile& file, const ScannedCode& reply) const
{
    if (file.role == FileRole::service && !design().screens.isEmpty()) {
        // The skeletons of the screens call these members, which store the data on the device.
        static const QRegularExpression member(uR"(\bstatic [\w\p{M}]+(?=\()|\bnew Records<[\w\p{M}]+>)"_s,
                                               QRegularExpression::UseUnicodePropertiesOption);
        // Takes the required members from the template itself, so changes to the template apply
        // here without further work. The lookahead leaves out the parenthesis, and the first
        // member that the reply lacks is reported as `static name` or `new Records<Name>`.
        for (const QRegularExpressionMatch& match : member.globalMatch(*templateText(file))) {
            if (!reply.code().contains(match.captured()))
                return u"The app needs \"%1\". Keep what the skeleton has, and add to it."_s.arg(match.captured());
        }
        return {};
    }
    // The navigator passes these two to each screen.
    const QRegularExpression props =
        CodeSearch::pattern(uR"(\b%1\s*(?:=\s*|:[^=]*=\s*)?\(\s*\{\s*(?!(?:navigation|route)\b)(\w+))"_s.arg(
            QFileInfo(file.path).baseName()));
    // Covers `function Home({ task })`, `const Home = ({ task })` and a typed constant. All three
    // capture "task", whereas `Home({ navigation })` and `Home()` don't match.
    const QRegularExpressionMatch match = props.match(reply.code());
    if (!screenOf(file) || !match.hasMatch())
        return {};
    return u"App.tsx shows the screen without props, so there is no \"%1\". Take what it needs from the skeleton."_s
        .arg(match.captured(1));
}

const QList<RepairPass>& ReactNativeStack::repairPasses() const
{
    return reactNativeRepairs();
}

Task<BuildResult> ReactNativeStack::install(ProjectPart part, std::stop_token stop)
{
    QStringList packages = {u"@react-native-async-storage/async-storage"_s,
                            u"@react-navigation/bottom-tabs"_s,
                            u"@react-navigation/native"_s,
                            u"@react-navigation/native-stack"_s,
                            u"react-native-safe-area-context"_s,
                            u"react-native-screens"_s};
    // npm's `--before` ignores versions that were published later, which keeps newer packages away
    // from an older React Native. Without a day, npm chooses freely. The framework version comes
    // from scaffold(), so that must have run.
    const QString day = co_await ReactNativeRelease::nextReleaseDay(part.folder, m_versions.framework, stop);
    if (!day.isEmpty()) // with `--before`, npm rejects a later patch release of React Native as a peer
        packages << u"--before="_s + day << u"--legacy-peer-deps"_s;
    co_return co_await Npm::install(part.folder, packages, stop);
}

Task<BuildResult> ReactNativeStack::check(ProjectPart part, std::stop_token stop)
{
    const ProcessResult tsc = co_await runInstalledTool({u"tsc"_s, u"--noEmit"_s}, part.folder, stop);
    QList<BuildError> typeErrors = parseTscErrors(linesOf(tsc));
    // An error without a file can't be assigned to a part, so it stays.
    const qsizetype ignoredCount = typeErrors.removeIf( // errors in screens that only an earlier run needed
        [&](const BuildError& error) { return !error.file.isEmpty() && !part.owns(error.file); });
    // tsc also reports failure when all its errors were just ignored, and then the check goes on.
    // If it fails with nothing listed and nothing ignored, it probably didn't run properly, so the
    // result is a failure with the raw output.
    if (!typeErrors.isEmpty() || (!tsc.succeeded() && ignoredCount == 0))
        co_return BuildResult{BuildResult::Outcome::failed, typeErrors, QString::fromUtf8(tsc.output)};

    // An app that compiles may still crash when it opens.
    const ProcessResult jest =
        co_await runInstalledTool({u"jest"_s, u"--no-color"_s, u"__tests__/App.test.tsx"_s}, part.folder, stop);
    const QString tests = QString::fromUtf8(jest.output);
    // Only failed tests that could be read from the output count against the app. If Jest fails
    // without any, the log gets a warning and the check continues.
    if (const QList<BuildError> errors = parseJestErrors(tests); !jest.succeeded() && !errors.isEmpty())
        co_return BuildResult{BuildResult::Outcome::failed, errors, tests};
    if (!jest.succeeded())
        log(u"⚠ Could not run the app's test. To see why, run: npm test"_s, GenerationLogStyle::warning);

    const ProcessResult eslint =
        co_await runInstalledTool({u"eslint"_s, u"src"_s, u"--ext"_s, u".ts,.tsx"_s}, part.folder, stop);
    // Models often leave an import that they no longer use, which does no harm.
    static const QRegularExpression finding(uR"(^\s+\d+:\d+\s+error\s(?!.*/no-unused-vars$))"_s);
    // Counts lines such as `  12:5  error  message  rule`, but no warnings and no rule that ends
    // in `/no-unused-vars`. The count doesn't change the result.
    if (const qsizetype count = linesOf(eslint).filter(finding).size(); count > 0)
        log(u"⚠ The linter found %1 issue(s). To see them, run: npm run lint"_s.arg(count),
            GenerationLogStyle::warning);
    co_return {};
}
