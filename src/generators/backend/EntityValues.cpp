#include "generators/backend/EntityValues.h"

#include "codegen/names/NamesOf.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/BackendTraits.h"
#include "generators/backend/Spelling.h"

#include <QFileInfo>
#include <QJsonObject>

using namespace Qt::StringLiterals;
using namespace Spelling;
using Kind = FieldType::Kind;

namespace {
const QStringList typeColumns = {u"js"_s, u"python"_s, u"kind"_s, u"java"_s, u"sqlite"_s, u"mysql"_s, u"postgres"_s};

/// What a field's type is in each language and database ("kind": in names of Go and Java), in the order of
/// FieldType::Kind.
constexpr QStringView types[][7] = {
    {u"reference", u"StrictInt", u"Reference", u"Long", u"INTEGER", u"BIGINT", u"BIGINT"},
    {u"list", u"Ids", u"List", u"List<Long>", u"", u"", u""},
    {u"string", u"StrictStr", u"Text", u"String", u"TEXT", u"LONGTEXT", u"TEXT"},
    {u"number", u"Number", u"Number", u"Double", u"REAL", u"DOUBLE", u"DOUBLE PRECISION"},
    {u"boolean", u"StrictBool", u"Boolean", u"Boolean", u"INTEGER", u"BOOLEAN", u"BOOLEAN"},
    {u"date", u"Date", u"Date", u"LocalDateTime", u"TEXT", u"DATETIME", u"TIMESTAMP"},
};

/// Those of every record, and those that MongoDB and PostgreSQL keep for themselves.
const QStringList reservedColumns = u"id created_at updated_at _id tableoid xmin cmin xmax cmax ctid"_s.split(u' ');

QJsonObject typeValues(Kind kind)
{
    QJsonObject values;
    for (qsizetype column = 0; column < typeColumns.size(); ++column)
        values[typeColumns[column]] = types[int(kind)][column].toString();
    return values;
}

/// Under these keys stand the names of an entity's files, without folder and suffix: its modules or classes.
constexpr std::pair<FileRole, QStringView> fileKeys[] = {{FileRole::model, u"modelFile"},
                                                         {FileRole::payload, u"payloadFile"},
                                                         {FileRole::repository, u"repositoryFile"},
                                                         {FileRole::service, u"serviceFile"},
                                                         {FileRole::route, u"routeFile"}};

QJsonObject withFileNames(QJsonObject values, const QString& entity, const CodeGenerationRequest& request)
{
    for (const auto& [role, key] : fileKeys) {
        if (std::ranges::count(backendOf(request).entityFiles, role, &EntityFile::role) > 0)
            values[key] = QFileInfo(BackendPlan::pathOf(request, role, entity)).baseName();
    }
    return values;
}

class Tables
{
public:
    Tables(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request) : m_request(request)
    {
        for (const EntityDefinition& entity : entities) {
            m_tables[entity.name] = claimTable(snakeCase(entity.name));
            for (const FieldDefinition& field : entity.fields) {
                if (field.type.kind == Kind::entity && field.isRequired)
                    m_needs[entity.name] << field.type.entity;
            }
        }
    }

    QJsonObject describe(const EntityDefinition& entity)
    {
        QSet<QString> columnNames(reservedColumns.begin(), reservedColumns.end());
        QStringList keys = {u"id"_s, keyOf(u"createdAt"_s), keyOf(u"updatedAt"_s)};
        QJsonArray fields, columns, lists;
        for (const FieldDefinition& field : entity.fields) {
            if (keys.contains(keyOf(field.name), Qt::CaseInsensitive))
                continue;
            keys << keyOf(field.name);
            QJsonObject described = describe(entity, field, columnNames);
            const bool needsAlias = !isPythonAttribute(keys.last());
            described[u"needsAlias"_s] = needsAlias;
            described[u"attribute"_s] = needsAlias ? u"field%1_"_s.arg(fields.size() + 1) : keys.last();
            const QString member = isJavaMember(field.name) ? field.name : u"field%1_"_s.arg(fields.size() + 1);
            described[u"member"_s] = member;
            described[u"accessor"_s] = QString(member.front().toUpper() + member.sliced(1));
            described[u"memberType"_s] = javaType(field.type);
            if (!field.type.entity.isEmpty())
                described[u"target"_s] = withFileNames({}, field.type.entity, m_request);
            fields << described;
            (field.type.kind == Kind::entityList ? lists : columns) << described;
        }
        return {{u"name"_s, entity.name},
                {u"exportedName"_s, entity.name.front().isUpper() ? entity.name : QString(u'X' + entity.name)},
                {u"route"_s, routeOf(entity)},
                {u"isAccount"_s, isAccount(entity)},
                {u"table"_s, m_tables[entity.name]},
                {u"fields"_s, fields},
                {u"columns"_s, columns},
                {u"lists"_s, lists},
                {u"fieldNames"_s, namesOf(entity.fields).join(u", ")}};
    }

    /// Complete when all entities have been described.
    QJsonArray usesOf(const QString& entity) const { return m_uses.value(entity); }

private:
    bool isAccount(const EntityDefinition& entity) const { return m_request.includeAuth && entity.isAuthUserEntity(); }

    /// JPA holds the records that a field refers to; a document, which has no joins, their ids.
    QString javaType(const FieldType& type) const
    {
        const QString plain = typeValues(type.kind).value(u"java").toString();
        if (type.entity.isEmpty() || !traitsOf(m_request.databaseType).isSql)
            return plain;
        const QString target = withFileNames({}, type.entity, m_request).value(u"modelFile").toString();
        return type.kind == Kind::entityList ? u"List<%1>"_s.arg(target) : target;
    }

    QString keyOf(const QString& field) const
    {
        return traitsOf(m_request.backendFramework).hasSnakeCaseKeys ? snakeCaseKey(field) : field;
    }

    QJsonObject describe(const EntityDefinition& entity, const FieldDefinition& field, QSet<QString>& columnNames)
    {
        const bool isList = field.type.kind == Kind::entityList;
        const bool isReference = field.type.kind == Kind::entity;
        const bool isSql = traitsOf(m_request.databaseType).isSql;
        const bool hasTable = isList && isSql;
        const QString name = isSql ? snakeCase(field.name) : field.name;
        const QString table = hasTable ? claimTable(m_tables[entity.name] + u'_' + name) : m_tables[entity.name];
        const QString column = hasTable ? u"item_id"_s : claim(columnNames, name);
        // Of records that require each other in a circle, none could be the first.
        const bool isRequired = field.isRequired && !isList && !(isReference && needs(field.type.entity, entity.name));
        if (isList || isReference) {
            m_uses[field.type.entity] << QJsonObject{{u"name"_s, entity.name},
                                                     {u"table"_s, table},
                                                     {u"column"_s, column},
                                                     {u"owner"_s, hasTable ? u"owner_id"_s : u"id"_s}};
        }
        return {{u"name"_s, field.name},
                {u"key"_s, keyOf(field.name)},
                {u"hasTable"_s, hasTable},
                {u"type"_s, typeValues(field.type.kind)},
                {u"isRequired"_s, isRequired},
                {u"notNull"_s, isRequired ? u" NOT NULL"_s : QString()},
                {u"isReference"_s, isReference},
                {u"isList"_s, isList},
                {u"isDate"_s, field.type.kind == Kind::date},
                {u"table"_s, table},
                {u"column"_s, column},
                {u"hasOddColumn"_s, column != name},
                {u"targetTable"_s, m_tables.value(field.type.entity)}};
    }

    /// Whether required references lead from one entity to the other.
    bool needs(const QString& from, const QString& to) const
    {
        QSet<QString> seen = {from};
        for (QStringList open = {from}; !open.isEmpty();) {
            for (const QString& next : m_needs.value(open.takeLast())) {
                if (!seen.contains(next))
                    open << *seen.insert(next);
            }
        }
        return seen.contains(to);
    }

    /// SQLite and PostgreSQL keep a prefix for themselves.
    QString claimTable(const QString& wish)
    {
        return claim(m_taken, wish.startsWith(u"sqlite_") || wish.startsWith(u"pg_") ? u'_' + wish : wish);
    }

    const CodeGenerationRequest& m_request;
    QSet<QString> m_taken;
    QHash<QString, QString> m_tables;
    QHash<QString, QStringList> m_needs;
    QHash<QString, QJsonArray> m_uses;
};
} // namespace

QJsonArray entityValues(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request)
{
    Tables tables(entities, request);
    QList<QJsonObject> described;
    for (const EntityDefinition& entity : entities)
        described << tables.describe(entity);
    QJsonArray values;
    for (QJsonObject& entity : described) {
        const QString name = entity.value(u"name").toString();
        entity[u"usedBy"_s] = tables.usesOf(name);
        values << withFileNames(entity, name, request);
    }
    return values;
}

QString routeOf(const EntityDefinition& entity)
{
    return entity.isAuthUserEntity() ? u"users"_s : entity.name.toLower();
}
