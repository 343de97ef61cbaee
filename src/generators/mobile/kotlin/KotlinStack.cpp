/*
 * Plans the files of an Android app, supplies their templates, and checks the result with Gradle.
 * `findTools` has to run before `check`, because it stores the tools that are passed to the build;
 * it also fills the project files. The plan gives a file its path and role and, for models and
 * screens from the design, the name used there. `templateText` and `isThisFile` rely on these to
 * tell what a file is about. Planned paths lie below the folder of `m_package`, which is fixed at
 * construction.
 */
#include "generators/mobile/kotlin/KotlinStack.h"

#include "base/Files.h"
#include "base/Log.h"
#include "generators/mobile/kotlin/GradleBuild.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/kotlin/KotlinProject.h"
#include "generators/mobile/kotlin/KotlinTemplates.h"
#include "generators/mobile/kotlin/repair/ComposeRepairs.h"
#include "generators/mobile/kotlin/repair/ScreenHead.h"
#include "generators/mobile/RoleFromPath.h"

#include <QDir>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

// The package is derived once, since paths and templates have to agree on it. The initializer may
// call `bundleId`, because the base class is already constructed by then.
KotlinStack::KotlinStack(std::shared_ptr<const ProjectDesign> design, QString root)
    : NativeStack(std::move(design), KotlinNames::naming), m_root(std::move(root)),
      m_package(KotlinNames::packageName(bundleId()))
{
}

Task<ToolCheck> KotlinStack::findTools(std::stop_token stop)
{
    m_tools = co_await AndroidTools::find(m_root, stop);
    m_versions = {co_await AndroidTools::getKotlinVersion(stop), m_tools.gradleVersion};
    logLine(u"📱 [Kotlin] Detected Gradle version: "_s +
            (m_tools.gradleVersion.isEmpty() ? u"unknown, using default"_s : m_tools.gradleVersion));
    // Filled before the checks below, so that the texts exist even if this computer can't build
    // the project.
    m_projectFiles = KotlinProject::files(request().appName, m_package, m_tools);
    // If both are missing, Gradle is reported rather than the SDK, and a missing JDK only if both
    // are there. A missing Kotlin compiler is no obstacle.
    if (m_tools.gradleVersion.isEmpty() || m_tools.sdk.isEmpty())
        co_return ToolCheck{.name = m_tools.gradleVersion.isEmpty() ? u"Gradle"_s : u"Android SDK"_s,
                            .missingForValidation = qtTrId("generators.kotlin.noTools")};
    if (m_tools.javaHome.isEmpty())
        co_return ToolCheck{.name = u"JDK"_s, .missingForValidation = qtTrId("generators.kotlin.noJdk")};
    co_return ToolCheck{.name = traits().name};
}

StackTraits KotlinStack::traits() const
{
    StackTraits traits = MobileStack::traits();
    traits.keptSuffix = u"~"_s;
    return traits;
}

Task<Scaffold> KotlinStack::scaffold(QString folder, std::stop_token stop)
{
    Scaffold created = co_await MobileStack::scaffold(folder, stop);

    const QString activity = sourceFile(u"MainActivity"_s, FileRole::entry).path;
    const QByteArray empty = KotlinTemplates::generateEmptyActivity(m_package).toUtf8();
    // Writes only if the file is missing or still holds the same empty activity. Any other text,
    // such as one from an earlier run, stays and isn't listed as created.
    if (const auto path = insideFolder(folder, activity);
        path && (!QFileInfo::exists(*path) || readFile(*path) == empty)) {
        writeFile(*path, empty);
        created.files << activity;
    }
    co_return created;
}

QString KotlinStack::sourceFolder() const
{
    return KotlinProject::sourceFolder(m_package);
}

PlannedFile KotlinStack::sourceFile(const QString& name, FileRole role, const QString& subject) const
{
    // `name` may contain a folder: `models/Habit` becomes `models/Habit.kt` in the source folder.
    return {u"%1/%2.kt"_s.arg(sourceFolder(), name), role, subject};
}

QList<PlannedFile> KotlinStack::commonFiles() const
{
    QList<PlannedFile> files = {sourceFile(u"MainActivity"_s, FileRole::entry),
                                sourceFile(u"AppService"_s, FileRole::service)};
    // The path has the name in code, but the subject keeps the name from the design: an entity
    // `Card` is the subject of `models/CardModel.kt`.
    for (const EntityDefinition& entity : design().entities)
        files << sourceFile(u"models/"_s + modelOf(entity).name, FileRole::model, entity.name);
    return files;
}

QList<PlannedFile> KotlinStack::planFromScreens() const
{
    QList<PlannedFile> files = commonFiles();
    for (const ScreenDefinition& screen : design().screens)
        files << sourceFile(u"screens/"_s + withCodeNames(screen).name, FileRole::screen, screen.name);
    // `generateMainActivity` opens a lone screen directly and `AppNavigation` otherwise, so both
    // conditions have to change together.
    if (design().screens.size() > 1)
        files << sourceFile(u"navigation/AppNavigation"_s, FileRole::route);
    return files;
}

QList<PlannedFile> KotlinStack::planFromPaths(const QStringList& suggestedPaths) const
{
    const QString folder = sourceFolder();
    QList<PlannedFile> files = commonFiles();
    for (const QString& path : suggestedPaths) {
        // Below a different root, only the last folder says anything about the file.
        const QString withLastFolder = u'/' + path.section(u'/', -2);
        const bool isInformative = roleFromPath(MobileFramework::kotlin, withLastFolder) != FileRole::other;
        // A path below the source folder keeps its subfolders. Otherwise, `src/screens/Home.kt`
        // ends up as `screens/Home.kt` if `roleFromPath` recognizes that folder, and directly in
        // the source folder if not.
        const QString pathInFolder = path.startsWith(folder + u'/') ? path.sliced(folder.size())
                                     : isInformative                ? withLastFolder
                                                                    : QString(u'/' + path.section(u'/', -1));
        if (path.endsWith(u".kt"))
            addOnce(files, {folder + pathInFolder, roleFromPath(MobileFramework::kotlin, pathInFolder)});
    }
    return files;
}

std::optional<QString> KotlinStack::templateText(const PlannedFile& file) const
{
    // Models and screens are matched with the design first, the others by their role. A file that
    // fits none of these cases has no template.
    if (const EntityDefinition* entity = entityOf(file))
        return KotlinTemplates::generateModelFile(modelOf(*entity), m_package);
    if (const ScreenDefinition* screen = screenOf(file))
        return KotlinTemplates::generateScreenSkeleton(withCodeNames(*screen), m_package, app());
    if (file.role == FileRole::entry)
        return KotlinTemplates::generateMainActivity(m_package, app());
    if (file.role == FileRole::service)
        return KotlinTemplates::generateAppService(m_package, app());
    if (file.role == FileRole::route)
        return KotlinTemplates::generateAppNavigation(m_package, app());
    return {};
}

bool KotlinStack::isThisFile(const PlannedFile& file, const ScannedCode& reply) const
{
    // Templates call a screen's function by name. A reply without it is a fragment, or a different file.
    const ScreenDefinition* screen = screenOf(file);
    // The parenthesis keeps `fun HomeCard(` from passing as the screen `Home`.
    return reply.code().contains(QRegularExpression(screen ? uR"(\bfun\s+%1\s*\()"_s.arg(withCodeNames(*screen).name)
                                                           : uR"(\b(import|class|object|public|private|fun) )"_s));
}

QString KotlinStack::rejectionReason(const PlannedFile& file, const ScannedCode& reply) const
{
    return ScreenHead::rejectionReason(reply, {design(), file});
}

const QList<RepairPass>& KotlinStack::repairPasses() const
{
    return composeRepairs();
}

Task<BuildResult> KotlinStack::check(ProjectPart part, std::stop_token stop)
{
    return GradleBuild::runBuildValidation(part.folder, m_tools, 300s, stop);
}

Task<StackFinish> KotlinStack::finish(ProjectPart part, std::stop_token)
{
    // Only worth a warning, because `sh` can run the script without that permission.
    if (!GradleBuild::makeWrapperExecutable(part.folder))
        log(u"⚠ Could not make gradlew executable - start it with: sh gradlew"_s, GenerationLogStyle::warning);
    co_return {};
}
