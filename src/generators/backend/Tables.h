#pragma once

#include "codegen/request/CodeGenerationRequest.h"

#include <QHash>
#include <QSet>

/// The key of a field in the JSON of a service.
QString jsonKey(const QString& field, const CodeGenerationRequest& request);

/// The names that a database has for entities and fields. No two tables, nor two columns of a table, have the same.
class Tables
{
public:
    Tables(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

    /// With the fields that a service stores: none has the JSON key of an earlier one, or of a time stamp.
    const QList<EntityDefinition>& entities() const { return m_entities; }
    QString nameOf(const QString& entity) const { return m_names.value(entity); }
    /// Empty for an SQL database's list, which is no column.
    QString columnOf(const EntityDefinition& entity, const FieldDefinition& field) const;
    bool isRequired(const EntityDefinition& entity, const FieldDefinition& field) const;
    /// A name for a further table or index.
    QString claim(const QString& wish);

private:
    bool needs(const QString& from, const QString& to) const;

    QList<EntityDefinition> m_entities;
    QSet<QString> m_taken;
    QHash<QString, QString> m_names;
    QHash<std::pair<QString, QString>, QString> m_columns; ///< by entity and field
    QHash<QString, QStringList> m_needs;
};
