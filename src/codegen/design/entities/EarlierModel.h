#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// Compares an earlier data model, for which there may be stored records, with a later one. Entities are written as
/// `Member`, and fields as `Film.year`.
namespace EarlierModel {
/// The fields of the earlier data model that are missing from the new one, grouped by entity.
QList<EntityDefinition> missingFields(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The names of what `missingFields` finds.
QStringList missingNames(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// Returns the new data model, plus everything from the earlier one that it doesn't mention, except what is `dropped`.
/// An entity always stays if the new model still refers to it. Dropping an entity also removes the fields that refer to
/// it. A field can be dropped as just "year" if only one of the left-out fields has that name. If a field's new type
/// couldn't show the stored values, the old field stays next to the new one.
QList<EntityDefinition> completed(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities,
                                  QStringList dropped);
/// Returns the field that `completed` has added because this one's stored values don't fit the new type, if any.
const FieldDefinition* retypedVersionOf(const FieldDefinition& field, const QList<FieldDefinition>& fields);
/// Whether the field is only there to show its stored values, because a new field has replaced it.
bool isFormer(const FieldDefinition& field, const QList<FieldDefinition>& fields);
/// Makes each field optional that wasn't required from the start, or that has another type now. Otherwise, earlier
/// records couldn't be saved anymore, and devices that don't know the field couldn't add new ones.
QList<EntityDefinition> withOptionalAdditions(const QList<EntityDefinition>& earlier, QList<EntityDefinition> entities);
} // namespace EarlierModel
