/*
 * Builds the pages of the setup wizard. Each page reads its initial state from the shared choices,
 * and its controls write every change straight back, so there's no separate step for saving a
 * page. The controls keep references to the choices, which must therefore outlive the page. The
 * summary only reads them and describes what they mean for each provider.
 */
#include "actions/setup/SetupSteps.h"

#include "actions/ActionServices.h"
#include "actions/setup/MissingNote.h"
#include "base/EnumTable.h"
#include "base/text/Text.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"
#include "ui/layout/Arrangement.h"
#include "ui/settings/SettingsCard.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QLineEdit>
#include <QRadioButton>
#include <QStyle>

using namespace Qt::StringLiterals;

namespace {
// A safety level with the IDs of its texts. The description explains the option where it's chosen,
// and the summary is shown for each provider on the last page.
struct Level
{
    SafetyLevel level;
    const char* title;
    const char* description;
    const char* summary;
};

constexpr Level levels[] = {
    {SafetyLevel::conservative, QT_TRID_NOOP("automationOnboarding.conservative"),
     QT_TRID_NOOP("automationOnboarding.conservative.description"),
     QT_TRID_NOOP("automationOnboarding.conservative.summary")},
    {SafetyLevel::moderate, QT_TRID_NOOP("automationOnboarding.moderate"),
     QT_TRID_NOOP("automationOnboarding.moderate.description"), QT_TRID_NOOP("automationOnboarding.moderate.summary")},
    {SafetyLevel::custom, QT_TRID_NOOP("automationOnboarding.custom"),
     QT_TRID_NOOP("automationOnboarding.custom.description"), QT_TRID_NOOP("automationOnboarding.custom.summary")},
};
// The summary uses the level's numeric value as an index into this array, so a different order
// would describe the wrong level.
static_assert(isInEnumOrder(levels, &Level::level));

QWidget* page(const QString& title, QList<QWidget*> parts)
{
    parts.prepend(new Label(title, Theme::Text::title));
    return Arrangement::column(parts, Theme::step * 5);
}

// Each inner list becomes one row of the card, with its widgets below each other.
QWidget* card(const QList<QList<QWidget*>>& rows)
{
    auto* card = new SettingsCard;
    for (const QList<QWidget*>& row : rows)
        card->addRow(Arrangement::column(row, Theme::step, QMargins(4, 3, 4, 3) * Theme::step));
    return card;
}

/// Aligns the label with the text of the check box or radio button above it.
QWidget* indented(Label* label)
{
    const QStyle* style = label->style();
    // The text of a check box starts after its indicator and a gap. Both widths depend on the
    // style, so they're measured instead of fixed.
    label->setIndent(style->pixelMetric(QStyle::PM_IndicatorWidth) +
                     style->pixelMetric(QStyle::PM_CheckBoxLabelSpacing));
    return label;
}

QWidget* newExplanation(const char* textId)
{
    return indented(new Label(qtTrId(textId), Theme::Text::caption));
}

QCheckBox* newCheckBox(const QString& title, bool& isChecked)
{
    auto* box = new QCheckBox(title);
    box->setChecked(isChecked);
    // Connected after the initial state is set, so only later changes are written. `isChecked` is
    // kept as a reference and has to live as long as the box.
    QObject::connect(box, &QCheckBox::toggled, [&isChecked](bool isOn) { isChecked = isOn; });
    return box;
}
} // namespace

QWidget* SetupSteps::showWelcome(AutomationSetup&)
{
    auto* shield = new SymbolView(Symbol::privacy, Theme::step * 12, Theme::Color::iconTint);
    shield->setAccessibleName(qtTrId("automationOnboarding.security"));
    return Arrangement::column({shield, new Label(qtTrId("automationOnboarding.welcome"), Theme::Text::title),
                                new Label(qtTrId("automationOnboarding.welcome.text"))},
                               Theme::step * 5);
}

QWidget* SetupSteps::showProviders(AutomationSetup& setup)
{
    QList<QList<QWidget*>> rows;
    for (const ActionService& service : actionServices()) {
        auto* box = new QCheckBox(qtTrId(service.title));
        // Also reflects providers that were preselected before the page was built.
        box->setChecked(setup.providers.contains(service.type));
        // Inserts at the sorted position, because the list's order decides the order in the
        // summary, and should depend on the service and not on when it was checked. `lower_bound`
        // needs the list to be sorted already.
        QObject::connect(box, &QCheckBox::toggled, [&setup, type = service.type](bool isOn) {
            if (isOn)
                setup.providers.insert(std::ranges::lower_bound(setup.providers, type), type);
            else
                setup.providers.removeOne(type);
        });
        // The note watches the box, so it checks what's missing when the page appears, even if the
        // service isn't selected.
        rows.append({box, newExplanation(service.description), indented(new MissingNote(service, box))});
    }
    return page(qtTrId("automationOnboarding.providers"), {card(rows)});
}

QWidget* SetupSteps::showSafetyLevel(AutomationSetup& setup)
{
    // Each radio button sits in a column of its own, and buttons with different parents don't
    // exclude each other by themselves. The group makes sure that only one is checked.
    auto* group = new QButtonGroup;
    QList<QList<QWidget*>> rows;
    for (const Level& level : levels) {
        auto* button = new QRadioButton(qtTrId(level.title));
        button->setChecked(level.level == setup.safetyLevel);
        // Changing the level triggers this twice, once for the button that's turned off. Only the
        // one that's turned on may store its level.
        QObject::connect(button, &QRadioButton::toggled, [&setup, chosen = level.level](bool isOn) {
            if (isOn)
                setup.safetyLevel = chosen;
        });
        group->addButton(button);
        rows.append({button, newExplanation(level.description)});
    }
    QWidget* view = page(qtTrId("automationOnboarding.safety"), {card(rows)});
    // The group has no parent until the page exists. From here on, it's deleted together with the
    // page.
    group->setParent(view);
    return view;
}

QWidget* SetupSteps::showScope(AutomationSetup& setup)
{
    auto* domains = new QLineEdit;
    domains->setPlaceholderText(qtTrId("automationOnboarding.domainPlaceholder"));
    domains->setAccessibleName(qtTrId("automationOnboarding.domains"));
    domains->setText(setup.domains);
    // Stores the text as typed, so that it looks the same when the user returns. It's only split
    // into domains when the policies are created.
    QObject::connect(domains, &QLineEdit::textChanged, [&setup](const QString& text) { setup.domains = text; });
    return page(qtTrId("automationOnboarding.scope"),
                {
                    Arrangement::column({new Label(qtTrId("automationOnboarding.domains")), domains}, Theme::step * 2),
                    Arrangement::column({new Label(qtTrId("automationOnboarding.times")),
                                         newCheckBox(qtTrId("automationOnboarding.workHours"), setup.isWorkHoursOnly),
                                         newCheckBox(qtTrId("automationOnboarding.weekdays"), setup.isWeekdaysOnly)},
                                        Theme::step * 2),
                });
}

QWidget* SetupSteps::showSummary(AutomationSetup& setup)
{
    QStringList lines;
    for (const ActionProviderType provider : setup.providers) {
        // Quorin can only read messages, so the summary doesn't mention anything else.
        const bool readsWithoutAsking =
            provider == ActionProviderType::messages && setup.safetyLevel == SafetyLevel::moderate;
        // Other providers, and messages at the other levels, get the general summary of the chosen
        // level. With email and messages at the moderate level, the two lines therefore differ.
        lines << u"%1 — %2"_s.arg(displayName(provider), readsWithoutAsking
                                                             ? qtTrId("automationOnboarding.moderate.summaryReads")
                                                             : qtTrId(levels[int(setup.safetyLevel)].summary));
    }
    // Comes before the lines about domains and times, so it depends only on whether a provider was
    // chosen.
    if (lines.isEmpty())
        lines << qtTrId("automationOnboarding.summary.nothing");
    // Text that consists only of spaces gets no line. Long lists are shortened, so that they don't
    // fill the page.
    if (const QString domains = setup.domains.trimmed(); !domains.isEmpty())
        lines << qtTrId("automationOnboarding.summary.scope").arg(shortened(domains, 100));
    if (setup.isWorkHoursOnly)
        lines << qtTrId("automationOnboarding.summary.time");
    if (setup.isWeekdaysOnly)
        lines << qtTrId("automationOnboarding.summary.days");

    QList<QWidget*> items;
    for (const QString& line : lines)
        items << new Label(line);
    return page(qtTrId("automationOnboarding.summary"),
                {card({{Arrangement::column(items, Theme::step * 2)}}),
                 new Label(qtTrId("automationOnboarding.summary.note"), Theme::Text::caption)});
}
