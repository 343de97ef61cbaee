#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "generators/web/WebFamily.h"

/// What the templates know of the entities that have pages: every spelling of their names, and their fields with the
/// cells of the family's tables. A reference to any other entity leads to the user of the authentication.
QJsonArray webEntityValues(const WebFamily& family, const QList<EntityDefinition>& entities, bool hasLogins,
                           bool hasBoard);

/// The plural as a part of a function's name, where it must differ from the singular: "MensShoes", "AllSheep".
QString pluralIdentifier(const EntityDefinition& entity);

/// The plural as a heading: "Cleaning duties" for CleaningDuties. Words of the model's own stay as they are.
QString pluralLabelOf(const EntityDefinition& entity);

/// A name as it stands in a sentence: "borrowedOn", "borrowed_on" and "borrowedon" are all "borrowed on".
QString wordsOf(const QString& name);

/// Whether its name says that it holds passwords, which stand on a record's own page alone.
bool isPassword(const FieldDefinition& field);

/// What people read of an entity or a field, in a sentence and alone: its label, else its name. It can stand in any
/// template without a filter.
struct ShownName
{
    explicit ShownName(const auto& named) : ShownName(named.name, named.label) {}
    ShownName(const QString& name, const QString& label);

    QString words; ///< "borrowed on"
    QString label; ///< "Borrowed on"
};
