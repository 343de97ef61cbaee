#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <QStringList>

/// A screen of the generated application.
struct ScreenDefinition
{
    QString name;
    QString purpose; ///< what the user does on it
    QStringList modelsUsed = {};
    QStringList navigatesTo = {};
    QStringList uiElements = {};

    bool operator==(const ScreenDefinition&) const = default;

    /// From the outline below a heading "SCREENS", with repaired links. What can't be read is left out.
    static QList<ScreenDefinition> parseFromDesign(const QString& reply);
    /// The outline that `parseFromDesign` reads.
    static QString formatForPrompt(const QList<ScreenDefinition>& screens);
    /// The outline with the links between the screens, as later prompts read it.
    static QString buildArchitecturePlan(const QList<ScreenDefinition>& screens, const QString& navigationPattern);

    /// A sentence for each link to a screen that doesn't exist.
    static QStringList validateNavigation(const QList<ScreenDefinition>& screens);
    /// A link to "Home" becomes one to HomeScreen; one that means no screen is dropped.
    static QList<ScreenDefinition> cleanInvalidNavigation(QList<ScreenDefinition> screens);
    /// The screens as code can name them: each has a type name of its own, none of those taken, its models are these
    /// entities, and its links lead to screens of the list, each once.
    static QList<ScreenDefinition> fitToApp(const QList<ScreenDefinition>& screens,
                                            const QList<EntityDefinition>& entities, const QStringList& taken);
};
