#pragma once

#include <QStringList>

/// What a field of an entity holds.
struct FieldType
{
    enum class Kind { entity, entityList, string, number, boolean, date };

    Kind kind = Kind::string;
    /// The entity that is referred to; empty for a list of unknown things.
    QString entity = {};

    /// Any text has a type: what isn't known is a `string`, and so is a reference to none of these entities.
    static FieldType parse(const QString& text, const QStringList& availableEntities);
    /// What the name alone tells: "createdAt" is a date.
    static FieldType inferFromFieldName(const QString& name);

    /// As prompts write it and `parse` reads it: "date", "Author", "[Book]".
    QString text() const;
    /// As TypeScript calls it.
    QString jsType() const;

    bool operator==(const FieldType&) const = default;
};
