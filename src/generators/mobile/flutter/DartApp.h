#pragma once

#include "codegen/design/ProjectDesign.h"

#include <QJsonObject>

struct DartField
{
    QString name;
    QString key; ///< in JSON: the name that was approved
    FieldType::Kind kind;
    QString model; ///< the class that the field refers to, if any
    bool isRequired;

    /// The type without the "?" of an optional field.
    QString type() const;
    /// The expressions that read the field from `json` and write it.
    QString fromJson() const;
    QString toJson() const;
};

struct DartModel
{
    QString name;
    QString key; ///< the key under which its items are stored
    QList<DartField> fields = {};

    /// The classes that its fields refer to, without duplicates.
    QStringList references() const;
    /// The variable with its items: `_orderItemList`.
    QString listVariable() const;
    /// The values for templates: name, plural, file, list, and the keys in the storage.
    QJsonObject values() const;
};

/// A design with its names as they're spelled in Dart. All files use these names, so that they match.
struct DartApp
{
    explicit DartApp(const ProjectDesign& design);

    QList<DartModel> models;            ///< one for each entity, in the same order
    QList<ScreenDefinition> screens;    ///< in order; with the class names of their models and links
    QHash<QString, QString> itemModels; ///< by screen class: the class whose item the screen may be opened with
    QStringList storedModels;           ///< the classes that have a list in the service

    /// The model with this class name. There has to be one.
    const DartModel& model(const QString& name) const;
};
