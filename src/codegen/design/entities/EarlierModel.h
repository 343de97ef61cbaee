#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// Compares two data models: the earlier one, whose records people have stored, and that of a later request. An entity
/// is named like "Member", and a field like "Film.year".
namespace EarlierModel {
/// The earlier entities that the new data model lacks in whole or in part, with only the missing fields.
QList<EntityDefinition> lacking(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The names of what `lacking` finds.
QStringList missing(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The new data model, plus everything that it doesn't mention, except what is `dropped`. An entity that's still
/// referred to always stays. Otherwise, the fields that refer to a dropped entity are removed, too. A field can be
/// dropped as just "year" if only one entity lacks such a field. If a field's new type wouldn't show the stored values,
/// the old field stays next to the new one.
QList<EntityDefinition> completed(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities,
                                  QStringList dropped);
} // namespace EarlierModel
