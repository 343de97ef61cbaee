#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// Compares the data model that people have stored records with to that of a later request. An entity is named like
/// "Member", and a field like "Film.year".
namespace EarlierModel {
/// The entities that the new model lacks in whole or in part, with only the missing fields.
QList<EntityDefinition> lacking(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The names of what `lacking` finds.
QStringList missing(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The new model, plus everything that it doesn't mention, except what is `dropped`. An entity that the new model still
/// refers to always stays. Otherwise, the fields that refer to it are dropped, too. A field can be dropped as just
/// "year" if only one entity lacks such a field. If a field's new type wouldn't show the stored values, the old field
/// stays next to the new one.
QList<EntityDefinition> completed(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities,
                                  QStringList dropped);
} // namespace EarlierModel
