#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// "Task/Tasks: title string, done? boolean; …". If an entity has a label, it follows the name: "Task (Job)/Jobs".
inline QString summary(const QList<EntityDefinition>& list)
{
    const auto called = [](const auto& named) {
        return named.label.isEmpty() ? named.name : QStringLiteral("%1 (%2)").arg(named.name, named.label);
    };
    QStringList entities;
    for (const EntityDefinition& entity : list) {
        QStringList fields;
        for (const FieldDefinition& field : entity.fields)
            fields << called(field) + (field.isRequired ? QStringLiteral(" ") : QStringLiteral("? ")) +
                          field.type.text();
        entities << QStringLiteral("%1/%2: %3").arg(called(entity), entity.pluralName, fields.join(u", "));
    }
    return entities.join(u"; ");
}
