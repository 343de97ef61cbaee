/*
 * Suggests fields for a dashboard by their type and by words in their names. Each function starts
 * from fieldsOf(), which keeps the entity's order and skips former fields, so the first match in
 * that order wins.
 */
#include "codegen/design/entities/DashboardHints.h"

#include "codegen/design/entities/EarlierModel.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;
} // namespace

QStringList DashboardHints::fieldsOf(const EntityDefinition& entity, Kind kind)
{
    QStringList names;
    for (const FieldDefinition& field : entity.fields) {
        if (field.type.kind == kind && !EarlierModel::isFormer(field))
            names << field.name;
    }
    return names;
}

QStringList DashboardHints::statusFields(const EntityDefinition& entity)
{
    // Matches parts of names, too, such as "accountType".
    static const QRegularExpression words(u"status|state|type|category|level|priority|role"_s, anyCase);
    return fieldsOf(entity, Kind::string).filter(words);
}

std::optional<QString> DashboardHints::suggestedChartValueField(const EntityDefinition& entity)
{
    static const QRegularExpression words(
        u"amount|total|price|cost|quantity|count|value|revenue|profit|balance|score|rating"_s, anyCase);
    const QStringList numbers = fieldsOf(entity, Kind::number);
    if (numbers.isEmpty())
        return {};
    // With "age" and "totalPrice", the second is chosen; with "age" and "height", no word matches,
    // so it's "age".
    return numbers.filter(words).value(0, numbers.first());
}

QString DashboardHints::suggestedChartLabelField(const EntityDefinition& entity)
{
    static const QRegularExpression words(u"name|title|label|category|type|status"_s, anyCase);
    const QStringList texts = fieldsOf(entity, Kind::string);
    // Dates come first, then texts with a matching name, then other texts.
    return (fieldsOf(entity, Kind::date) + texts.filter(words) + texts).value(0, u"id"_s);
}
