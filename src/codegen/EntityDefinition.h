#pragma once

#include "codegen/FieldType.h"

#include <QJsonArray>
#include <QList>

struct FieldDefinition
{
    QString name;
    FieldType type = {};
    bool isRequired = true;

    bool operator==(const FieldDefinition&) const = default;
};

/// A kind of thing that the generated project stores, such as Task or BlogPost.
struct EntityDefinition
{
    QString name;
    QString pluralName;
    QList<FieldDefinition> fields;

    bool operator==(const EntityDefinition&) const = default;

    /// From objects with `name`, `pluralName` and `fields`. What can't be read is left out. A field that is named like
    /// an entity refers to it.
    static QList<EntityDefinition> listFrom(const QJsonArray& entities);
};
