#pragma once

#include "codegen/design/entities/EntityDefinition.h"

#include <optional>
#include <QStringList>

/// A screen of the generated app.
struct ScreenDefinition
{
    QString name;
    QString purpose; ///< what the user does on the screen
    QStringList modelsUsed = {};
    QStringList navigatesTo = {};
    QStringList uiElements = {};
    /// The screen shows, edits, or adds a single item of this entity. Empty if there's no such entity, `nullopt` if the
    /// design doesn't say.
    std::optional<QString> openedWith = {};
    QString title = {}; ///< in the app's language; empty if the words of the name will do

    bool operator==(const ScreenDefinition&) const = default;

    /// Reads the outline below the heading "SCREENS", and repairs its links. Anything that can't be read is left out.
    /// An `earlier` screen that isn't mentioned stays, unless a line such as "Removed: OldScreen" names it. If a screen
    /// is mentioned with only some of its lines, the others stay, too.
    static QList<ScreenDefinition> parseFromDesign(const QString& reply, const QList<ScreenDefinition>& earlier = {});
    /// Writes the outline that `parseFromDesign` reads.
    static QString formatForPrompt(const QList<ScreenDefinition>& screens);
    /// The outline plus the links between the screens, for later prompts.
    static QString buildArchitecturePlan(const QList<ScreenDefinition>& screens, const QString& navigationPattern);

    /// The screen that a design means by this name: "Home" is HomeScreen. Null if there's none.
    static const ScreenDefinition* screenNamed(const QString& name, const QList<ScreenDefinition>& screens);
    /// One sentence for each link to a screen that doesn't exist.
    static QStringList validateNavigation(const QList<ScreenDefinition>& screens);
    /// Turns a link to "Home" into one to HomeScreen, and drops links that don't lead to any screen.
    static QList<ScreenDefinition> cleanInvalidNavigation(QList<ScreenDefinition> screens);
    /// Makes the screens usable in code. Each gets a unique type name that isn't in `takenNames`. `modelsUsed` keeps
    /// only names of these entities, and includes `openedWith`. `navigatesTo` keeps only other screens, without
    /// duplicates.
    static QList<ScreenDefinition> fitToApp(const QList<ScreenDefinition>& screens,
                                            const QList<EntityDefinition>& entities, const QStringList& takenNames);
};
