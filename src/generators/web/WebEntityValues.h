#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "generators/web/WebFamily.h"

/// What the templates know about the entities that have pages: every spelling of their names, and their fields with the
/// cells from the framework's tables. A reference to any other entity counts as one to the built-in user.
QJsonArray webEntityValues(const WebFamily& family, const QList<EntityDefinition>& entities, bool hasLogins,
                           bool hasBoard);

/// The plural as part of a function's name, where it has to differ from the singular: "MensShoes", "AllSheep".
QString pluralIdentifier(const EntityDefinition& entity);

/// Whether a field's name says that it stores passwords. They're shown only on the record's own page.
bool isPassword(const FieldDefinition& field);

/// What people read for an entity or a field, in a sentence and on its own: the label, otherwise the name. It's safe in
/// any template.
struct DisplayName
{
    explicit DisplayName(const auto& named) : DisplayName(named.name, named.label) {}
    DisplayName(const QString& name, const QString& label);

    QString words; ///< "borrowed on"
    QString label; ///< "Borrowed on"
};
