/*
 * Defines the rows of the policy editor, each as a function that creates a control from the
 * initial policy and returns it together with a writer. The writer keeps a pointer to the control
 * and reads it when it's called, so it must not be called after the control is gone. Each writer
 * changes only the member for its own field, so they can run one after another on the same policy.
 * The actions also have an update function, because they depend on the provider.
 */
#include "workflows/manager/PolicyFields.h"

#include "ui/controls/EnumBox.h"
#include "ui/controls/EnumSegments.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/Label.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLineEdit>
#include <QSpinBox>

using namespace Qt::StringLiterals;

namespace {
/// Places controls next to each other. The last one gets the remaining space.
QWidget* row(const QList<QWidget*>& parts)
{
    // The list must not be empty. The comparison below gives the last part a stretch of 1 and the
    // others 0. Focus that is set on the container goes to the first part.
    auto* view = new QWidget;
    auto* layout = new QHBoxLayout(view);
    for (QWidget* part : parts)
        layout->addWidget(part, part == parts.last());
    view->setFocusProxy(parts.first());
    return view;
}

QLineEdit* newField(const QString& text, const QString& placeholder)
{
    auto* field = new QLineEdit;
    field->setPlaceholderText(placeholder);
    field->setText(text);
    // After setText the cursor is at the end, and long text would be scrolled there. This shows
    // its beginning.
    field->setCursorPosition(0);
    return field;
}

PolicyInput name(const ActionPolicy& initial)
{
    QLineEdit* field = newField(initial.name, qtTrId("policyManager.policyName"));
    return {field, [field](ActionPolicy& policy) { policy.name = field->text().trimmed(); }};
}

// Control is a class template such as EnumBox, and chosen tells which member of the policy to use.
// The same pointer serves for reading and writing, so the control can't be filled from one member
// and saved to another.
template <template <typename> typename Control, typename Value>
PolicyInput choice(const ActionPolicy& initial, Value ActionPolicy::* chosen)
{
    auto* control = new Control<Value>;
    for (const auto& term : actionTerms<Value>())
        control->addValue(term.value, displayName(term.value));
    // The initial value can be selected only now, after all values have been added.
    control->setValue(initial.*chosen);
    return {control, [control, chosen](ActionPolicy& policy) { policy.*chosen = control->value(); }};
}

PolicyInput provider(const ActionPolicy& initial)
{
    return choice<EnumBox>(initial, &ActionPolicy::provider);
}

PolicyInput actions(const ActionPolicy& initial)
{
    auto* view = new QWidget;
    auto* grid = new QGridLayout(view);
    grid->setContentsMargins(0, Theme::step * 2, 0, Theme::step);
    QMap<ActionType, QCheckBox*> boxes;
    for (const ActionType action : allActionTypes()) {
        auto* box = new QCheckBox;
        box->setChecked(initial.allowedActions.contains(action));
        // The number of boxes so far is the index of the new one, in rows of three. The fifth
        // action has four boxes before it, so it goes to row 1, column 1, counted from 0.
        grid->addWidget(box, int(boxes.size()) / 3, int(boxes.size()) % 3);
        boxes.insert(action, box);
    }
    // An action that the provider doesn't have is unchecked and disabled. Its earlier state isn't
    // remembered, so it stays unchecked if the user switches back to the previous provider.
    const auto update = [boxes](const ActionPolicy& policy) {
        for (const auto& [action, box] : boxes.asKeyValueRange()) {
            const bool exists = hasAction(policy.provider, action);
            box->setText(displayName(policy.provider, action));
            box->setEnabled(exists);
            box->setChecked(exists && box->isChecked());
        }
    };
    // This also gives the boxes their texts, which depend on the provider.
    update(initial);
    return {view,
            [boxes](ActionPolicy& policy) {
                // Filtering the full list puts the actions in its order, whatever order the
                // initial policy had. Each of them has a box, because the boxes were created from
                // the same list.
                policy.allowedActions = allActionTypes();
                policy.allowedActions.removeIf([&](ActionType action) { return !boxes[action]->isChecked(); });
            },
            update};
}

PolicyInput approval(const ActionPolicy& initial)
{
    return choice<EnumSegments>(initial, &ActionPolicy::approvalMode);
}

/// If the user hasn't changed the list, it stays as it was: an entry may contain a comma, and the field cuts off very
/// long text.
PolicyInput commaList(const ActionPolicy& initial, QStringList ActionPolicy::* list, const QString& placeholder)
{
    QLineEdit* field = newField((initial.*list).join(u", "), placeholder);
    // The comparison uses what the field showed at first, not the joined list, so text that was
    // cut off also counts as unchanged. A single entry "a, b" looks like two entries, but stays
    // one as long as the text is the same.
    return {field, [field, list, before = field->text()](ActionPolicy& policy) {
                if (field->text() != before)
                    policy.*list = listEntries(field->text());
            }};
}

PolicyInput contacts(const ActionPolicy& initial)
{
    return commaList(initial, &ActionPolicy::scopeContacts, qtTrId("policyManager.contactsPlaceholder"));
}

PolicyInput domains(const ActionPolicy& initial)
{
    return commaList(initial, &ActionPolicy::scopeDomains, qtTrId("policyManager.domainsPlaceholder"));
}

PolicyInput mcpTools(const ActionPolicy& initial)
{
    return commaList(initial, &ActionPolicy::scopeMCPTools, qtTrId("policyManager.mcpToolsPlaceholder"));
}

/// The first item means `unset`. It's also selected if `initial` isn't a valid hour.
QComboBox* newHourPopup(const QString& name, std::optional<int> initial, int unset)
{
    auto* popup = new QComboBox;
    popup->setAccessibleName(name);
    popup->addItem(u"—"_s, unset);
    for (int hour = 0; hour < 24; ++hour)
        popup->addItem(QString::asprintf("%02d:00", hour), hour);
    // The dash is at index 0, so hour 9 is at index 10. An end hour of 24 isn't in the list and
    // selects the dash, which has the value 24 in that popup.
    popup->setCurrentIndex(initial && *initial >= 0 && *initial < 24 ? *initial + 1 : 0);
    return popup;
}

PolicyInput timeWindow(const ActionPolicy& initial)
{
    const std::optional<TimeWindow> hours = initial.scopeTimeWindow;
    const auto hour = [&](int TimeWindow::* which) { return hours ? std::optional(*hours.*which) : std::nullopt; };
    QComboBox* start = newHourPopup(qtTrId("policyManager.startHour"), hour(&TimeWindow::startHour), 0);
    QComboBox* end = newHourPopup(qtTrId("policyManager.endHour"), hour(&TimeWindow::endHour), 24);
    auto* weekdays = new QCheckBox(qtTrId("policyManager.weekdaysOnly"));
    weekdays->setChecked(hours && hours->weekdaysOnly);
    return {row({start, new Label(qtTrId("policyManager.to")), end, weekdays}), [=](ActionPolicy& policy) {
                // If all three controls are unset, the policy has no time window. Otherwise a dash
                // stands for the start or end of the day: 09:00 and a dash give 9 to 24, and the
                // check box alone gives 0 to 24 on weekdays.
                policy.scopeTimeWindow.reset();
                if (start->currentIndex() > 0 || end->currentIndex() > 0 || weekdays->isChecked())
                    policy.scopeTimeWindow = {start->currentData().toInt(), end->currentData().toInt(),
                                              weekdays->isChecked()};
            }};
}

PolicyInput contentBlockers(const ActionPolicy& initial)
{
    auto* area = new PasteableTextView(qtTrId("policyManager.contentBlockersPlaceholder"));
    area->setFont(Theme::font(Theme::Text::monospaced));
    area->setFixedHeight(Theme::step * 18);
    area->setPlainText(initial.blockedContentPatterns.join(u'\n'));
    // As in commaList, an untouched text leaves the entries exactly as they were. Here each line
    // is an entry, so a pattern may contain commas.
    return {area, [area, before = area->toPlainText()](ActionPolicy& policy) {
                if (area->toPlainText() != before)
                    policy.blockedContentPatterns = listEntries(area->toPlainText(), u'\n');
            }};
}

PolicyInput priority(const ActionPolicy& initial)
{
    auto* number = new QSpinBox;
    // The range must be set before the value and include it, or the box would change the value to
    // fit. An initial 5000 gives 1 to 5000, and 0 gives 0 to 1000.
    number->setRange(std::min(1, initial.priority),
                     std::max(1000, initial.priority)); // an organization may use other values
    number->setCorrectionMode(QSpinBox::CorrectToNearestValue);
    number->setValue(initial.priority);
    return {row({number, new Label(qtTrId("policyManager.priorityHint"), Theme::Text::caption)}),
            [number](ActionPolicy& policy) {
                // Takes over text that is still being typed, for which value could return an older
                // number.
                number->interpretText();
                policy.priority = number->value();
            }};
}

// The name must stay first, because PolicyEditorView::saveTapped moves the focus to the first
// input if the name is missing.
constexpr PolicyField fields[] = {
    {QT_TRID_NOOP("policyManager.name"), name},
    {QT_TRID_NOOP("policyManager.provider"), provider},
    {QT_TRID_NOOP("policyManager.actions"), actions},
    {QT_TRID_NOOP("policyManager.approval"), approval},
    {QT_TRID_NOOP("policyManager.contacts"), contacts},
    {QT_TRID_NOOP("policyManager.domains"), domains},
    {QT_TRID_NOOP("policyManager.mcpTools"), mcpTools},
    {QT_TRID_NOOP("policyManager.time"), timeWindow},
    {QT_TRID_NOOP("policyManager.contentBlockers"), contentBlockers},
    {QT_TRID_NOOP("policyManager.priority"), priority},
};
} // namespace

std::span<const PolicyField> policyFields()
{
    return fields;
}
