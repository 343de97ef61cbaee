#include "generators/mobile/reactnative/ReactNativeProject.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/names/AppIdentifier.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/reactnative/ReactNativeRelease.h"
#include "generators/Npm.h"
#include "generators/ShellCommandRunner.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
const QString typeCheck = u"tsc --noEmit"_s;
const QString nameless = u"MyApp"_s;

QString manifestPath(const QString& project)
{
    return project + u"/package.json"_s;
}

/// Empty if there's no readable file.
QJsonObject objectIn(const QString& path)
{
    try {
        return Json::parseObject(readFile(path));
    } catch (const Error&) {
        return {};
    }
}

QJsonObject manifestOf(const QString& project)
{
    return objectIn(manifestPath(project));
}

Error creationFailed(const QString& reason)
{
    logLine(u"❌ [ReactNative] Project initialization failed"_s);
    return Error(qtTrId("generators.reactNative.initializationFailed").arg(reason));
}

/// This is the only place where npx may download what it runs.
Task<ProcessResult> runCreationTool(QString folder, QStringList arguments, std::stop_token stop)
{
    const QStringList tool = {u"env"_s, u"npm_config_yes=true"_s, u"npx"_s, u"@react-native-community/cli@latest"_s,
                              u"init"_s};
    return ShellCommandRunner::run(tool + arguments, folder, {}, stop);
}

Task<> create(QString folder, QString name, QString title, QString bundleId, QString node, std::stop_token stop)
{
    // The tool writes the title into XML without escaping it.
    QStringList arguments = {name, u"--title"_s, title.toHtmlEscaped()};
    if (!bundleId.isEmpty())
        arguments << u"--package-name"_s << KotlinNames::packageName(bundleId);
    if (const QString version = co_await ReactNativeRelease::newestReleaseFor(folder, node, stop); !version.isEmpty())
        arguments << u"--version"_s << version;
    const ProcessResult tool = co_await runCreationTool(folder, arguments, stop);
    if (tool.end == ProcessResult::End::timedOut)
        throw creationFailed(qtTrId("generators.reactNative.timedOut"));
    if (!tool.succeeded() && Npm::isRegistryUnreachable(QString::fromUtf8(tool.output)))
        throw creationFailed(qtTrId("generators.reactNative.noRegistry"));
    // The tool also returns 0 if it asked a question and got no answer.
    if (!tool.succeeded() || manifestOf(QDir(folder).filePath(name)).isEmpty())
        throw creationFailed(QString::fromUtf8(tool.output).trimmed().right(2000));
}

const QString temporaryFolderPrefix = u".creating-"_s;

/// Removes the folders of runs that were killed. Their tools may still be running, so each run has its own folder.
void removeTemporaryFolders(const QString& folder)
{
    for (const QFileInfo& left :
         QDir(folder).entryInfoList({temporaryFolderPrefix + u"??????"_s}, QDir::Dirs | QDir::Hidden))
        QDir(left.filePath()).removeRecursively();
}

/// Returns the index files that it wrote.
QStringList createSourceStructure(const QString& project)
{
    QStringList written;
    for (const QString& kind : {u"types"_s, u"services"_s, u"screens"_s, u"components"_s, u"hooks"_s}) {
        const QString path = u"src/%1/index.ts"_s.arg(kind);
        if (QDir(project).exists(path))
            continue;
        const QString exports = kind == u"services" ? u"export * from './AppService';\n"_s
                                                    : u"// Export your %1 here.\nexport {};\n"_s.arg(kind);
        writeFile(QDir(project).filePath(path), exports.toUtf8());
        written << path;
    }
    return written;
}

void updatePackageJson(const QString& project, QString name)
{
    static const QRegularExpression wordStart(u"(?<=.)(?=[A-Z])"_s);
    QJsonObject manifest = manifestOf(project);
    QJsonObject scripts = manifest[u"scripts"].toObject();
    scripts[u"start"] = u"react-native start"_s;
    scripts[u"android"] = u"react-native run-android"_s;
    scripts[u"ios"] = u"react-native run-ios"_s;
    scripts[u"lint"] = u"eslint src --ext .ts,.tsx"_s;
    scripts[u"typecheck"] = typeCheck;
    manifest[u"scripts"] = scripts;
    manifest[u"name"] = name.replace(wordStart, u"-"_s).toLower();
    writeFile(manifestPath(project), Json::pretty(manifest));
}

/// Files that were in a run's way are kept as "HomeScreen 2.tsx". Such files belong to an earlier app, and would fail
/// the check.
void excludeKeptFiles(const QString& project)
{
    const QString path = project + u"/tsconfig.json"_s;
    QJsonObject config = objectIn(path);
    if (config.isEmpty())
        return;
    QJsonArray excluded = config.value(u"exclude").toArray({u"**/node_modules"_s, u"**/Pods"_s});
    config[u"exclude"] = excluded << u"**/* *.ts"_s << u"**/* *.tsx"_s;
    writeFile(path, Json::pretty(config));
}

/// Adds text to one of the tool's own files, after a given place.
void insert(const QString& path, const QString& anchor, const QString& addition)
{
    const QString text = QString::fromUtf8(readFileIfPossible(path));
    const qsizetype position = text.indexOf(anchor);
    if (position >= 0 && !text.contains(addition))
        writeFile(path, QString(text).insert(position + anchor.size(), addition).toUtf8());
}

/// Without these settings, Jest can't read the packages that the app imports, and has nowhere to store data.
void prepareTests(const QString& project)
{
    insert(project + u"/jest.config.js"_s, u"module.exports = {\n"_s,
           u"  transformIgnorePatterns: ['node_modules/(?!(jest-|@)?react-native|@react-navigation)'],\n"_s);
    const auto files = MobileValues::fillFolder(MobileFramework::reactNative, u"project"_s, {});
    for (const auto& [path, text] : files.asKeyValueRange())
        writeFile(QDir(project).filePath(path), bytesOf(text));
}

/// Android rejects an apostrophe, even though XML allows it.
void showNameOnAndroid(const QString& project, const QString& appName)
{
    const QString path = u"app/src/main/res/values/strings.xml"_s;
    const QString text = MobileValues::fill(MobileFramework::kotlin, u"project/"_s + path, {{u"appName"_s, appName}});
    writeFile(project + u"/android/"_s + path, bytesOf(text));
}

/// Android ends apps in the background and restores their screens later, which would crash the app.
void discardRestoredScreens(const QString& project)
{
    QDirIterator files(project + u"/android/app/src/main/java"_s, {u"MainActivity.kt"_s}, QDir::Files,
                       QDirIterator::Subdirectories);
    while (files.hasNext()) {
        insert(
            files.next(), u"class MainActivity : ReactActivity() {\n"_s,
            u"\n  override fun onCreate(savedInstanceState: android.os.Bundle?) {\n    super.onCreate(null)\n  }\n"_s);
    }
}

/// The screens have light colors. On a phone in dark mode, the placeholders of their text fields
/// would be white on white.
void forceLightMode(const QString& project)
{
    const QString styles = project + u"/android/app/src/main/res/values/styles.xml"_s;
    if (const std::optional<QByteArray> text = readFileIfPresent(styles))
        writeFile(styles, QByteArray(*text).replace("Theme.AppCompat.DayNight.", "Theme.AppCompat.Light."));
    const QString settings = u"%1/ios/%2/Info.plist"_s.arg(project, QFileInfo(project).fileName());
    if (!readFileIfPresent(settings).value_or("").contains("UIUserInterfaceStyle"))
        insert(settings, u"<plist version=\"1.0\">\n<dict>\n"_s,
               u"\t<key>UIUserInterfaceStyle</key>\n\t<string>Light</string>\n"_s);
}
} // namespace

QString ReactNativeProject::sanitizeAppName(const QString& appName)
{
    QString name = AppIdentifier::ascii(AppIdentifier::toLatin(appName)).removeIf([](QChar character) {
        return !character.isLetterOrNumber();
    });
    if (name.isEmpty())
        return nameless;
    name.front() = name.front().toUpper();
    // The tool's template is called HelloWorld, and the tool rejects any name that contains that word.
    name.replace(QRegularExpression(u"(hello)(world)"_s, QRegularExpression::CaseInsensitiveOption), u"\\1App\\2"_s);
    return AppIdentifier::usable(name, {u"react"_s}, u"App"_s);
}

Task<Scaffold> ReactNativeProject::initializeProject(QString folder, QString appName, QString bundleId, QString node,
                                                     std::stop_token stop)
{
    const QString name = sanitizeAppName(appName);
    const QString project = QDir(folder).filePath(name);
    // The files of an earlier run may have been edited since, so none of them counts as this run's own.
    if (manifestOf(project).value(u"scripts")[u"typecheck"] == typeCheck) {
        prepareTests(project);
        forceLightMode(project);
        co_return Scaffold{project, createSourceStructure(project)};
    }
    const QFileInfo place(project);
    if (place.isSymLink() || place.isFile() ||
        !QDir(project).isEmpty(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot))
        throw Error(qtTrId("generators.reactNative.folderTaken").arg(project));

    logLine(u"📱 [ReactNative] Initializing project: "_s + name);
    // The project is moved to its place only when it's complete. Half a project would be in the way of the next run,
    // which couldn't tell it from the user's own.
    removeTemporaryFolders(folder);
    QTemporaryDir temporaryFolder(QDir(folder).filePath(temporaryFolderPrefix + u"XXXXXX"_s));
    if (!temporaryFolder.isValid())
        throw FileError(FileError::Kind::failed, temporaryFolder.path(), temporaryFolder.errorString());
    const QString createdProject = temporaryFolder.filePath(name);
    co_await create(temporaryFolder.path(), name, appName, bundleId, node, stop);
    const QStringList indexFiles = createSourceStructure(createdProject);
    excludeKeptFiles(createdProject);
    updatePackageJson(createdProject, name);
    prepareTests(createdProject);
    showNameOnAndroid(createdProject, appName);
    discardRestoredScreens(createdProject);
    forceLightMode(createdProject);
    QDir().rmdir(project);
    moveFile(createdProject, project);
    logLine(u"✅ [ReactNative] Project initialized successfully"_s);
    co_return Scaffold{project, indexFiles + QStringList{u"App.tsx"_s, u"__tests__/App.test.tsx"_s}};
}

QString ReactNativeProject::getReactNativeVersion(const QString& project)
{
    return manifestOf(project).value(u"dependencies")[u"react-native"].toString();
}

QString ReactNativeProject::requiredNodeVersion(const QString& project)
{
    return manifestOf(project + u"/node_modules/react-native"_s).value(u"engines")[u"node"].toString();
}
