#pragma once

#include <optional>
#include <QStringList>

/// What a field of an entity holds.
struct FieldType
{
    enum class Kind { entity, entityList, string, number, boolean, date };

    Kind kind = Kind::string;
    /// The entity that is referred to; empty for a list of unknown things.
    QString entity = {};

    /// The type that a text names, perhaps with notes: "number (in euros)". Nothing for what isn't known. A reference
    /// to none of these entities is a `string`.
    static std::optional<FieldType> written(const QString& text, const QStringList& availableEntities);
    /// What the name alone tells: "createdAt" is a date.
    static FieldType inferFromFieldName(const QString& name);

    /// As prompts write it and `written` reads it: "date", "Author", "[Book]".
    QString text() const;
    /// As TypeScript calls it.
    QString jsType() const;

    bool operator==(const FieldType&) const = default;
};
