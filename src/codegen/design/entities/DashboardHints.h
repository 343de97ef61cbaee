#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <optional>

/// Which fields of an entity are worth a chart. All answer with names of fields, in the entity's order.
namespace DashboardHints {
QStringList fieldsOf(const EntityDefinition& entity, FieldType::Kind kind);
/// The texts whose names promise few different values: "status", "userRole".
QStringList statusFields(const EntityDefinition& entity);
/// The number to plot; nothing when the entity has none.
std::optional<QString> suggestedChartValueField(const EntityDefinition& entity);
/// What to plot it over: a date, else a text, else "id".
QString suggestedChartLabelField(const EntityDefinition& entity);
} // namespace DashboardHints
