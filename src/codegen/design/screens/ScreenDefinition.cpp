/*
 * Prints, checks and repairs the screens of an app's design. `formatForPrompt` and
 * `buildArchitecturePlan` only write text, while `fitToApp` turns loose names into type names and
 * then lets `cleanInvalidNavigation` point the links at them. `screenNamed` and `entityNamed` try
 * a strict comparison first and a looser one second. Both return pointers into the list they were
 * given, so that list has to outlive the result and stay unchanged.
 */
#include "codegen/design/screens/ScreenDefinition.h"

#include "base/Log.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool meansNothing(const QString& value)
{
    static const QStringList words = {u"none"_s, u"n/a"_s, u"na"_s, u"null"_s, u"empty"_s, u""_s};
    return words.contains(value.trimmed(), Qt::CaseInsensitive);
}

// Removes one suffix at most: "Home Screen" becomes "homescreen" and then "home", but
// "HomeViewController" becomes "homeview".
QString normalizeScreenName(const QString& name)
{
    static const QRegularExpression suffix(u"(view|screen|page|vc|controller)$"_s);
    return name.toLower().remove(u' ').remove(suffix);
}

/// The entity with this name or plural. Null if there's none.
const EntityDefinition* entityNamed(const QString& model, const QList<EntityDefinition>& entities)
{
    const QString name = Identifier::from(model);
    auto entity = std::ranges::find(entities, name.toLower(), [](const auto& other) { return other.name.toLower(); });
    // Plurals come second, so an entity's own name wins over the plural of another. An empty name
    // is kept out, as it would match an entity without a `pluralName`.
    if (entity == entities.end() && !name.isEmpty()) {
        entity = std::ranges::find_if(entities, [&](const EntityDefinition& other) {
            return QStringList{other.pluralName, pluralize(other.name)}.contains(name, Qt::CaseInsensitive);
        });
    }
    return entity == entities.end() ? nullptr : &*entity;
}

// Links have to go through this function with the same arguments as the screens, or the two would
// no longer match. If Book is an entity, a screen "Book" becomes BookScreen, so that two types
// don't share a name.
QString typeNameOf(const QString& screen, const QList<EntityDefinition>& entities, const QStringList& takenNames)
{
    const QString name = Identifier::typeFrom(screen);
    if (name.isEmpty())
        return Identifier::typeFrom(u"Screen "_s + screen);
    const bool isEntity = std::ranges::any_of(
        entities, [&](const EntityDefinition& entity) { return entity.name.compare(name, Qt::CaseInsensitive) == 0; });
    return isEntity || takenNames.contains(name) ? name + u"Screen"_s : name;
}
} // namespace

QString ScreenDefinition::formatForPrompt(const QList<ScreenDefinition>& screens)
{
    // Joins the values to see if all of them are empty, because `{screen.title}` has one element
    // even without a title.
    const auto line = [](const QString& key, const QStringList& values) {
        return values.join(QString()).isEmpty() ? QString() : u"  - %1: %2\n"_s.arg(key, values.join(u", "));
    };
    QString text = u"SCREENS:\n"_s;
    for (const ScreenDefinition& screen : screens) {
        // The three states stay distinct: `nullopt` writes no line, an empty string writes
        // "OpenedWith: none", and an entity writes its name.
        const QString item = screen.openedWith.value_or(QString());
        text +=
            u"- %1:\n"_s.arg(screen.name) + line(u"Title"_s, {screen.title}) +
            u"  - Purpose: %1\n"_s.arg(screen.purpose) + line(u"Models"_s, screen.modelsUsed) +
            line(u"OpenedWith"_s, screen.openedWith ? QStringList{item.isEmpty() ? u"none"_s : item} : QStringList()) +
            line(u"NavigatesTo"_s, screen.navigatesTo) + line(u"UIElements"_s, screen.uiElements) + u'\n';
    }
    return text;
}

QString ScreenDefinition::buildArchitecturePlan(const QList<ScreenDefinition>& screens,
                                                const QString& navigationPattern)
{
    // One `arg` call replaces both placeholders in a single pass. With two calls, a "%2" within
    // the text of the screens would be replaced, too.
    QString text = u"=== SCREEN ARCHITECTURE ===\n\n%1\nNAVIGATION PATTERN: %2\n\nSCREEN CONNECTIONS:"_s.arg(
        formatForPrompt(screens), navigationPattern);
    for (const ScreenDefinition& screen : screens) {
        if (!screen.navigatesTo.isEmpty())
            text += u"\n- %1 → %2"_s.arg(screen.name, screen.navigatesTo.join(u", "));
    }
    return text + u"\n\n=== END ARCHITECTURE ==="_s;
}

// Compares exact names, so a link to "Home" counts as a problem even if there's a HomeScreen.
// `cleanInvalidNavigation` would correct that link.
QStringList ScreenDefinition::validateNavigation(const QList<ScreenDefinition>& screens)
{
    const QStringList names = namesOf(screens);
    QStringList problems;
    for (const ScreenDefinition& screen : screens) {
        for (const QString& link : screen.navigatesTo) {
            if (!meansNothing(link) && !names.contains(link))
                problems << qtTrId("codeGen.noSuchScreen").arg(screen.name, link);
        }
    }
    return problems;
}

const ScreenDefinition* ScreenDefinition::screenNamed(const QString& name, const QList<ScreenDefinition>& screens)
{
    // The exact name goes first because Home and HomeScreen may both exist and are the same once
    // normalized. Among several loose matches, the first in the list wins.
    auto meant = std::ranges::find(screens, name, &ScreenDefinition::name);
    if (meant == screens.end()) {
        meant = std::ranges::find(screens, normalizeScreenName(name),
                                  [](const ScreenDefinition& screen) { return normalizeScreenName(screen.name); });
    }
    return meant == screens.end() ? nullptr : &*meant;
}

QList<ScreenDefinition> ScreenDefinition::cleanInvalidNavigation(QList<ScreenDefinition> screens)
{
    // `target` points into this copy while the loop changes `screens`.
    const QList<ScreenDefinition> targets = screens;
    for (ScreenDefinition& screen : screens) {
        // Empties the list and walks through its old content, so only links that lead somewhere
        // are put back. Two links can end up with the same name here.
        for (const QString& link : std::exchange(screen.navigatesTo, {})) {
            if (meansNothing(link))
                continue;
            const ScreenDefinition* target = screenNamed(link, targets);
            if (!target) {
                logLine(u"📱 [ScreenDefinition] Removed invalid navigation from %1: '%2' (no matching screen)"_s.arg(
                    screen.name, link));
                continue;
            }
            if (target->name != link)
                logLine(u"📱 [ScreenDefinition] Corrected navigation in %1: '%2' → '%3'"_s.arg(screen.name, link,
                                                                                               target->name));
            screen.navigatesTo << target->name;
        }
    }
    return screens;
}

QList<ScreenDefinition> ScreenDefinition::fitToApp(const QList<ScreenDefinition>& screens,
                                                   const QList<EntityDefinition>& entities,
                                                   const QStringList& takenNames)
{
    QList<ScreenDefinition> fitted;
    QStringList names;
    for (ScreenDefinition screen : screens) {
        screen.name = typeNameOf(screen.name, entities, takenNames);
        // Files are named after screens, and a Mac's file system ignores letter case.
        if (names.contains(screen.name, Qt::CaseInsensitive))
            continue;
        names << screen.name;
        for (const QString& model : std::exchange(screen.modelsUsed, {})) {
            if (const EntityDefinition* entity = entityNamed(model, entities))
                screen.modelsUsed << entity->name;
        }
        // A missing `openedWith` is looked up as an empty name and stays `nullopt` if nothing is
        // found. "none" becomes an empty string, and an unknown name becomes `nullopt`, as if the
        // design had said nothing.
        if (const EntityDefinition* item = entityNamed(screen.openedWith.value_or(QString()), entities)) {
            screen.openedWith = item->name;
            screen.modelsUsed << item->name;
        } else if (screen.openedWith) {
            screen.openedWith = meansNothing(*screen.openedWith) ? std::optional(QString()) : std::nullopt;
        }
        screen.modelsUsed.removeDuplicates();
        // Has to happen before the renaming, which would try to make type names of words such as
        // "n/a".
        screen.navigatesTo.removeIf(meansNothing);
        for (QString& link : screen.navigatesTo)
            link = typeNameOf(link, entities, takenNames);
        fitted << screen;
    }
    // Needs the final names of all screens. A link to a screen that was skipped above for
    // differing only in letter case now leads to the one that stayed.
    fitted = cleanInvalidNavigation(fitted);
    // Comes after the correction, since "Home" and "HomeScreen" may both have turned into the same
    // link.
    for (ScreenDefinition& screen : fitted)
        screen.navigatesTo.removeDuplicates();
    return fitted;
}
