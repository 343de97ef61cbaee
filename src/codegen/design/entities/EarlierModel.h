#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// The data model with which people have stored records, beside the one of a further order. Names are "Member" for an
/// entity and "Film.year" for a field.
namespace EarlierModel {
/// The entities that the new model lacks, and others with only those fields that it lacks.
QList<EntityDefinition> lacking(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// Their names.
QStringList missing(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The new model with all that it doesn't mention, except what is `dropped`. An entity that the new model still refers
/// to is kept in any case; otherwise the fields that refer to it go with it. A field may be dropped as "year", if only
/// one entity lacks such a field. A field whose new type wouldn't show what is stored stays beside the new one.
QList<EntityDefinition> completed(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities,
                                  QStringList dropped);
} // namespace EarlierModel
