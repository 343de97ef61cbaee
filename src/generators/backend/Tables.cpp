#include "generators/backend/Tables.h"

#include "codegen/names/NamesOf.h"
#include "generators/backend/Backends.h"
#include "generators/backend/Spelling.h"

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// The columns of every record, and those that MongoDB and PostgreSQL reserve.
const QStringList reservedColumns =
    u"id created_at updated_at utc_dates utcDates _id tableoid xmin cmin xmax cmax ctid"_s.split(u' ');

/// The preferred name of a field's column. An entity called User becomes the account if the project gets logins. It may
/// have had a "role" of its own before, so the columns of logins have a prefix. People keep their names and addresses.
QString columnFor(const EntityDefinition& entity, const FieldDefinition& field, bool isSql)
{
    static const QStringList shared = {u"email"_s, u"username"_s};
    const bool isForLogins = entity.isAuthUserEntity() && !shared.contains(field.name) &&
                             namesOf(EntityDefinition::authUser().fields).contains(field.name);
    const QString name = isForLogins ? u"account_"_s + field.name : field.name;
    return isSql ? Spelling::snakeCase(name) : name;
}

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
    return traitsOf(request.backendFramework).hasSnakeCaseKeys ? Identifier::snakeCaseKey(field) : field;
}

Tables::Tables(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request) : m_entities(entities)
{
    const bool isSql = traitsOf(request.databaseType).isSql;
    for (EntityDefinition& entity : m_entities) {
        removeDuplicates(entity.fields, request);
        m_names[entity.name] = claim(Spelling::snakeCase(entity.name));
        QSet<QString> columns(reservedColumns.begin(), reservedColumns.end());
        for (const FieldDefinition& field : std::as_const(entity.fields)) {
            if (field.type.kind != Kind::entityList || !isSql)
                m_columns[{entity.name, field.name}] = Spelling::claim(columns, columnFor(entity, field, isSql));
        }
    }
}

QString Tables::columnOf(const EntityDefinition& entity, const FieldDefinition& field) const
{
    return m_columns.value({entity.name, field.name});
}

QString Tables::claim(const QString& preferred)
{
    // SQLite and PostgreSQL each reserve a prefix.
    return Spelling::claim(
        m_takenNames, preferred.startsWith(u"sqlite_") || preferred.startsWith(u"pg_") ? u'_' + preferred : preferred);
}
