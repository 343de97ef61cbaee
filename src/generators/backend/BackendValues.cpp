#include "generators/backend/BackendValues.h"

#include "base/text/Text.h"
#include "codegen/names/AppIdentifier.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/DatabasePrefix.h"
#include "generators/backend/EntityValues.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
/// Where the frontends' development servers run.
const QStringList origins = {u"http://localhost:5173"_s, u"http://localhost:3000"_s, u"http://localhost:4200"_s,
                             u"http://127.0.0.1:5173"_s};

/// "book_shelf" for "Book Shelf", without anything that Go doesn't allow in a module path.
QString goModuleName(const QString& appName)
{
    static const QRegularExpression others(u"[^a-z0-9_-]"_s);
    static const QRegularExpression reserved(
        uR"(^(|-.*|go|toolchain|cmd|std|all|vendor|internal|con|prn|aux|nul|(com|lpt)\d)$)"_s);
    const QString name = appName.normalized(QString::NormalizationForm_KD).toLower().replace(u' ', u'_').remove(others);
    return name.contains(reserved) ? u"app_"_s + name : name;
}

/// The frontend's page for choosing a new password.
QString resetPage(const CodeGenerationRequest& request)
{
    const auto has = [&](WebFramework framework) {
        return request.appType == AppType::fullStack && request.webFramework == framework;
    };
    return u"http://localhost:%1/reset-password%2"_s.arg(has(WebFramework::angular) ? 4200 : 5173)
        .arg(has(WebFramework::plainHTML) ? u".html"_s : QString());
}

/// The maximum lengths of an account's fields, in characters.
QJsonObject accountLimits()
{
    QJsonObject limits;
    for (const FieldDefinition& field : EntityDefinition::authUser().fields) {
        if (field.maxLength)
            limits[field.name] = *field.maxLength;
    }
    return limits;
}

/// Whether a record refers to a person with an account, such as a book to its borrower.
bool refersToAccounts(const QList<EntityDefinition>& entities)
{
    return std::ranges::any_of(entities, [](const EntityDefinition& entity) {
        return !entity.isAuthUserEntity() && std::ranges::any_of(entity.fields, [](const FieldDefinition& field) {
            return field.type.entity == EntityDefinition::authUser().name;
        });
    });
}

QJsonObject appValues(const CodeGenerationRequest& request, const QList<EntityDefinition>& entities)
{
    return {{u"name"_s, request.appName},
            {u"packageName"_s, AppIdentifier::npmName(request.appName)},
            {u"goModule"_s, goModuleName(request.appName)},
            {u"javaPackage"_s, request.javaBasePackage()},
            {u"javaFolder"_s, BackendPlan::packageFolder(request)},
            {u"usesMaven"_s, request.useMaven()},
            {u"buildTool"_s, displayName(request.useMaven() ? JavaBuildTool::maven : JavaBuildTool::gradle).toString()},
            {u"purpose"_s, request.problemSolving.trimmed()},
            {u"earlierRequests"_s, QJsonArray::fromStringList(request.earlierRequests)},
            {u"competitors"_s, request.competitors},
            {u"hasSwagger"_s, request.includeSwagger},
            {u"hasLogins"_s, request.includeAuth},
            {u"refersToAccounts"_s, request.includeAuth && refersToAccounts(entities)},
            {u"adminEmail"_s, request.adminEmail.trimmed().toLower()},
            {u"maxLength"_s, accountLimits()},
            {u"resetPage"_s, resetPage(request)},
            {u"isKanban"_s, request.appType == AppType::fullStack && request.webTemplate == WebTemplate::taskKanban}};
}

QJsonObject backendValues(const CodeGenerationRequest& request)
{
    const BackendTraits& backend = backendOf(request);
    const QString prerequisites = prerequisitesOf(request);
    const QString install = backend.installCommands.toString();
    return {{u"name"_s, backend.name.toString()},
            {u"displayName"_s, displayName(backend.framework).toString()},
            {u"isJava"_s, backend.framework == BackendFramework::java},
            {u"folder"_s, request.appType == AppType::fullStack ? u"backend/"_s : QString()},
            {u"port"_s, backend.port},
            {u"url"_s, u"http://localhost:%1"_s.arg(backend.port)},
            {u"origins"_s, QJsonArray::fromStringList(origins)},
            {u"originList"_s, u"`%1`"_s.arg(origins.join(u"`, `"))},
            {u"prerequisites"_s, QJsonArray::fromStringList(prerequisites.split(u", "_s))},
            {u"prerequisiteList"_s, prerequisites},
            {u"prerequisiteLine"_s, QString(prerequisites).replace(u", "_s, u" and "_s)},
            {u"installCommand"_s, install},
            {u"installCommands"_s, QJsonArray::fromStringList(install.split(u'\n'))},
            {u"runCommand"_s, backend.runCommand.toString()},
            {u"reloadCommand"_s, backend.reloadCommand.toString()},
            {u"redocPath"_s, backend.redocPath.toString()},
            {u"swaggerPath"_s, backend.swaggerPath.toString()},
            {u"openApiPath"_s, backend.openApiPath.toString()}};
}

QJsonObject databaseValues(const CodeGenerationRequest& request)
{
    const DatabaseTraits& database = databaseOf(request);
    const QString prefix = databasePrefix(request);
    QString exampleUrl = database.exampleUrl.toString().replace(u"%1"_s, prefix);
    if (request.backendFramework == BackendFramework::python) // SQLAlchemy's URLs name the driver
        exampleUrl.replace(u"mysql:"_s, u"mysql+pymysql:"_s);
    QJsonObject values{{u"name"_s, displayName(database.type).toString()},
                       {u"naming"_s, database.naming.toString()},
                       {u"isSql"_s, database.isSql},
                       {u"h2"_s, database.type == DatabaseType::h2},
                       {u"setting"_s, database.setting.toString()},
                       {u"prefix"_s, prefix},
                       {u"exampleUrl"_s, exampleUrl}};
    for (const DatabaseTraits& other : databaseTraits())
        values[other.folder] = other.folder == database.folder;
    return values;
}
} // namespace

QJsonObject BackendValues::of(const ProjectDesign& design)
{
    const CodeGenerationRequest& request = design.request;
    return {{u"app"_s, appValues(request, design.entities)},
            {u"backend"_s, backendValues(request)},
            {u"database"_s, databaseValues(request)},
            {u"entities"_s, entityValues(BackendPlan::knownEntities(design), request)},
            {u"hasDataModel"_s, !design.entities.isEmpty()},
            {u"requirements"_s, design.requirements},
            {u"modelDesign"_s, design.modelDesign}};
}

QJsonObject BackendValues::withFiles(QJsonObject values, const ProjectDesign& design, const QList<PlannedFile>& files)
{
    QJsonArray models, routes;
    QHash<QString, QString> goNames;
    for (const QJsonValue& entity : values[u"entities"].toArray())
        goNames[entity[u"name"].toString()] = entity[u"goName"].toString();
    for (const PlannedFile& file : files) {
        QJsonObject described{{u"name"_s, file.subject},
                              {u"goName"_s, goNames.value(file.subject, file.subject)},
                              {u"file"_s, QFileInfo(file.path).baseName()}};
        if (file.role == FileRole::model)
            models << described;
        if (file.role != FileRole::route)
            continue;
        const auto entity = std::ranges::find(design.entities, file.subject, &EntityDefinition::name);
        const QString path = entity == design.entities.end() ? inLowerCase(file.subject) : routeOf(*entity);
        described[u"path"_s] = path;
        described[u"encodedPath"_s] = QString::fromLatin1(QUrl::toPercentEncoding(path));
        routes << described;
    }
    // The swagger.js from our template doesn't need the package, but a model's own version does.
    values[u"hasModelsSwaggerFile"_s] = std::ranges::any_of(files, [](const PlannedFile& file) {
        return file.path.endsWith(u"swagger.js") && !file.path.endsWith(u"/swagger.js");
    });
    values[u"models"_s] = models;
    values[u"routes"_s] = routes;
    return values;
}

QJsonArray BackendValues::pathsOf(const QList<PlannedFile>& files)
{
    QJsonArray paths;
    for (const PlannedFile& file : files)
        paths << file.path;
    return paths;
}
