#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// Compares what a project has stored so far with a later data model. Entities are written as `Member`, and fields as
/// `Film.year`.
namespace EarlierModel {
/// Everything that the project has ever stored, even if it no longer shows it.
QList<EntityDefinition> stored(const CodeGenerationRequest& request);
/// The fields of the earlier data model that are missing from the new one, grouped by entity.
QList<EntityDefinition> missingFields(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// The names of what `missingFields` finds.
QStringList missingNames(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities);
/// Returns the new data model, plus everything from the earlier one that it doesn't mention and that isn't `removed`. A
/// removed entity stays if the new model still refers to it. Otherwise, the references to it are removed, too.
///
/// A stored field never changes its type. If the new model gives it another one, that's a new field with its own name,
/// and "(old)" is added to the label of the stored one.
QList<EntityDefinition> completed(const CodeGenerationRequest& request, const QList<EntityDefinition>& entities,
                                  const QStringList& removed);
/// Whether the field is only there to show its stored values, because a new field has replaced it.
bool isFormer(const FieldDefinition& field);
/// Makes each field optional that wasn't required from the start. Otherwise, earlier records couldn't be saved anymore,
/// and devices that don't know the field couldn't add new ones.
QList<EntityDefinition> withOptionalAdditions(const QList<EntityDefinition>& earlier, QList<EntityDefinition> entities);
} // namespace EarlierModel
