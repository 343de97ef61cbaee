/*
 * Builds the policy window from the table of fields, and turns its controls back into a policy.
 * The constructor copies the policy, newForm creates an input for each field and collects them in
 * m_inputs, and newButtons adds the buttons. From then on the controls hold the edits while
 * m_policy stays unchanged: editedPolicy writes their values over a copy of it, both when a choice
 * changes and when the user saves. An edited policy leaves the window only through finish in
 * saveTapped.
 */
#include "workflows/manager/PolicyEditorView.h"

#include "ui/controls/Button.h"
#include "ui/labels/FieldLabel.h"
#include "ui/labels/SymbolView.h"
#include "ui/layout/ScrollView.h"
#include "ui/windows/Alert.h"

#include <QApplication>
#include <QComboBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPlainTextEdit>

namespace {
/// Text fields stay enabled, so that users can scroll and copy long text.
void makeReadOnly(QWidget& control)
{
    if (auto* field = qobject_cast<QLineEdit*>(&control)) {
        field->setReadOnly(true);
        // Without its placeholder, an empty field stays blank instead of asking for text that
        // can't be typed.
        field->setPlaceholderText({});
    } else if (auto* area = qobject_cast<QPlainTextEdit*>(&control)) {
        area->setReadOnly(true);
        area->setPlaceholderText({});
    } else {
        // Disabling a container also disables the controls in it, such as the check boxes for the
        // actions or the hour popups.
        control.setEnabled(false);
    }
}
} // namespace

Task<std::optional<ActionPolicy>> PolicyEditorView::present(const ActionPolicy& policy, const QString& title,
                                                            QWidget* parent)
{
    return answer(new PolicyEditorView(policy, title, parent));
}

Task<> PolicyEditorView::explainMissingActions(QWidget* window)
{
    return warn(qtTrId("policyManager.noActions.title"), qtTrId("policyManager.noActions.message"), window);
}

PolicyEditorView::PolicyEditorView(const ActionPolicy& policy, const QString& title, QWidget* parent)
    : QuestionWindow(std::nullopt, parent), m_policy(policy)
{
    setWindowTitle(title);
    constexpr int width = Theme::step * 147;
    constexpr int margin = Theme::step * 5;
    auto* fields = new QWidget;
    fields->setLayout(newForm());
    auto* area = new ScrollView; // in case the screen is too low for all fields
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(fields);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(margin, margin, margin, margin);
    column->setSpacing(margin);
    column->addWidget(area);
    QLayout* const choices = newButtons(); // created last, because the Tab key should reach them last
    column->addLayout(choices);
    // Of the 147 steps of width, two margins of 5 leave 137 for the form, and its height is
    // calculated for that width. The height includes three margins: above the form, between the
    // form and the buttons, and below the buttons.
    setFixedSize(width,
                 fields->layout()->totalHeightForWidth(width - 2 * margin) + choices->sizeHint().height() + 3 * margin);
}

QLayout* PolicyEditorView::newForm()
{
    auto* form = new QFormLayout;
    form->setHorizontalSpacing(Theme::step * 3);
    form->setVerticalSpacing(Theme::step * 2);
    for (const PolicyField& field : policyFields()) {
        QWidget* control = m_inputs.emplaceBack(field.newInput(m_policy)).control;
        auto* label = new FieldLabel(qtTrId(field.label) + u':', control);
        label->setMinimumWidth(Theme::step * 20);
        form->addRow(label, control);
        if (m_policy.isEnterpriseLocked)
            makeReadOnly(*control);
        // Connected after the control has got its initial value, so filling it doesn't run the
        // updates. Only a control that is itself a combo box counts; the hour popups are inside a
        // container. The lambda reads m_inputs when the signal arrives, so rows that are added
        // after this one are updated too.
        if (auto* choice = qobject_cast<QComboBox*>(control)) {
            connect(choice, &QComboBox::currentIndexChanged, this, [this] {
                for (const PolicyInput& input : std::as_const(m_inputs)) {
                    if (input.update)
                        input.update(editedPolicy());
                }
            });
        }
    }
    return form;
}

QLayout* PolicyEditorView::newButtons()
{
    // A locked policy gets only a button that rejects, so there is no way to save changes to it.
    const bool isLocked = m_policy.isEnterpriseLocked;
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    auto* close = new Button(isLocked ? qtTrId("common.done") : qtTrId("common.cancel"), Button::Kind::secondary, this);
    connect(close, &Button::clicked, this, &QDialog::reject);
    if (isLocked) {
        row->addWidget(new SymbolView(Symbol::lock));
        row->addWidget(new Label(qtTrId("policyManager.lockedPolicy"), Theme::Text::caption), 1);
        row->addWidget(close);
        return row;
    }
    auto* save = new Button(qtTrId("policyManager.save"), Button::Kind::primary, this);
    save->setDefault(true);
    connect(save, &Button::clicked, this, &PolicyEditorView::saveTapped);
    row->addWidget(close);
    row->addStretch();
    row->addWidget(save);
    return row;
}

ActionPolicy PolicyEditorView::editedPolicy() const
{
    // Starting from the original keeps everything that has no control, such as the ID and
    // isActive.
    ActionPolicy policy = m_policy;
    for (const PolicyInput& input : m_inputs)
        input.writeTo(policy);
    return policy;
}

void PolicyEditorView::saveTapped()
{
    ActionPolicy policy = editedPolicy();
    policy.updatedAt = QDateTime::currentDateTimeUtc();
    // The name's input has already trimmed it, so a name of only spaces counts as empty. An
    // inactive policy may be saved without actions, because the list refuses to turn it on until
    // it has some.
    if (policy.name.isEmpty()) {
        QApplication::beep();
        m_inputs.first().control->setFocus(); // many desktops don't play the beep, so also point to the name field
    } else if (policy.isActive && policy.allowedActions.isEmpty()) {
        start(explainMissingActions(this), "explaining that a policy doesn't cover any actions");
    } else {
        finish(policy);
    }
}
