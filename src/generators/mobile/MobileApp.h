#pragma once

#include "codegen/design/ProjectDesign.h"

#include <functional>
#include <QJsonObject>

/// How a language names things. Each function returns a valid name that isn't in `takenNames`.
struct MobileNaming
{
    /// `suffix` is "Model" for an entity and "Screen" for a screen.
    QString (*type)(const QString& name, const QString& suffix, const QStringList& takenNames);
    QString (*field)(const QString& name, const QStringList& takenNames);
    /// The type that starts an app with this name, if it's named after the app.
    QString (*entry)(const QString& appName) = nullptr;
};

/// A design with its names as they're spelled in code. All files use these names, so that they match.
struct MobileApp
{
    MobileApp(const ProjectDesign& design, MobileNaming naming);
    /// Returns only the `models`, which is faster.
    static QList<EntityDefinition> modelsOf(const ProjectDesign& design, MobileNaming naming);

    QList<EntityDefinition> models;      ///< one for each entity, in the same order
    QList<ScreenDefinition> screens;     ///< from `ScreenFlow::linked`, with the new names of models and links
    QHash<QString, QString> storageKeys; ///< by model name: the name under which its records are stored
    QHash<QString, QString> itemModels;  ///< by screen name: the model whose item the screen may be opened with

    /// The models that need a list in the service: those that screens use, and everything they refer to. If no screen
    /// uses a model, returns all models.
    QStringList storedModels() const;
    /// What templates need to know about these models: name, key, plural, list ("orderItemList"), and identity.
    QJsonArray values(const QStringList& names) const;

    /// Returns a field's new value, either for the changed record or for records that embed a copy of it.
    using CopiedValue = std::function<QString(const FieldDefinition& field, bool isModelItself)>;
    /// The stored models whose records embed copies of this model's records, which have to change with the original.
    /// Each comes with its `values`, plus `fields` with names and new values.
    QJsonArray modelsEmbedding(const QString& model, const QStringList& stored, const CopiedValue& value) const;
    /// Whether records of the first model contain copies of the second one's, at any depth.
    bool embeds(const QString& outer, const QString& inner) const;

    /// The models that a screen shows, and those they refer to, because a form lets the user choose from them.
    static QStringList modelsFor(const ScreenDefinition& screen, const QList<EntityDefinition>& models);
    /// The field that identifies a model's items. Null if its type has to add an `id` of its own.
    static const FieldDefinition* identityOf(const EntityDefinition& model);
    /// The title of a screen and its tab: "Add Habit", unless the design has a title for the screen.
    static QString label(const ScreenDefinition& screen);
};
