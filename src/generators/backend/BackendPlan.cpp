#include "generators/backend/BackendPlan.h"

#include "base/Log.h"
#include "codegen/names/Identifier.h"
#include "generators/FilePriority.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using When = BackendFile::When;

namespace {
/// "routes" for "src/routes/%1.js".
QString folderOf(const EntityFile& kind)
{
    return kind.path.toString().section(u'/', -2, -2);
}

QString withPackageFolder(const CodeGenerationRequest& request, QString path)
{
    return path.startsWith(u"PACKAGE/") ? path.replace(0, path.indexOf(u'/'), BackendPlan::packageFolder(request))
                                        : path;
}

/// Recognizes an entity's file, wherever the model puts its folder. Returns nothing for any other file.
std::optional<PlannedFile> entityFileFor(const CodeGenerationRequest& request, const QString& path)
{
    static const QRegularExpression kindInName(
        uR"((?<=.)[-_]?(routes?|router|model|schemas?|handlers?|controller|repository|service)$)"_s,
        QRegularExpression::CaseInsensitiveOption);
    for (const EntityFile& kind : backendOf(request).entityFiles) {
        // "handlers/handlers.go" is for code that the whole package shares.
        if (!path.split(u'/').contains(folderOf(kind), Qt::CaseInsensitive) ||
            path.endsWith(u"/%1.go"_s.arg(folderOf(kind))))
            continue;
        const QString entity = Identifier::typeFrom(QFileInfo(path).baseName().remove(kindInName));
        return PlannedFile{BackendPlan::pathOf(request, kind.role, entity), kind.role, entity};
    }
    return {};
}

/// Files that tools or the user write, and duplicates of files from templates.
bool isUnwanted(const CodeGenerationRequest& request, const QString& path)
{
    static const QRegularExpression notGenerated(
        uR"((^|/)(node_modules/|\.?venv/|__pycache__/|\.env$|go\.sum$|(package-lock|npm-shrinkwrap)\.json$))"_s);
    const QString name = QFileInfo(path).fileName();
    return path.contains(notGenerated) ||
           std::ranges::any_of(traitsOf(request.backendFramework).files, [&](const BackendFile& file) {
               return (file.when != When::withLogins || request.includeAuth) &&
                      file.path.toString().section(u'/', -1).compare(name, Qt::CaseInsensitive) == 0;
           });
}
} // namespace

QList<EntityDefinition> BackendPlan::knownEntities(const ProjectDesign& design)
{
    const bool needsUser = design.request.includeAuth && design.entities.isEmpty();
    return needsUser ? QList{EntityDefinition::authUser()} : design.entities;
}

QList<PlannedFile> BackendPlan::fixedFiles(const ProjectDesign& design)
{
    const CodeGenerationRequest& request = design.request;
    const QMap<When, bool> holds = {
        {When::always, true},
        {When::withSwagger, request.includeSwagger},
        {When::withSql, traitsOf(request.databaseType).isSql},
        {When::withServer, !traitsOf(request.databaseType).setting.isEmpty()},
        {When::withEntities, !knownEntities(design).isEmpty()},
        {When::withoutDataModel, design.entities.isEmpty()},
        {When::withLogins, request.includeAuth},
        {When::withMongoLogins, request.includeAuth && !traitsOf(request.databaseType).isSql},
        {When::withMaven, request.useMaven()},
        {When::withGradle, !request.useMaven()},
        {When::withSQLite, request.databaseType == DatabaseType::sqlite}};
    QList<PlannedFile> files;
    for (const BackendFile& file : traitsOf(request.backendFramework).files) {
        if (holds[file.when])
            files << PlannedFile{withPackageFolder(request, file.path.toString()), file.role};
    }
    return files;
}

QList<PlannedFile> BackendPlan::make(const ProjectDesign& design, const QStringList& suggestedPaths)
{
    const BackendTraits& backend = traitsOf(design.request.backendFramework);
    QList<PlannedFile> files = fixedFiles(design);
    for (const EntityDefinition& entity : knownEntities(design)) {
        for (const EntityFile& kind : backend.entityFiles)
            files << PlannedFile{pathOf(design.request, kind.role, entity.name), kind.role, entity.name};
    }
    for (const QString& path : suggestedPaths) {
        const std::optional<PlannedFile> entityFile = entityFileFor(design.request, path);
        if (isUnwanted(design.request, path) || (entityFile && entityFile->subject.isEmpty()))
            continue;
        if (entityFile && !design.entities.isEmpty()) {
            if (!files.contains(*entityFile))
                logLine(u"📋 [CodeGen] Removed unapproved entity file: "_s + path);
            continue;
        }
        const PlannedFile file = entityFile.value_or(PlannedFile{path});
        const auto hasSamePath = [&](const PlannedFile& other) {
            return other.path.compare(file.path, Qt::CaseInsensitive) == 0;
        };
        if (std::ranges::none_of(files, hasSamePath))
            files << file;
    }
    // Accounts have their own routes, which never reveal hashes and tokens.
    files.removeIf([&](const PlannedFile& file) {
        return design.request.includeAuth && file.subject == EntityDefinition::authUser().name &&
               file.role != FileRole::model && file.role != FileRole::repository;
    });
    return sortedByPriority(files);
}

QString BackendPlan::packageFolder(const CodeGenerationRequest& request)
{
    return u"src/main/java/"_s + request.javaBasePackage().replace(u'.', u'/');
}

QString BackendPlan::pathOf(const CodeGenerationRequest& request, FileRole role, const QString& entity)
{
    const BackendTraits& backend = backendOf(request);
    const EntityFile& kind = *std::ranges::find(backend.entityFiles, role, &EntityFile::role);
    QString name = kind.isLowerCase ? entity.toLower() : entity;
    // Go ignores "_a.go", "a_test.go", and "a_windows.go".
    if (backend.framework == BackendFramework::go && name.contains(u'_'))
        name = u"entity-"_s + name.replace(u'_', u'-');
    const QString path = kind.path.arg(name);
    // An entity may be called Index or Class.
    const bool isReserved = backend.reserves(name) || std::ranges::any_of(backend.files, [&](const BackendFile& file) {
                                return file.path.compare(path, Qt::CaseInsensitive) == 0;
                            });
    return withPackageFolder(request, isReserved ? kind.path.arg(name + u"_entity"_s) : path);
}
