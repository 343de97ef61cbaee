/*
 * Plans, fills and checks the files of a SwiftUI app. `findTools` prepares the Xcode project, and
 * the plan comes either from the screens of the design or from suggested paths, both starting with
 * `commonFiles`. Files planned for entities and screens keep the name from the design as their
 * subject, because the Swift type may have another name. Swift files also have to be registered in
 * the Xcode project: `install` does this ahead of a build, and `finish` does it when the project
 * can't be checked.
 */
#include "generators/mobile/swiftui/SwiftUIStack.h"

#include "base/Files.h"
#include "base/Log.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/RoleFromPath.h"
#include "generators/mobile/swiftui/repair/SwiftErrorFixes.h"
#include "generators/mobile/swiftui/repair/SwiftUIRepairs.h"
#include "generators/mobile/swiftui/repair/ViewHead.h"
#include "generators/mobile/swiftui/SwiftNames.h"
#include "generators/mobile/swiftui/SwiftSummaries.h"
#include "generators/mobile/swiftui/SwiftUITemplates.h"
#include "generators/mobile/swiftui/XcodeBuild.h"
#include "generators/mobile/swiftui/XcodeProject.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

// The base class is initialized before the members, so `request()` can already be used here,
// although `design` itself has been moved away.
SwiftUIStack::SwiftUIStack(std::shared_ptr<const ProjectDesign> design)
    : NativeStack(std::move(design), SwiftNames::naming), m_name(SwiftNames::projectName(request().appName))
{
}

Task<ToolCheck> SwiftUIStack::findTools(std::stop_token stop)
{
    logLine(u"🔧 [SwiftUISupport] Initializing SwiftUI project: "_s + m_name);
    // This comes before the search for Xcode, so that the project files are there even if nothing
    // can be built. Each call gives the project new random ids.
    m_projectFiles = XcodeProject::files(request().appName, m_name, bundleId());
    const QString xcode = co_await XcodeBuild::getXcodeVersion(stop);
    if (xcode.isEmpty())
        co_return ToolCheck{.name = u"Xcode"_s, .missingForValidation = qtTrId("generators.swiftUI.noXcode")};
    m_versions = {xcode, co_await XcodeBuild::getSwiftVersion(stop)};
    co_return ToolCheck{.name = traits().name};
}

PlannedFile SwiftUIStack::sourceFile(const QString& name, FileRole role, const QString& subject) const
{
    return {u"%1/%2.swift"_s.arg(m_name, name), role, subject};
}

QList<PlannedFile> SwiftUIStack::commonFiles() const
{
    QList<PlannedFile> files = {sourceFile(u"ContentView"_s, FileRole::route)};
    for (const EntityDefinition& entity : design().entities)
        files << sourceFile(entity.name == u"Task" ? entity.name : modelOf(entity).name, FileRole::model, entity.name);
    return files;
}

QList<PlannedFile> SwiftUIStack::planFromScreens() const
{
    QList<PlannedFile> files = commonFiles() << sourceFile(u"AppService"_s, FileRole::service);
    for (const ScreenDefinition& screen : design().screens)
        files << sourceFile(withCodeNames(screen).name, FileRole::screen, screen.name);
    return files;
}

QList<PlannedFile> SwiftUIStack::planFromPaths(const QStringList& suggestedPaths) const
{
    // Only accept paths that need no escaping in the project file.
    static const QRegularExpression source(uR"(\A(\w+/)*[\w+-]+\.swift\z)"_s,
                                           QRegularExpression::UseUnicodePropertiesOption);
    QList<PlannedFile> files = commonFiles();
    for (const QString& path : suggestedPaths) {
        // The app's folder is removed here and added again below. In an app MyApp,
        // `MyApp/Views/HomeView.swift` and `Views/HomeView.swift` therefore lead to the same file.
        const QString relativePath = path.startsWith(m_name + u'/') ? path.section(u'/', 1) : path;
        const QString stem = relativePath.section(u'/', -1).section(u'.', 0, 0);
        // The project already has its start file and a model for each entity.
        const bool exists = stem == u"App" || std::ranges::count(app().models, stem, &EntityDefinition::name) > 0;
        if (relativePath.contains(source) && !exists)
            addOnce(files, {m_name + u'/' + relativePath, roleFromPath(MobileFramework::swiftUI, relativePath)});
    }
    return files;
}

std::optional<QString> SwiftUIStack::templateText(const PlannedFile& file) const
{
    if (const EntityDefinition* entity = entityOf(file)) {
        // The entity's position in the design is also the position of its struct. This needs
        // `app().models` in the order of the entities, and `structsOf` must not drop or reorder
        // models. All models are converted together, because a reference back to a struct can lead
        // through several others.
        const QList<EntityDefinition> structs = SwiftNames::structsOf(app().models);
        return SwiftUITemplates::generateModelFile(structs[entity - design().entities.data()]);
    }
    if (const ScreenDefinition* screen = screenOf(file))
        return SwiftUITemplates::generateViewSkeleton(withCodeNames(*screen), app(), design().entities);
    if (file.role == FileRole::service)
        return SwiftUITemplates::generateAppServiceSkeleton(app(), design().entities);
    if (file.role == FileRole::route)
        return SwiftUITemplates::generateContentView(app());
    return {};
}

QString SwiftUIStack::summary(const PlannedFile& file, const QString& text) const
{
    if (file.role == FileRole::model)
        return SwiftSummaries::extractModelInterface({text, Syntax::swift});
    if (file.role == FileRole::service)
        return SwiftSummaries::extractServiceInterface({text, Syntax::swift});
    return MobileStack::summary(file, text);
}

bool SwiftUIStack::isThisFile(const PlannedFile& file, const ScannedCode& reply) const
{
    if (!isValidSwiftResponse(reply))
        return false;
    // Templates refer to a skeleton's type by name. A reply without it is a fragment, or a different file.
    const ScreenDefinition* screen = screenOf(file);
    const QString name = screen ? withCodeNames(*screen).name : u"AppService"_s;
    // Without screens in the design, a valid reply is accepted whatever types it declares.
    return design().screens.isEmpty() ||
           reply.code().contains(CodeSearch::pattern(uR"(\b(struct|class)\s+)"_s + name + CodeSearch::nameEnd));
}

QString SwiftUIStack::rejectionReason(const PlannedFile& file, const ScannedCode& reply) const
{
    return ViewHead::rejectionReason(reply, {design(), file});
}

const QList<RepairPass>& SwiftUIStack::repairPasses() const
{
    return swiftUIRepairs();
}

std::optional<QString> SwiftUIStack::fixWithRules(const PlannedFile& file, const QStringList& errors,
                                                  const ProjectPart& part) const
{
    return SwiftErrorFixes::applyDeterministicFix(part.text(file.path), errors, {design(), file});
}

void SwiftUIStack::updateProjectWithGeneratedFiles(const ProjectPart& part) const
{
    log(u"Updating Xcode project with generated files..."_s);
    QStringList sources;
    for (const PlannedFile& file : part.writtenFiles()) {
        // The app's group in the Xcode project already has this folder as its path, so the entries
        // leave it out: `MyApp/Views/HomeView.swift` is registered as `Views/HomeView.swift`.
        if (file.path.endsWith(u".swift"))
            sources << file.path.section(u'/', 1);
    }
    try {
        const QString path = part.fullPath(XcodeProject::projectFile(m_name));
        const std::optional<QString> project =
            XcodeProject::withSources(QString::fromUtf8(readFile(path)), m_name, sources);
        // Throwing leads to the handler below before anything is written, so the project file on
        // disk keeps its old text.
        if (!project)
            throw Error(u"a list of its files is missing"_s);
        writeFile(path, project->toUtf8());
        log(u"✓ Xcode project updated"_s);
    } catch (const Error& error) {
        logLine(u"⚠️ [CodeGen] Failed to update Xcode project: "_s + error.message());
        log(u"⚠️ Could not update Xcode project - you may need to add files manually"_s, GenerationLogStyle::warning);
    }
}

Task<BuildResult> SwiftUIStack::install(ProjectPart part, std::stop_token)
{
    updateProjectWithGeneratedFiles(part);
    co_return {};
}

Task<BuildResult> SwiftUIStack::check(ProjectPart part, std::stop_token stop)
{
    // This function isn't a coroutine, so `part` is gone once it returns. The build still has its
    // folder and name, because `runBuildValidation` takes both by value.
    return XcodeBuild::runBuildValidation(part.folder, m_name, 300s, stop);
}

Task<StackFinish> SwiftUIStack::finish(ProjectPart part, std::stop_token)
{
    // If the project can be checked, registering is left to `install`. Doing it again would add
    // nothing, because `withSources` skips files that the project already names.
    if (!part.isCheckable)
        updateProjectWithGeneratedFiles(part);
    co_return {};
}
