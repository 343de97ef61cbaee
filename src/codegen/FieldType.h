#pragma once

#include <QString>

/// What a field of an entity holds.
struct FieldType
{
    enum class Kind { entity, entityList, string, number, boolean, date };

    Kind kind = Kind::string;
    /// The entity that is referred to; empty for a list of unknown things.
    QString entity = {};

    /// Any text has a type: what isn't known is a `string`.
    static FieldType parse(const QString& text);
    /// What the name alone tells: "createdAt" is a date.
    static FieldType inferFromFieldName(const QString& name);

    /// As TypeScript calls it.
    QString jsType() const;

    bool operator==(const FieldType&) const = default;
};
