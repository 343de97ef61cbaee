/*
 * Plans the files of a Flutter app, supplies their templates, judges the replies written for them
 * and checks the result with Flutter's tools. A plan comes either from the design's screens or
 * from suggested paths. The design's names and the names used in Dart are matched by position, so
 * DartApp has to keep models and screens in the same order as the design's entities and screens.
 * If the analyzer misses a package, the manifest is extended and the analyzer runs a second time.
 */
#include "generators/mobile/flutter/FlutterStack.h"

#include "base/Files.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/flutter/DartPackages.h"
#include "generators/mobile/flutter/DartSummaries.h"
#include "generators/mobile/flutter/FlutterErrorFixes.h"
#include "generators/mobile/flutter/FlutterProject.h"
#include "generators/mobile/flutter/FlutterRepairs.h"
#include "generators/mobile/flutter/FlutterScreenSkeleton.h"
#include "generators/mobile/flutter/FlutterTemplates.h"
#include "generators/mobile/RoleFromPath.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
// templateText and rejectionReason recognize a file by comparing it with these values, so the
// plans use them too.
const PlannedFile manifest{u"pubspec.yaml"_s, FileRole::manifest};
const PlannedFile entry{u"lib/main.dart"_s, FileRole::entry};
const PlannedFile service{u"lib/services/app_service.dart"_s, FileRole::service};
} // namespace

Task<ToolCheck> FlutterStack::findTools(std::stop_token stop)
{
    const std::optional<QString> version = co_await FlutterProject::getFlutterVersion(FlutterProject::toolLimit, stop);
    // Empty means that the tool doesn't run. A timeout is thrown instead, and passes through to
    // the caller.
    if (!version)
        co_return ToolCheck{.name = traits().name, .missingForCreation = qtTrId("generators.flutter.required")};
    // An unknown Dart version is stored as empty text and doesn't fail the check.
    m_versions = {*version, co_await FlutterProject::getDartSDKVersion(stop)};
    co_return ToolCheck{.name = traits().name};
}

Task<Scaffold> FlutterStack::scaffold(QString folder, std::stop_token stop)
{
    // This method isn't a coroutine: the message is logged as soon as it's called, and the caller
    // awaits the task that is passed on.
    log(u"Setting up the Flutter project..."_s);
    return FlutterProject::initializeFlutterProject(folder, request().appName, request().bundleOrg(), stop);
}

QList<PlannedFile> FlutterStack::modelFiles() const
{
    const DartApp app(design());
    QList<PlannedFile> files;
    // Walks both lists in step: the path comes from the Dart name, while the planned file carries
    // the entity's name from the design.
    for (qsizetype index = 0; index < app.models.size(); ++index) {
        files << PlannedFile{u"lib/models/"_s + DartNames::fileName(app.models[index].name), FileRole::model,
                             design().entities[index].name};
    }
    return files;
}

QList<PlannedFile> FlutterStack::planFromScreens() const
{
    const DartApp app(design());
    QList<PlannedFile> files = modelFiles() << manifest << entry << service;
    for (qsizetype index = 0; index < app.screens.size(); ++index) {
        files << PlannedFile{u"lib/screens/"_s + DartNames::fileName(app.screens[index].name), FileRole::screen,
                             design().screens[index].name};
    }
    return files;
}

QList<PlannedFile> FlutterStack::planFromPaths(const QStringList& suggestedPaths) const
{
    // orderitem.dart is for the entity whose file is planned as order_item.dart.
    const auto letters = [](const PlannedFile& file) { return file.path.toLower().remove(u'_'); };
    QList<PlannedFile> files = modelFiles() << entry;
    // Handled apart from the loop, which would turn pubspec.yaml into lib/pubspec.yaml and then
    // drop it for not ending in .dart.
    if (suggestedPaths.contains(manifest.path))
        files << manifest;
    for (QString path : suggestedPaths) {
        // `models/task.dart` becomes `lib/models/task.dart`. This comes first because the role and
        // the comparison below use the full path.
        if (!path.startsWith(u"lib/") && !path.startsWith(u"test/"))
            path.prepend(u"lib/");
        const PlannedFile file{path, roleFromPath(MobileFramework::flutter, path)};
        // Compares with the files taken so far, so repeated suggestions are dropped as well.
        // Folders count: lib/screens/task.dart can stand next to lib/models/task.dart.
        if (path.endsWith(u".dart") && std::ranges::count(files, letters(file), letters) == 0)
            files << file;
    }
    return files;
}

std::optional<QString> FlutterStack::templateText(const PlannedFile& file) const
{
    const DartApp app(design());
    // The distance from the start of the design's list is the entity's index, which also applies
    // to app.models. This needs entityOf to point into that list and not to a copy. The screens
    // below work the same way.
    if (const EntityDefinition* entity = entityOf(file))
        return FlutterTemplates::generateModelFile(app.models[entity - design().entities.data()]);
    if (const ScreenDefinition* screen = screenOf(file))
        return generateScreenSkeleton(app.screens[screen - design().screens.data()], app);
    if (file == manifest)
        return FlutterTemplates::generatePubspecYaml(request().appName);
    if (file == entry)
        return FlutterTemplates::generateMainDart(request().appName, app);
    if (file == service)
        return FlutterTemplates::generateAppServiceSkeleton(app);
    // Other suggested files, such as tests, have no template.
    return {};
}

QString FlutterStack::summary(const PlannedFile& file, const QString& text) const
{
    static const QRegularExpression declaration(uR"(\bclass (\w+))"_s);
    const ScannedCode source(text, Syntax::dart);
    // A model is summarized under the first class that its text declares, which may differ from
    // the name that the path suggests. If there's no class, the name is empty.
    const QString name =
        entityOf(file) ? declaration.match(source.code()).captured(1) : DartNames::extractClassName(file.path);
    if (file.role == FileRole::model)
        return DartSummaries::extractModelInterface(source, name);
    if (file.role == FileRole::service)
        return DartSummaries::extractServiceInterface(source, name);
    // Also covers the remaining roles, such as main.dart.
    return DartSummaries::extractScreenInterface(source, name);
}

bool FlutterStack::isThisFile(const PlannedFile& file, const ScannedCode& reply) const
{
    if (!isValidDartResponse(reply))
        return false;
    // Without screens in the design, valid Dart is enough, whatever its class is called.
    if (design().screens.isEmpty())
        return true;
    // Templates refer to a skeleton's class by name. A reply without it is a fragment, or a different file.
    const ScreenDefinition* screen = screenOf(file);
    // A file that doesn't belong to a screen is expected to declare AppService. So once the design
    // has screens, ask this only about screens and the service.
    const QString name = screen ? DartApp(design()).screens[screen - design().screens.data()].name : u"AppService"_s;
    return reply.code().contains(QRegularExpression(uR"(\bclass\s+%1\b)"_s.arg(name)));
}

ScreenDefinition FlutterStack::withCodeNames(const ScreenDefinition& screen) const
{
    // Gets the index from the address, so `screen` has to be an element of design().screens
    // itself; a copy would give a meaningless index. The result is returned by value because the
    // DartApp is gone after this line.
    return DartApp(design()).screens[&screen - design().screens.data()];
}

QString FlutterStack::rejectionReason(const PlannedFile& file, const ScannedCode& reply) const
{
    static const QRegularExpression start(uR"(\bstatic\s+Future<void>\s+load\(\))"_s);
    if (file == service && !design().screens.isEmpty() && !reply.code().contains(start))
        return u"main.dart calls AppService.load(). Keep it as it is in the skeleton."_s;
    const ScreenDefinition* screen = screenOf(file);
    if (!screen)
        return {};
    const DartApp app(design());
    const QString name = app.screens[screen - design().screens.data()].name;
    // Passes only if the interface is exactly the name with empty brackets, as in `TaskList()`.
    // Anything else is quoted in the message, so the next attempt can see what to change.
    if (const QString call = DartSummaries::extractScreenInterface(reply, name); call != name + u"()"_s)
        return u"Other files open the screen as %1(), so it can't have required parameters as in %2."_s.arg(name, call);
    // Applies only to screens that are opened with an item. The parameter has to be optional, or
    // the test above would already have rejected it.
    if (app.itemModels.contains(name) && !reply.code().contains(QRegularExpression(uR"(\bthis\.item\b)"_s)))
        return u"Other files open the screen with %1(item: …). Keep its constructor as it is in the skeleton."_s.arg(
            name);
    return {};
}

const QList<RepairPass>& FlutterStack::repairPasses() const
{
    return flutterRepairs();
}

std::optional<QString> FlutterStack::fixWithRules(const PlannedFile& file, const QStringList& errors,
                                                  const ProjectPart& part) const
{
    return FlutterErrorFixes::applyDeterministicFix(part.text(file.path), errors, file.path, part.plan);
}

QString FlutterStack::repairAdvice(const QStringList& errors) const
{
    return FlutterErrorFixes::getErrorFixGuidance(errors);
}

Task<BuildResult> FlutterStack::check(ProjectPart part, std::stop_token stop)
{
    BuildResult result = co_await FlutterProject::runBuildValidation(part, stop);
    // The second run only makes sense if the packages could be fetched. Otherwise the first result
    // stands, with its errors.
    if (std::ranges::any_of(result.errorLines(), DartPackages::isMissingPackage) &&
        co_await addImportedPackages(part, stop))
        result = co_await FlutterProject::runBuildValidation(part, stop);
    co_return result;
}

Task<bool> FlutterStack::addImportedPackages(ProjectPart part, std::stop_token stop)
{
    // Only the part that owns the manifest may change it.
    if (!part.owns(manifest.path))
        co_return false;
    const QString path = part.fullPath(manifest.path);
    // Stays unchanged, so that it can be written back if the fetch fails.
    const QString originalManifest = QString::fromUtf8(readFile(path));
    QStringList packages;
    for (const PlannedFile& file : part.writtenFiles()) {
        if (file.path.endsWith(u".dart"))
            packages << DartPackages::extractExternalPackages({part.text(file.path), Syntax::dart});
    }
    packages.removeDuplicates();
    packages.removeIf([&](const QString& package) { return DartPackages::isListed(originalManifest, package); });

    const QString after = DartPackages::addPackagesToPubspec(originalManifest, packages);
    // The imported packages are all listed, but may not have been fetched yet. If the fetch
    // succeeds, check() runs the analyzer again.
    if (after == originalManifest)
        co_return co_await FlutterProject::fetchPackages(part.folder, stop);
    // Has to be on disk before the fetch, since the tool reads pubspec.yaml from the folder.
    writeFile(path, after.toUtf8());
    if (co_await FlutterProject::fetchPackages(part.folder, stop)) {
        log(u"✓ Added packages to pubspec.yaml: "_s + packages.join(u", "));
        co_return true;
    }
    // If the model made up a package, every later fetch would fail.
    writeFile(path, originalManifest.toUtf8());
    log(u"⚠ Could not fetch these packages: "_s + packages.join(u", "), GenerationLogStyle::warning);
    co_return false;
}
