#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <QJsonObject>

/// The charts of a dashboard: `pies` for boolean fields, `distributions` for status fields, and of `valueCharts` one
/// for each entity with a number. `hasCharts`, `hasAxes`, `hasBars` and `hasLines` tell what must be imported for them;
/// `hasCounts`, whether there is one of the first two kinds.
QJsonObject dashboardValues(const QList<EntityDefinition>& entities);
