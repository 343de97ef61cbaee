#pragma once

#include "codegen/design/entities/DataModel.h"

#include <QHash>
#include <QSet>

/// The key of a field in a service's JSON.
QString jsonKey(const QString& field, const CodeGenerationRequest& request);

/// The names of entities and fields in the database. No two tables have the same name, and neither
/// do two columns of a table.
class Tables
{
public:
    Tables(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

    /// The entities with the fields that a service stores. None has the JSON key of an earlier
    /// field or of a timestamp.
    const QList<EntityDefinition>& entities() const { return m_entities; }
    QString nameOf(const QString& entity) const { return m_names.value(entity); }
    /// The name of the field's column. Empty for a list in an SQL database, because that isn't a column.
    QString columnOf(const EntityDefinition& entity, const FieldDefinition& field) const;
    bool isRequired(const EntityDefinition& entity, const FieldDefinition& field) const
    {
        return DataModel::isRequired(entity, field, m_entities);
    }
    /// A name for another table or index.
    QString claim(const QString& preferred);

private:
    QList<EntityDefinition> m_entities;
    QSet<QString> m_takenNames;
    QHash<QString, QString> m_names;
    QHash<std::pair<QString, QString>, QString> m_columns; ///< by entity and field
};
