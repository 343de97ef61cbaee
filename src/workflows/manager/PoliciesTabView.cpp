/*
 * Shows the stored policies in a searchable table and passes the user's changes on to the store.
 * An edit, a toggle or a template ends in a call on m_policies, and showPolicies reads the list
 * again whenever the store signals a change. The table's signals carry only a row number, so
 * m_displayedPolicies must match what the table shows. Adding and editing share one coroutine,
 * showPolicyEditor, which waits for the editor window and then saves.
 */
#include "workflows/manager/PoliciesTabView.h"

#include "actions/policy/ActionPolicyStore.h"
#include "config/Settings.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/Label.h"
#include "ui/labels/StatusLabel.h"
#include "ui/labels/StoreNotice.h"
#include "workflows/manager/Columns.h"
#include "workflows/manager/PolicyEditorView.h"
#include "workflows/manager/PolicyTemplates.h"

#include <QMenu>
#include <QVBoxLayout>

namespace {
QLayout* legend()
{
    using enum StatusLabel::Status;
    auto* modes = new QHBoxLayout;
    modes->setSpacing(Theme::step * 5);
    for (const auto& [text, status] : {std::pair(QT_TRID_NOOP("policyManager.legend.auto"), success),
                                       std::pair(QT_TRID_NOOP("policyManager.legend.confirm"), warning),
                                       std::pair(QT_TRID_NOOP("policyManager.legend.block"), danger)}) {
        auto* mode = new StatusLabel(qtTrId(text), status);
        // A label without word wrap asks for the width of its whole text, so each mode stays on
        // one line and the stretch after them takes the rest.
        mode->findChild<Label*>()->setWordWrap(false);
        modes->addWidget(mode);
    }
    modes->addStretch();
    auto* column = new QVBoxLayout;
    column->setContentsMargins(Theme::step, 0, Theme::step, 0);
    column->setSpacing(Theme::step);
    column->addLayout(modes);
    column->addWidget(new Label(qtTrId("policyManager.legend"), Theme::Text::caption));
    return column;
}

/// The priority for a new policy: before all of the user's other policies, except those that block. If priorities are
/// equal, the newest policy is checked first.
int firstPriority(const QList<ActionPolicy>& policies)
{
    // Lower numbers are checked first. The result is 100 if no policy counts. With active policies
    // at 40 and 70 and a blocking one at 5, it's 40, so the blocking policy stays ahead.
    int priority = 100;
    for (const ActionPolicy& policy : policies) {
        if (policy.isActive && !policy.isEnterpriseLocked && policy.approvalMode != ApprovalMode::block)
            priority = std::min(priority, policy.priority);
    }
    return priority;
}
} // namespace

PoliciesTabView::PoliciesTabView(ActionPolicyStore& policies, const Settings& settings)
    : m_policies(policies), m_settings(settings),
      m_searchField(new SearchField(qtTrId("policyManager.searchPolicies"))),
      m_table(newPolicyTable(m_displayedPolicies))
{
    m_table->setAccessibleName(qtTrId("policyManager.policies"));
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addLayout(newToolbar());
    column->addWidget(new StoreNotice(policies));
    column->addWidget(m_table, 1);
    column->addLayout(legend());

    connect(m_searchField, &QLineEdit::textChanged, this, &PoliciesTabView::showPolicies);
    connect(&policies, &SealedTable::changed, this, &PoliciesTabView::showPolicies);
    // An active policy must cover at least one action, so turning on an empty one opens an
    // explanation and leaves the store as it is. Turning a policy off needs no such check.
    connect(m_table, &RecordTable::toggled, this, [this](int row, bool isActive) {
        const ActionPolicy& policy = m_displayedPolicies.at(row);
        if (isActive && policy.allowedActions.isEmpty())
            start(PolicyEditorView::explainMissingActions(this), "explaining that a policy doesn't cover any actions");
        else
            m_policies.setActive(policy.id, isActive);
    });
    connect(m_table, &RecordTable::opened, this, [this](int row) {
        start(showPolicyEditor(m_displayedPolicies.at(row), qtTrId("policyManager.editPolicy")), "editing a policy");
    });
}

QLayout* PoliciesTabView::newToolbar()
{
    auto* add = new IconButton(Symbol::add, qtTrId("policyManager.addNewPolicy"));
    connect(add, &IconButton::clicked, this, &PoliciesTabView::addPolicy);

    auto* templates = new Button(qtTrId("policyManager.templates"));
    auto* menu = new QMenu(templates);
    // The lambda can keep a reference to the template, because policyTemplates returns a span over
    // a constant array that lasts as long as the program.
    for (const PolicyTemplate& set : policyTemplates()) {
        menu->addAction(qtTrId(set.title), this, [this, &set] {
            // Read once before the loop, so that all policies of a set get the same upper limit.
            // If it's 30, a template's 50 is saved as 30, while its 10 stays 10.
            const int maxPriority = firstPriority(m_policies.records());
            for (ActionPolicy policy : set.newPolicies()) {
                policy.priority = std::min(policy.priority, maxPriority);
                m_policies.save(policy);
            }
        });
    }
    connect(templates, &Button::clicked, menu,
            [menu, templates] { menu->popup(templates->mapToGlobal(QPoint(0, templates->height()))); });

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    row->addWidget(m_searchField, 1);
    row->addWidget(add);
    row->addWidget(templates);
    return row;
}

void PoliciesTabView::reloadData()
{
    // Clearing emits textChanged only if there was text, so the list must also be shown
    // explicitly.
    m_searchField->clear();
    showPolicies();
}

void PoliciesTabView::showPolicies()
{
    const QString query = m_searchField->text();
    // The list must be replaced before showRows, which tells the table only how many rows there
    // are.
    m_displayedPolicies = m_policies.search(query);
    const QString emptyText =
        query.isEmpty() ? qtTrId("policyManager.noPolicies") : qtTrId("policyManager.noMatchingPolicies");
    // Until the store has loaded, an empty table has no text, because it's too early to say that
    // there are no policies.
    m_table->showRows(m_displayedPolicies.size(), m_policies.isLoaded() ? emptyText : QString());
}

void PoliciesTabView::addPolicy()
{
    // The setting holds a raw value. If it isn't a known mode, the new policy asks for
    // confirmation.
    const auto mode = fromRawValue<ApprovalMode>(m_settings.automationDefaultApproval());
    start(showPolicyEditor(
              {.approvalMode = mode.value_or(ApprovalMode::confirm), .priority = firstPriority(m_policies.records())},
              qtTrId("policyManager.newPolicy")),
          "adding a policy");
}

// The parameters are passed by value, because the coroutine still needs them after waiting for the
// window, when the caller's objects may be gone.
Task<> PoliciesTabView::showPolicyEditor(ActionPolicy policy, QString title)
{
    // The tab may be deleted while the window is open, so self must be checked before any member
    // is used.
    const QPointer<PoliciesTabView> self(this);
    std::optional<ActionPolicy> editedPolicy = co_await PolicyEditorView::present(policy, title, this);
    if (!self || !editedPolicy)
        co_return;
    // A new policy that blocks must also come before policies that are added later.
    const bool isNew = !m_policies.find(editedPolicy->id);
    // Only a priority that the user left alone is moved: a new blocking policy that was offered 40
    // is saved with 39, but one set to 60 keeps it. The new number is at least 1.
    if (isNew && editedPolicy->approvalMode == ApprovalMode::block && editedPolicy->priority == policy.priority)
        editedPolicy->priority = std::max(1, policy.priority - 1);
    m_policies.save(*editedPolicy);
}
