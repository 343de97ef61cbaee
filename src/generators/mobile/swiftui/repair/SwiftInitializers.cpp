/*
 * Rewrites the arguments of calls that create the app's models, so that they fit the fields in the
 * design. For each call, the arguments with known labels are assigned first, then the others are
 * matched to fields that are still free, and some missing values get a default. The result is
 * written in the order of the fields. If a required value is still missing, the call isn't
 * touched. Changed text is scanned and processed again until it stays the same.
 */
#include "generators/mobile/swiftui/repair/SwiftInitializers.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/swiftui/SwiftNames.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;
using Kind = FieldType::Kind;

namespace {
using Values = QHash<QString, QString>;

// Judges by the source text of the value. A string needs just its opening quote, so `"a" + b`
// counts as one. Numbers, booleans, and dates have to match completely, so `count + 1` or a
// variable has no kind.
std::optional<Kind> kindOfLiteral(const QString& value)
{
    const std::pair<QString, Kind> literals[] = {{uR"(\A")"_s, Kind::string},
                                                 {uR"(\A\d+(\.\d+)?\z)"_s, Kind::number},
                                                 {uR"(\A(true|false)\z)"_s, Kind::boolean},
                                                 {uR"(\A(Date\(\)|(Date)?\.now)\z)"_s, Kind::date}};
    for (const auto& [form, kind] : literals) {
        if (value.contains(pattern(form)))
            return kind;
    }
    return {};
}

/// Whether the label comes from the examples in the prompts, which models copy.
bool isPlaceholder(const QString& label)
{
    return label.contains(pattern(uR"(\A(fieldName|otherField\d*|yetAnotherField)\z)"_s));
}

/// The field without a value that an argument with an unknown label is probably for. Empty if there's none.
QString fieldFor(const Call::Argument& argument, const EntityDefinition& model, const Values& values)
{
    // Takes the first free field in declared order. The caller stores each result in `values`, so
    // two unknown arguments can't get the same field.
    const auto first = [&](auto fits) {
        const auto field = std::ranges::find_if(
            model.fields, [&](const FieldDefinition& any) { return !values.contains(any.name) && fits(any); });
        return field == model.fields.end() ? QString() : field->name;
    };
    const QStringList titles = {u"title"_s, u"name"_s};
    // In `Product(title: t, status: inStock, price: p)`, `title` goes to the field `name` because
    // both are in `titles`, and `status` goes to the field `inStock` because its value has that
    // name.
    const QString named = first([&](const FieldDefinition& field) {
        return field.name == argument.value || (titles.contains(argument.label) && titles.contains(field.name));
    });
    if (!named.isEmpty())
        return named;
    const std::optional<Kind> kind = kindOfLiteral(argument.value);
    // If the value has no known kind, `value_or` compares the field's kind with itself, so the
    // first free field of whatever kind is taken.
    if (isPlaceholder(argument.label))
        return first([&](const FieldDefinition& field) { return field.type.kind == kind.value_or(field.type.kind); });
    // A value without a known kind equals no field's kind, so the result is empty here.
    return first([&](const FieldDefinition& field) { return field.isRequired && field.type.kind == kind; });
}

/// The default for a required field that models tend to forget. Empty for any other.
QString defaultOf(const FieldDefinition& field, const Values& values)
{
    const Kind kind = field.type.kind;
    if (kind == Kind::date && (field.name == u"createdAt" || field.name == u"date"))
        return u"Date()"_s;
    if (kind == Kind::number && field.name == u"priority")
        return u"1"_s;
    if (kind == Kind::string && field.name == u"status")
        return u"\"Pending\""_s;
    // Values are source text, so the comparison includes the opening quote: `"Completed"` gives
    // `true`. A missing status gives `false`.
    if (kind == Kind::boolean && field.name == u"completed")
        return values[u"status"_s].startsWith(u"\"complete", Qt::CaseInsensitive) ? u"true"_s : u"false"_s;
    return {};
}

/// The arguments as the model requires them. Empty if no rule makes them match.
std::optional<QStringList> fitted(const Call& call, const EntityDefinition& model)
{
    Values values;
    QList<Call::Argument> unknown;
    // Known labels have to be stored before an unknown one is placed. Otherwise, it could take a
    // field that a later argument names.
    for (const Call::Argument& argument : call.arguments) {
        if (argument.label == u"id" || std::ranges::count(model.fields, argument.label, &FieldDefinition::name) > 0)
            values[argument.label] = argument.value;
        else
            unknown << argument;
    }
    // An argument without a field is dropped if it's a date literal, or a literal with a
    // placeholder label. Anything else may matter, so the whole call is given up.
    for (const Call::Argument& argument : std::as_const(unknown)) {
        const std::optional<Kind> kind = kindOfLiteral(argument.value);
        if (const QString field = fieldFor(argument, model, values); !field.isEmpty())
            values[field] = argument.value;
        else if (kind != Kind::date && !(kind && isPlaceholder(argument.label)))
            return {};
    }

    QStringList arguments;
    if (values.contains(u"id"_s))
        arguments << u"id: "_s + values[u"id"_s];
    // Swift requires arguments in the order of the parameters. An optional field without a value
    // is left out.
    for (const FieldDefinition& field : model.fields) {
        QString value = values.value(field.name, field.isRequired ? defaultOf(field, values) : QString());
        // `.formatted()` turns a date into a string, which a date field can't take:
        // `Date().formatted()` becomes `Date()`.
        if (field.type.kind == Kind::date)
            value.remove(pattern(uR"(\.formatted\(\)\z)"_s));
        if (!value.isEmpty())
            arguments << u"%1: %2"_s.arg(field.name, value);
        else if (field.isRequired)
            return {};
    }
    return arguments;
}
} // namespace

QString fixInitializers(const ScannedCode& source, const RepairContext& context)
{
    const QList<EntityDefinition> models = SwiftNames::structsOf(context.design);
    QStringList names = namesOf(models);
    // The file's own types may have other initializers.
    for (const QString& ownType : captures(source, uR"(\b(?:struct|class|extension) (\w+))"_s))
        names.removeAll(ownType);

    Edits edits;
    for (const Call& call : Call::find(source, anyOf(names))) {
        // The names searched for come from `models`, so the lookup finds an entry.
        const auto arguments = fitted(call, *std::ranges::find(models, call.name, &EntityDefinition::name));
        QStringList given;
        for (const Call::Argument& argument : call.arguments)
            given << u"%1: %2"_s.arg(argument.label, argument.value);
        // Arguments that already fit are skipped, which also lets the repetition end. A call
        // without arguments has no position to put new ones.
        if (!arguments || given.isEmpty() || *arguments == given)
            continue;
        const qsizetype start = call.arguments.first().start;
        // A line break between the opening parenthesis and the first argument means that each
        // argument goes on its own line, indented like the first.
        const bool isOneLine = !source.text().first(start).sliced(call.open).contains(u'\n');
        edits.replace(start, call.arguments.last().end,
                      arguments->join(isOneLine ? u", "_s : u",\n%1"_s.arg(indentationAt(source, start))));
    }
    // A changed call may contain other calls, so run again until nothing changes.
    const QString text = edits.appliedTo(source.text());
    return text == source.text() ? text : fixInitializers({text, Syntax::swift}, context);
}
