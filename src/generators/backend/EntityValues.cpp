#include "generators/backend/EntityValues.h"

#include <QJsonObject>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// What a field's type is in each language and database, in the order of FieldType::Kind.
constexpr struct
{
    QStringView js;
    QStringView sqlite;
} types[] = {
    {u"reference", u"INTEGER"}, {u"list", u""},           {u"string", u"TEXT"},
    {u"number", u"REAL"},       {u"boolean", u"INTEGER"}, {u"date", u"TEXT"},
};

QJsonObject typeValues(Kind kind)
{
    const auto& type = types[int(kind)];
    return {{u"js"_s, type.js.toString()}, {u"sqlite"_s, type.sqlite.toString()}};
}

/// As `toDbName` of a generated service spells it.
QString snakeCase(QString name)
{
    static const QRegularExpression hump(u"([a-z0-9])([A-Z])"_s);
    for (QChar& character : name.replace(hump, u"\\1_\\2"_s)) {
        if (character <= u'Z')
            character = character.toLower();
    }
    return name;
}

/// The wish, or that with the first free number.
QString claim(QSet<QString>& taken, const QString& wish)
{
    QString name = wish;
    for (int number = 2; taken.contains(name); ++number)
        name = wish + u'_' + QString::number(number);
    taken << name;
    return name;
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
        QSet<QString> columnNames = {u"id"_s, u"created_at"_s, u"updated_at"_s};
        QJsonArray fields, columns, lists;
        QStringList names;
        for (const FieldDefinition& field : entity.fields) {
            names << field.name;
            if (QStringList{u"createdAt"_s, u"updatedAt"_s}.contains(field.name, Qt::CaseInsensitive))
                continue;
            fields << describe(entity, field, columnNames);
            (field.type.kind == Kind::entityList ? lists : columns) << fields.last();
        }
        return {{u"name"_s, entity.name},
                {u"route"_s, routeOf(entity)},
                {u"isAccount"_s, isAccount(entity)},
                {u"table"_s, m_tables[entity.name]},
                {u"fields"_s, fields},
                {u"columns"_s, columns},
                {u"lists"_s, lists},
                {u"fieldNames"_s, names.join(u", ")}};
    }

    /// Complete when all entities have been described.
    QJsonArray usesOf(const QString& entity) const { return m_uses.value(entity); }

private:
    bool isAccount(const EntityDefinition& entity) const { return m_request.includeAuth && entity.isAuthUserEntity(); }

    QJsonObject describe(const EntityDefinition& entity, const FieldDefinition& field, QSet<QString>& columnNames)
    {
        const bool isList = field.type.kind == Kind::entityList;
        const bool isReference = field.type.kind == Kind::entity;
        const QString name = snakeCase(field.name);
        const QString table = isList ? claimTable(m_tables[entity.name] + u'_' + name) : m_tables[entity.name];
        const QString column = isList ? u"item_id"_s : claim(columnNames, name);
        // Of records that require each other in a circle, none could be the first.
        const bool isRequired = field.isRequired && !isList && !(isReference && needs(field.type.entity, entity.name));
        if (isList || isReference) {
            m_uses[field.type.entity] << QJsonObject{{u"name"_s, entity.name},
                                                     {u"table"_s, table},
                                                     {u"column"_s, column},
                                                     {u"owner"_s, isList ? u"owner_id"_s : u"id"_s}};
        }
        return {{u"name"_s, field.name},
                {u"type"_s, typeValues(field.type.kind)},
                {u"isRequired"_s, isRequired},
                {u"notNull"_s, isRequired ? u" NOT NULL"_s : QString()},
                {u"isReference"_s, isReference},
                {u"isList"_s, isList},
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

    /// SQLite keeps a prefix for itself.
    QString claimTable(const QString& wish) { return claim(m_taken, wish.startsWith(u"sqlite_") ? u'_' + wish : wish); }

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
        entity[u"usedBy"_s] = tables.usesOf(entity.value(u"name").toString());
        values << entity;
    }
    return values;
}

QString routeOf(const EntityDefinition& entity)
{
    return entity.isAuthUserEntity() ? u"users"_s : entity.name.toLower();
}
