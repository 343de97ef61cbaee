#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <optional>
#include <QStringList>

/// A screen of the generated application.
struct ScreenDefinition
{
    QString name;
    QString purpose; ///< what the user does on it
    QStringList modelsUsed = {};
    QStringList navigatesTo = {};
    QStringList uiElements = {};
    /// The model of which it shows, changes or adds one item; empty for none, nothing where the design doesn't say.
    std::optional<QString> openedWith = {};
    QString title = {}; ///< in the app's language; empty where the name's words do

    bool operator==(const ScreenDefinition&) const = default;

    /// From the outline below a heading "SCREENS", with repaired links. What can't be read is left out. An `earlier`
    /// screen that it doesn't mention stays, unless a line "Removed: OldScreen" names it, and so do the lines of one
    /// that it does.
    static QList<ScreenDefinition> parseFromDesign(const QString& reply, const QList<ScreenDefinition>& earlier = {});
    /// The outline that `parseFromDesign` reads.
    static QString formatForPrompt(const QList<ScreenDefinition>& screens);
    /// The outline with the links between the screens, as later prompts read it.
    static QString buildArchitecturePlan(const QList<ScreenDefinition>& screens, const QString& navigationPattern);

    /// The one that a design means by this name, as "Home" means HomeScreen; null for none.
    static const ScreenDefinition* meantBy(const QString& name, const QList<ScreenDefinition>& screens);
    /// A sentence for each link to a screen that doesn't exist.
    static QStringList validateNavigation(const QList<ScreenDefinition>& screens);
    /// A link to "Home" becomes one to HomeScreen; one that means no screen is dropped.
    static QList<ScreenDefinition> cleanInvalidNavigation(QList<ScreenDefinition> screens);
    /// The screens as code can name them: each has a type name of its own, none of those taken, its models are these
    /// entities, the one that it is opened with among them, and its links lead to screens of the list, each once.
    static QList<ScreenDefinition> fitToApp(const QList<ScreenDefinition>& screens,
                                            const QList<EntityDefinition>& entities, const QStringList& taken);
};
