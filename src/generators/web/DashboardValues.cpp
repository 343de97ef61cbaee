/*
 * Collects the values that describe a dashboard's charts. Each entity's fields are sorted into
 * charts by DashboardHints, and `chartOf` builds the part that all charts share. The flags are
 * derived at the end from the collected lists, so an entity without suitable fields changes
 * nothing.
 */
#include "generators/web/DashboardValues.h"

#include "base/text/Text.h"
#include "codegen/design/entities/DashboardHints.h"
#include "codegen/names/NamesOf.h"
#include "generators/web/WebEntityValues.h"

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
// The field must be one of the entity's own, because the result of `namesake` is dereferenced
// without a test. With `order` as the lowercase name, `isPaid` gives the variable `orderIsPaid`.
QJsonObject chartOf(const EntityDefinition& entity, const QString& field)
{
    const QString lower = inLowerCase(entity.name);
    return {
        {u"entity"_s, QJsonObject{{u"name"_s, entity.name}, {u"lower"_s, lower}, {u"plural"_s, entity.pluralLabel()}}},
        {u"field"_s, field},
        {u"label"_s, DisplayName(*namesake(entity.fields, field)).label},
        {u"variable"_s, lower + field.left(1).toUpper() + field.mid(1)}};
}
} // namespace

QJsonObject dashboardValues(const QList<EntityDefinition>& entities)
{
    QJsonArray pies, distributions, valueCharts;
    bool hasLines = false;
    bool hasValueBars = false;
    for (const EntityDefinition& entity : entities) {
        for (const QString& field : DashboardHints::fieldsOf(entity, Kind::boolean))
            pies << chartOf(entity, field);
        for (const QString& field : DashboardHints::statusFields(entity))
            distributions << chartOf(entity, field);
        if (const std::optional<QString> field = DashboardHints::suggestedChartValueField(entity)) {
            // An entity with a date field gets a line, any other gets bars.
            const bool isLine = !DashboardHints::fieldsOf(entity, Kind::date).isEmpty();
            (isLine ? hasLines : hasValueBars) = true;
            QJsonObject chart = chartOf(entity, *field);
            chart[u"labelField"] = DashboardHints::suggestedChartLabelField(entity);
            chart[u"isLine"] = isLine;
            valueCharts << chart;
        }
    }
    // Distributions count as bars, too, so they need axes even if there are no value charts.
    const bool hasBars = hasValueBars || !distributions.isEmpty();
    return {{u"pies"_s, pies},
            {u"distributions"_s, distributions},
            {u"valueCharts"_s, valueCharts},
            {u"hasCounts"_s, !pies.isEmpty() || !distributions.isEmpty()},
            {u"hasBars"_s, hasBars},
            {u"hasLines"_s, hasLines},
            {u"hasAxes"_s, hasBars || hasLines},
            {u"hasLegend"_s, !pies.isEmpty() || !valueCharts.isEmpty()},
            {u"hasCharts"_s, hasBars || hasLines || !pies.isEmpty()}};
}
