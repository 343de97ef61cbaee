#pragma once

#include "codegen/design/ProjectDesign.h"

#include <QJsonObject>

struct DartField
{
    QString name;
    QString key; ///< in JSON: the name as it was approved
    FieldType::Kind kind;
    QString model; ///< the class that it refers to, if any
    bool isRequired;

    /// Without the "?" of an optional field.
    QString type() const;
    /// The expressions that read it from `json` and write it.
    QString fromJson() const;
    QString toJson() const;
};

struct DartModel
{
    QString name;
    QString key;                   ///< under which its items are stored
    QString formerKey = {};        ///< what earlier versions had in its place; mostly empty
    QStringList formerFields = {}; ///< the keys that their items may have
    QList<DartField> fields = {};

    /// The classes that its fields refer to, each once.
    QStringList references() const;
    /// The variable that holds its items: `_orderItemList`.
    QString listVariable() const;
    /// As templates read it: name, plural, file, list and the keys in the storage.
    QJsonObject values() const;
};

/// A design under the names that it has in Dart. All files are written from it, so that they agree with each other.
struct DartApp
{
    explicit DartApp(const ProjectDesign& design);

    QList<DartModel> models;         ///< one for each entity, in their order
    QList<ScreenDefinition> screens; ///< in their order; their models and links are classes too
    QHash<QString, QString> items;   ///< by a screen's class: the class whose item it may be opened with
    QStringList storedModels;        ///< the classes that the service keeps lists of

    /// The model of this class, which must be one of the app's.
    const DartModel& model(const QString& name) const;
};
