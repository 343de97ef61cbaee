/*
 * Translates a design into Dart models and writes the Dart expressions for their fields. The
 * constructor pairs the names made for Dart with the approved ones from the design. Fields then
 * use the Dart name in code and the key in JSON, so both have to stay together.
 */
#include "generators/mobile/flutter/DartApp.h"

#include "base/EnumTable.h"
#include "codegen/names/AppIdentifier.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileApp.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

QString DartField::type() const
{
    constexpr auto types = enumTable<Kind, QStringView>({
        {Kind::entity, u"%"},
        {Kind::entityList, u"List<%>"},
        {Kind::string, u"String"},
        {Kind::number, u"double"},
        {Kind::boolean, u"bool"},
        {Kind::date, u"DateTime"},
    });
    // Without a model, the placeholder becomes String, so such a list has the type `List<String>`.
    return types[int(kind)].toString().replace(u'%', model.isEmpty() ? u"String"_s : model);
}

QString DartField::fromJson() const
{
    // Data from an earlier version of the app may lack the field.
    constexpr auto values = enumTable<Kind, QStringView>({
        {Kind::entity, u"%1.fromJson(%2)"},
        {Kind::entityList, u"[for (final item in %2 is List ? %2 as List : []) if (item is Map<String, dynamic>) "
                           u"%1.fromJson(item)]"},
        {Kind::string, u"(%2 ?? '').toString()"},
        {Kind::number, u"double.tryParse(%2.toString()) ?? 0"},
        {Kind::boolean, u"%2 == true"},
        {Kind::date, u"DateTime.tryParse(%2.toString()) ?? DateTime.now()"},
    });
    // A list without a model keeps each element as text, while a list of models skips elements
    // that aren't JSON objects.
    const bool isTextList = kind == Kind::entityList && model.isEmpty();
    const QString jsonValue = u"json['%1']"_s.arg(key);
    // The key is inserted last, so that a "%1" in it isn't taken for the model's placeholder.
    const QString value = (isTextList ? u"[for (final item in %2 is List ? %2 as List : []) item.toString()]"_s
                                      : values[int(kind)].toString())
                              .replace(u"%1"_s, model)
                              .replace(u"%2"_s, jsonValue);
    // An optional field stays null instead of getting a default. For an optional boolean with the
    // key "done", this gives `json['done'] == null ? null : json['done'] == true`.
    return isRequired ? value : u"%1 == null ? null : %2"_s.arg(jsonValue, value);
}

QString DartField::toJson() const
{
    // Dart's jsonEncode can't encode a DateTime, so dates become text that `DateTime.tryParse` can
    // read back. An optional date needs `?.` because it may be null.
    return kind == Kind::date ? name + (isRequired ? u".toIso8601String()"_s : u"?.toIso8601String()"_s) : name;
}

QStringList DartModel::references() const
{
    QStringList names;
    for (const DartField& field : fields) {
        if (!field.model.isEmpty() && !names.contains(field.model))
            names << field.model;
    }
    return names;
}

QString DartModel::listVariable() const
{
    // The leading underscore makes the variable private to its Dart library.
    return u'_' + Identifier::variableFrom(name) + u"List"_s;
}

QJsonObject DartModel::values() const
{
    return {{u"name"_s, name},
            {u"plural"_s, pluralize(name)},
            {u"file"_s, DartNames::fileName(name)},
            {u"list"_s, listVariable()},
            {u"key"_s, key}};
}

DartApp::DartApp(const ProjectDesign& design)
{
    const MobileApp app(design, {DartNames::className, DartNames::fieldName});
    screens = app.screens;
    itemModels = app.itemModels;
    storedModels = app.storedModels();
    // The app's models and the design's entities are matched by index, so both lists need the same
    // order.
    for (qsizetype index = 0; index < app.models.size(); ++index) {
        const QString approvedName = design.entities[index].name;
        models << DartModel{app.models[index].name, app.models[index].name};
        // If the conversion to ASCII would change the approved name, the key keeps that name as it
        // was approved.
        if (AppIdentifier::ascii(approvedName) != approvedName)
            models.last().key = approvedName;
        // This iterator moves along with the loop, so the design's entity needs the same fields in
        // the same order as the app's model.
        auto approved = design.entities[index].fields.begin();
        for (const FieldDefinition& field : app.models[index].fields)
            models.last().fields << DartField{field.name, approved++->name, field.type.kind, field.type.entity,
                                              field.isRequired};
    }
}

const DartModel& DartApp::model(const QString& name) const
{
    // The result is dereferenced directly, so `name` has to be the Dart name of an existing model,
    // not the approved name.
    return *std::ranges::find(models, name, &DartModel::name);
}
