#include "generators/backend/Tables.h"

#include "generators/backend/Backends.h"
#include "generators/backend/Spelling.h"

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// The columns of every record, and those that MongoDB and PostgreSQL reserve.
const QStringList reservedColumns = u"id created_at updated_at _id tableoid xmin cmin xmax cmax ctid"_s.split(u' ');

/// Removes fields with the same key as an earlier one, because only the first can be addressed.
void removeDuplicates(QList<FieldDefinition>& fields, const CodeGenerationRequest& request)
{
    QStringList keys = {u"id"_s, jsonKey(u"createdAt"_s, request), jsonKey(u"updatedAt"_s, request)};
    fields.removeIf([&](const FieldDefinition& field) {
        const QString key = jsonKey(field.name, request);
        const bool isKnown = keys.contains(key, Qt::CaseInsensitive);
        keys << key;
        return isKnown;
    });
}
} // namespace

QString jsonKey(const QString& field, const CodeGenerationRequest& request)
{
    return traitsOf(request.backendFramework).hasSnakeCaseKeys ? Spelling::snakeCaseKey(field) : field;
}

Tables::Tables(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request) : m_entities(entities)
{
    const bool isSql = traitsOf(request.databaseType).isSql;
    for (EntityDefinition& entity : m_entities) {
        removeDuplicates(entity.fields, request);
        m_names[entity.name] = claim(Spelling::snakeCase(entity.name));
        QSet<QString> columns(reservedColumns.begin(), reservedColumns.end());
        for (const FieldDefinition& field : std::as_const(entity.fields)) {
            if (field.type.kind == Kind::entity && field.isRequired)
                m_needs[entity.name] << field.type.entity;
            if (field.type.kind != Kind::entityList || !isSql)
                m_columns[{entity.name, field.name}] =
                    Spelling::claim(columns, isSql ? Spelling::snakeCase(field.name) : field.name);
        }
    }
}

QString Tables::columnOf(const EntityDefinition& entity, const FieldDefinition& field) const
{
    return m_columns.value({entity.name, field.name});
}

bool Tables::isRequired(const EntityDefinition& entity, const FieldDefinition& field) const
{
    // If records required each other in a circle, none of them could be the first.
    return field.isRequired && field.type.kind != Kind::entityList &&
           !(field.type.kind == Kind::entity && needs(field.type.entity, entity.name));
}

QString Tables::claim(const QString& preferred)
{
    // SQLite and PostgreSQL each reserve a prefix.
    return Spelling::claim(m_taken, preferred.startsWith(u"sqlite_") || preferred.startsWith(u"pg_") ? u'_' + preferred
                                                                                                     : preferred);
}

/// Whether required references lead from one entity to the other.
bool Tables::needs(const QString& from, const QString& to) const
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
