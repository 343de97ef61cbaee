#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// "Task/Tasks: title string, done? boolean; …"
inline QString summary(const QList<EntityDefinition>& list)
{
    QStringList entities;
    for (const EntityDefinition& entity : list) {
        QStringList fields;
        for (const FieldDefinition& field : entity.fields)
            fields << field.name + (field.isRequired ? QStringLiteral(" ") : QStringLiteral("? ")) + field.type.text();
        entities << QStringLiteral("%1/%2: %3").arg(entity.name, entity.pluralName, fields.join(u", "));
    }
    return entities.join(u"; ");
}
