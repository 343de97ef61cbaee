#include "generators/mobile/flutter/DartApp.h"

#include "codegen/names/Plural.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileApp.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

QString DartField::type() const
{
    // In the order of FieldType::Kind.
    constexpr QStringView types[] = {u"%", u"List<%>", u"String", u"int", u"bool", u"DateTime"};
    return types[int(kind)].toString().replace(u'%', model.isEmpty() ? u"String"_s : model);
}

QString DartModel::identity() const
{
    const auto field = std::ranges::find_if(fields, &DartField::isIdentity);
    return field == fields.end() ? QString() : field->name;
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
    return u'_' + name.first(1).toLower() + name.sliced(1) + u"List"_s;
}

QJsonObject DartModel::values() const
{
    return {{u"name"_s, name},
            {u"plural"_s, pluralize(name)},
            {u"file"_s, DartNames::fileName(name)},
            {u"list"_s, listVariable()},
            {u"identity"_s, identity().isEmpty() ? u"id"_s : identity()}};
}

DartApp::DartApp(const ProjectDesign& design)
{
    const MobileApp app(design, {DartNames::className, DartNames::fieldName});
    screens = app.screens;
    storedModels = app.storedModels();
    for (qsizetype index = 0; index < app.models.size(); ++index) {
        models << DartModel{app.models[index].name};
        auto approved = design.entities[index].fields.begin();
        for (const FieldDefinition& field : app.models[index].fields)
            models.last().fields << DartField{field.name, approved++->name, field.type.kind, field.type.entity,
                                              field.isRequired};
    }
}

const DartModel& DartApp::model(const QString& name) const
{
    return *std::ranges::find(models, name, &DartModel::name);
}
