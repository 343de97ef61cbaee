#pragma once

#include <optional>
#include <QStringList>

/// The type of an entity's field.
struct FieldType
{
    enum class Kind { entity, entityList, string, number, boolean, date };

    Kind kind = Kind::string;
    /// The entity that the field refers to. Empty for a list of unknown elements.
    QString entity = {};

    /// Reads a type, perhaps with notes: "number (in euros)". Returns nothing if the type is unknown. A reference to
    /// any entity that isn't available becomes a `string`.
    static std::optional<FieldType> parse(const QString& text, const QStringList& availableEntities);
    /// Guesses the type from the name alone: "createdAt" is a date.
    static FieldType inferFromFieldName(const QString& name);

    /// The type as prompts write it and `parse` reads it: "date", "Author", "[Book]".
    QString text() const;
    /// The type's name in TypeScript.
    QString jsType() const;

    bool operator==(const FieldType&) const = default;
};
