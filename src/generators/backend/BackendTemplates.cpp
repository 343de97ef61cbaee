#include "generators/backend/BackendTemplates.h"

#include "generators/backend/BackendPlan.h"
#include "generators/Templates.h"

#include <algorithm>

using namespace Qt::StringLiterals;

QString BackendTemplates::nameFor(const ProjectDesign& design, const PlannedFile& file)
{
    const BackendTraits& backend = traitsOf(design.request.backendFramework);
    const QStringView database = databaseOf(design.request).folder;
    const auto entityFile = std::ranges::find(backend.entityFiles, file.role, &EntityFile::role);
    const bool isEntityFile = entityFile != backend.entityFiles.end();
    if (file.role == FileRole::schema)
        return design.entities.isEmpty() ? QString() : schemaName(design.request);
    if (isEntityFile
            ? std::ranges::count(BackendPlan::knownEntities(design), file.subject, &EntityDefinition::name) == 0
            : !BackendPlan::fixedFiles(design).contains(file))
        return {};

    QString path = isEntityFile ? entityFile->templateName.toString() : file.path;
    path.replace(BackendPlan::packageFolder(design.request), u"PACKAGE"_s);
    if (const qsizetype name = path.lastIndexOf(u'/') + 1; path[name] == u'.')
        path.replace(name, 1, u"dot-"_s);
    const QString specificFolder = u"%1/%2/%3"_s.arg(backend.folder, database, path);
    return hasTemplate(u"backend/"_s + specificFolder) ? specificFolder : u"%1/files/%2"_s.arg(backend.folder, path);
}

QString BackendTemplates::schemaName(const CodeGenerationRequest& request)
{
    return u"schema/%1.sql"_s.arg(databaseOf(request).folder);
}

QString BackendTemplates::fill(const QString& name, const QJsonObject& values)
{
    return fillTemplate(u"backend/"_s + name, values);
}

QString BackendTemplates::fill(const CodeGenerationRequest& request, const QString& name, const QJsonObject& values)
{
    return fill(u"%1/%2"_s.arg(traitsOf(request.backendFramework).folder, name), values);
}
