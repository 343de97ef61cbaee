#include "generators/mobile/flutter/DartApp.h"

#include "codegen/names/Plural.h"
#include "generators/mobile/flutter/DartNames.h"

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

DartApp::DartApp(const ProjectDesign& design) : screens(design.screens)
{
    QStringList classes;
    QHash<QString, QString> classOf;
    const auto addClass = [&](const QString& name, const QString& suffix) {
        classes << DartNames::className(name, suffix, classes);
        return classOf[name] = classes.last();
    };
    for (const EntityDefinition& entity : design.entities)
        models << DartModel{addClass(entity.name, u"Model"_s)};
    for (qsizetype index = 0; index < models.size(); ++index) {
        QStringList taken = classes;
        for (const FieldDefinition& field : design.entities[index].fields) {
            taken << DartNames::fieldName(field.name, taken);
            models[index].fields << DartField{taken.last(), field.name, field.type.kind,
                                              classOf.value(field.type.entity), field.isRequired};
        }
    }

    for (ScreenDefinition& screen : screens)
        screen.name = addClass(screen.name, u"Screen"_s);
    for (ScreenDefinition& screen : screens) {
        for (QStringList* names : {&screen.modelsUsed, &screen.navigatesTo}) {
            for (QString& name : *names)
                name = classOf.value(name);
        }
    }
}

const DartModel& DartApp::model(const QString& name) const
{
    return *std::ranges::find(models, name, &DartModel::name);
}

QString DartApp::label(const ScreenDefinition& screen)
{
    const QString label = QString(screen.name).remove(u"Screen"_s);
    return label.isEmpty() ? screen.name : label;
}
