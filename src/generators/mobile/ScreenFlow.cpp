#include "generators/mobile/ScreenFlow.h"

#include "codegen/names/Identifier.h"

#include <algorithm>
#include <functional>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool hasWord(const QString& text, QStringView words)
{
    // \b would see the end of a word at the vowel signs of many alphabets.
    return text.contains(
        QRegularExpression(uR"((?<![\w\p{M}])(%1)(?![\w\p{M}]))"_s.arg(words),
                           QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption));
}

/// "habit detail" for HabitDetailScreen
QString subjectOf(const QString& screen)
{
    static const QRegularExpression suffix(u" (screen|view|page)$"_s);
    return Identifier::words(screen).join(u' ').remove(suffix);
}

bool createsRecord(const ScreenDefinition& screen)
{
    return hasWord(subjectOf(screen.name), u"add|new|create");
}

/// Whether a screen is a form or shows one item, so that people leave it when they're done with that item.
bool isAboutSingleItem(const ScreenDefinition& screen)
{
    return createsRecord(screen) || !ScreenFlow::itemOf(screen).isEmpty();
}

bool isOpened(const ScreenDefinition& screen, const QList<ScreenDefinition>& screens)
{
    return std::ranges::any_of(screens, [&](const ScreenDefinition& other) {
        return other.name != screen.name && other.navigatesTo.contains(screen.name);
    });
}

/// A form for a new item doesn't link to a list, because people go back to the list when they're done. If nothing in
/// the design leads to the form, the first list of its model does.
void connectForms(QList<ScreenDefinition>& screens)
{
    for (ScreenDefinition& form : screens) {
        const auto isList = [&](const QString& link) {
            const auto screen = std::ranges::find(screens, link, &ScreenDefinition::name);
            return screen != screens.end() && !isAboutSingleItem(*screen);
        };
        if (createsRecord(form))
            form.navigatesTo.removeIf(isList);
    }
    for (const ScreenDefinition& form : QList(screens)) {
        const QString item = ScreenFlow::itemOf(form);
        const auto listsModel = [&](const ScreenDefinition& other) {
            return !isAboutSingleItem(other) &&
                   other.modelsUsed.contains(item.isEmpty() ? form.modelsUsed.value(0) : item);
        };
        if (const auto list = std::ranges::find_if(screens, listsModel);
            list != screens.end() && isAboutSingleItem(form) && !isOpened(form, screens))
            list->navigatesTo << form.name;
    }
}

/// How many links it takes from a tab to each screen.
QHash<QString, int> linkCounts(const QList<ScreenDefinition>& screens)
{
    QHash<QString, int> steps;
    const auto enter = [&](const ScreenDefinition& tab) {
        steps[tab.name] = 0;
        for (QList<const ScreenDefinition*> next = {&tab}; !next.isEmpty();) {
            const ScreenDefinition* from = next.takeFirst();
            for (const ScreenDefinition& screen : screens) {
                if (from->navigatesTo.contains(screen.name) && !steps.contains(screen.name)) {
                    steps[screen.name] = steps[from->name] + 1;
                    next << &screen;
                }
            }
        }
    };
    enter(screens.first());
    // If some screens only lead to each other, one of them has to be a tab, preferably a list.
    const std::function<bool(const ScreenDefinition&)> mayWait[] = {
        [&](const ScreenDefinition& screen) { return isOpened(screen, screens); }, isAboutSingleItem,
        [](const ScreenDefinition&) { return false; }};
    for (const auto& waits : mayWait) {
        for (const ScreenDefinition& screen : screens) {
            if (!steps.contains(screen.name) && !waits(screen))
                enter(screen);
        }
    }
    return steps;
}
} // namespace

QString ScreenFlow::itemOf(const ScreenDefinition& screen)
{
    if (screen.openedWith)
        return *screen.openedWith;
    const QString subject = subjectOf(screen.name);
    const auto inWords = [](const QString& name) { return Identifier::words(name).join(u' '); };
    const auto named =
        std::ranges::find_if(screen.modelsUsed, [&](const QString& name) { return hasWord(subject, inWords(name)); });
    const bool namesModel = named != screen.modelsUsed.end();
    const QString model = namesModel ? *named : screen.modelsUsed.value(0);
    const bool isAboutItem =
        subject == inWords(model) || hasWord(subject, u"details?|edit|form|info") ||
        (namesModel && hasWord(screen.purpose, u"^(add|create|enter|edit|change)\\b.*\\b(edit|change|delete)")) ||
        hasWord(screen.purpose,
                u"(details of an?|single|selected|chosen|tapped|specific|existing) "_s + inWords(model));
    return isAboutItem ? model : QString();
}

bool ScreenFlow::acceptsText(const ScreenDefinition& screen)
{
    static const QRegularExpression typing(u"text ?(field|input|editor)|form|picker|input"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    return !screen.uiElements.filter(typing).isEmpty();
}

QList<ScreenDefinition> ScreenFlow::linked(QList<ScreenDefinition> screens)
{
    if (screens.isEmpty())
        return screens;
    connectForms(screens);
    const QHash<QString, int> steps = linkCounts(screens);
    for (ScreenDefinition& screen : screens) {
        screen.navigatesTo.removeIf([&](const QString& link) {
            return link == screen.name || steps[link] == 0 || steps[link] < steps[screen.name];
        });
    }
    return screens;
}

QList<ScreenDefinition> ScreenFlow::tabs(const QList<ScreenDefinition>& screens)
{
    QList<ScreenDefinition> tabs;
    std::ranges::copy_if(screens, std::back_inserter(tabs),
                         [&](const ScreenDefinition& screen) { return !isOpened(screen, screens); });
    return tabs;
}
