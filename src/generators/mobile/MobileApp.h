#pragma once

#include "codegen/design/ProjectDesign.h"

#include <functional>
#include <QJsonObject>

/// How a language names things. Each call gives a name that it takes, and that is none of those taken.
struct MobileNaming
{
    /// The suffix is "Model" for an entity and "Screen" for a screen.
    QString (*type)(const QString& name, const QString& suffix, const QStringList& taken);
    QString (*field)(const QString& name, const QStringList& taken);
    /// The type that starts an app of this name, where it is called after the app.
    QString (*entry)(const QString& appName) = nullptr;
};

/// A design under the names that it has in code. All files are written from it, so that they agree with each other.
struct MobileApp
{
    MobileApp(const ProjectDesign& design, MobileNaming naming);
    /// Its `models` alone, which is cheaper.
    static QList<EntityDefinition> modelsOf(const ProjectDesign& design, MobileNaming naming);

    QList<EntityDefinition> models;  ///< one for each entity, in their order
    QList<ScreenDefinition> screens; ///< `linked`, in their order; their models and links are renamed too
    QHash<QString, QString> keys;    ///< by a model's name: the one under which its records are stored
    QHash<QString, QString> items;   ///< by a screen's name: the model whose item it may be opened with

    /// Those that screens use, with all that they refer to, or else all: the service has a list for each.
    QStringList storedModels() const;
    /// These models as templates read them: name, key, plural, list ("orderItemList") and identity.
    QJsonArray values(const QStringList& names) const;

    /// The new value of a field that keeps copies: of the changed model itself, or of one that keeps some in turn.
    using CopiedValue = std::function<QString(const FieldDefinition& field, bool isItself)>;
    /// Those of the stored models whose records keep copies of this one's, which a change must reach. Each has its
    /// values, and `fields` with name and value.
    QJsonArray holdersOf(const QString& model, const QStringList& stored, const CopiedValue& value) const;
    /// Whether records of the first model keep copies of the second's, at any depth.
    bool holds(const QString& outer, const QString& inner) const;

    /// What a screen shows, and what that refers to: a form lets the user choose it.
    static QStringList modelsFor(const ScreenDefinition& screen, const QList<EntityDefinition>& models);
    /// The field that tells a model's items apart; null when its type must add an `id` of its own.
    static const FieldDefinition* identityOf(const EntityDefinition& model);
    /// The text by which people tell a model's items apart; null when it has none.
    static const FieldDefinition* nameOf(const EntityDefinition& model);
    /// What the title and the tab of a screen say: "Add Habit", unless the design has a title for it.
    static QString label(const ScreenDefinition& screen);
};
