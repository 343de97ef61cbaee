/*
 * Shows a proposed action in a window and lets the user edit, approve or reject it. The
 * constructor builds the heading, the form and the buttons, then shows the target that was found
 * earlier. If the user changes a selection in the form, resolveAgain asks the provider for the new
 * target before approval is possible again. Approving hands over the edited request together with
 * the current target, so the two must match.
 */
#include "actions/approval/ActionApprovalWindowController.h"

#include "actions/approval/ApprovalForm.h"
#include "base/EnumTable.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/SymbolView.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr auto providerSymbols = enumTable<ActionProviderType, Symbol>({
    {ActionProviderType::email, Symbol::mail},
    {ActionProviderType::messages, Symbol::chat},
    {ActionProviderType::calendar, Symbol::calendar},
    {ActionProviderType::mcp, Symbol::server},
});

/// Limits the text to about three lines, so that a model can't push the parameters out of sight.
Label* newNote(const QString& name, const QString& text)
{
    // Cutting first bounds the work for a huge text. Simplifying then turns line breaks and runs
    // of spaces into single spaces, so blank lines can't make the note taller.
    const QString shortText = shortened(text.left(2000).simplified(), 170);
    // One arg call inserts both values, so a "%1" in the model's text stays as it is.
    auto* label = new Label(u"%1: %2"_s.arg(name, shortText), Theme::Text::caption);
    // An explicit minimum replaces the label's own size hint, so a long word can't widen the
    // layout.
    label->setMinimumWidth(1);
    return label;
}

QLayout* newHeading(const ActionRequest& request, const ActionPolicy& policy, QWidget* doubts)
{
    const QString action = displayName(request.provider, request.actionType);
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step);
    column->addWidget(new Label(u"%1 — %2"_s.arg(displayName(request.provider), action), Theme::Text::title));
    if (!request.reasoning.isEmpty())
        column->addWidget(newNote(qtTrId("actionApproval.aiReasoning"), request.reasoning));
    column->addWidget(newNote(qtTrId("actionApproval.policy"), policy.name));
    column->addWidget(doubts);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(providerSymbols[int(request.provider)], Theme::step * 8, Theme::Color::iconTint), 0,
                   Qt::AlignTop);
    row->addLayout(column, 1);
    return row;
}
} // namespace

Task<std::optional<ResolvedAction>> ActionApprovalWindowController::present(const ResolvedAction& action,
                                                                            const ActionPolicy& matchedPolicy,
                                                                            std::shared_ptr<ActionProvider> provider,
                                                                            std::chrono::milliseconds limit,
                                                                            std::stop_token stop)
{
    return answer(new ActionApprovalWindowController(action, matchedPolicy, std::move(provider), limit),
                  std::move(stop));
}

ActionApprovalWindowController::ActionApprovalWindowController(const ResolvedAction& action,
                                                               const ActionPolicy& matchedPolicy,
                                                               std::shared_ptr<ActionProvider> provider,
                                                               std::chrono::milliseconds limit)
    : ApprovalWindow(limit), m_provider(std::move(provider)), m_target(action.target),
      m_doubts(new Label({}, Theme::Text::caption, Label::Tone::warning)), m_form(new ApprovalForm(action.request))
{
    // Only the number is logged, not the values, which may be the text of a message.
    logLine(u"[Quorin-Approval] Parameters: %1"_s.arg(action.request.parameters.size()));
    setWindowTitle(qtTrId("actionApproval.windowTitle").arg(displayName(action.request.provider)));

    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 5);
    column->addLayout(newHeading(action.request, matchedPolicy, m_doubts));
    column->addWidget(m_form);
    column->addStretch();
    column->addLayout(newButtons(action.request.actionType));

    connect(m_form, &ApprovalForm::selectionEdited, this,
            [this] { start(resolveAgain(), "applying a changed selection"); });
    // The width must be set before showTarget, which computes the height from it.
    setFixedWidth(Theme::step * 120);
    showTarget(m_target.description, false);
}

void ActionApprovalWindowController::showTarget(const QString& text, bool isProblem)
{
    constexpr qsizetype maxLength = 300; // a model has written the addresses in some doubts
    // Doubts about the request come first, then those about the target. Duplicates are removed
    // while the texts are still complete, so two that differ only after the limit both stay.
    QStringList doubts = m_form->buildEditedRequest().doubts + m_target.doubts;
    doubts.removeDuplicates();
    for (QString& doubt : doubts)
        doubt = boundedText(doubt, maxLength);
    m_doubts->setText(withBreaksInLongWords(doubts.join(u'\n')));
    m_doubts->setVisible(!doubts.isEmpty());
    m_form->showTarget(text, isProblem);
    // The form's layout has to take in the new text first, because the height below depends on it.
    m_form->layout()->activate();
    resize(width(), layout()->totalHeightForWidth(width()));
    m_form->layout()->invalidate(); // otherwise, a growing text would only get the height it has without wrapping
}

QLayout* ActionApprovalWindowController::newButtons(ActionType action)
{
    if (action == ActionType::remove)
        m_approveButton = new Button(qtTrId("actionApproval.approveAndDelete"), Button::Kind::destructive, this);
    else if (action == ActionType::createRule)
        m_approveButton = new Button(qtTrId("actionApproval.createRule"), Button::Kind::primary, this);
    else
        m_approveButton = new Button(qtTrId("actionApproval.approve"), Button::Kind::primary, this);
    auto* reject = new Button(qtTrId("actionApproval.reject"), Button::Kind::secondary, this);
    m_approveButton->setDefault(true);
    // Reads the form and the target at the time of the click, so edits and a newer target are
    // included. resolveAgain disables the button while the two might not match.
    connect(m_approveButton, &Button::clicked, this,
            [this] { finish(ResolvedAction{m_form->buildEditedRequest(), m_target}); });
    connect(reject, &Button::clicked, this, &QDialog::reject);

    auto* row = new QHBoxLayout;
    row->addWidget(reject);
    row->addStretch();
    row->addWidget(m_approveButton);
    return row;
}

/// Disables the approval button until the window shows what the new selection refers to.
Task<> ActionApprovalWindowController::resolveAgain()
{
    // Stops the previous search and continues with a fresh stop source. If the user picks entry 2
    // and then 3, a late answer for 2 finds its token stopped and is dropped.
    std::exchange(m_resolving, {}).request_stop();
    const std::stop_token stop = m_resolving.get_token();
    // The window may be deleted during the wait. self is null then, and the local provider pointer
    // keeps the provider alive without the window.
    const QPointer<QDialog> self(this);
    const std::shared_ptr<ActionProvider> provider = m_provider;
    m_approveButton->setEnabled(false);
    try {
        const ActionTarget target = co_await provider->resolve(m_form->buildEditedRequest(), stop);
        if (self && !stop.stop_requested()) {
            // Set before showTarget, which reads the target's doubts from it.
            m_target = target;
            showTarget(target.description, false);
            m_approveButton->setEnabled(true);
        }
    } catch (const Error& error) {
        // After an error, the approval button stays disabled until another selection can be
        // resolved, because m_target still holds the old target.
        if (self && !stop.stop_requested())
            showTarget(firstCharacters(error.message(), 200), true);
    }
}
