#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <QJsonObject>

/// The charts of a dashboard: `pies` for boolean fields, `distributions` for status fields, and one of the
/// `valueCharts` for each entity with a number. `hasCharts`, `hasAxes`, `hasBars`, and `hasLines` say what the page has
/// to import. `hasCounts` is true if there are any pies or distributions.
QJsonObject dashboardValues(const QList<EntityDefinition>& entities);
