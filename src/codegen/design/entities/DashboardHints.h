#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <optional>

/// Finds the fields of an entity that are worth a chart. Field names are returned in the entity's order.
namespace DashboardHints {
/// Without the fields that a new one has replaced.
QStringList fieldsOf(const EntityDefinition& entity, FieldType::Kind kind);
/// Text fields whose names suggest only a few different values, such as "status" or "userRole".
QStringList statusFields(const EntityDefinition& entity);
/// The field to plot. Empty if the entity has no number.
std::optional<QString> suggestedChartValueField(const EntityDefinition& entity);
/// The field to plot the number over: a date, otherwise a text field, otherwise "id".
QString suggestedChartLabelField(const EntityDefinition& entity);
} // namespace DashboardHints
