#pragma once

#include "ui/windows/QuestionWindow.h"
#include "workflows/manager/PolicyFields.h"

/// The window for editing a policy. If the organization has locked the policy, it's read-only.
class PolicyEditorView : public QuestionWindow<std::optional<ActionPolicy>>
{
public:
    /// Returns the policy after the user has saved it, or nothing if they cancel.
    static Task<std::optional<ActionPolicy>> present(const ActionPolicy& policy, const QString& title, QWidget* parent);
    /// Explains that a policy can't be active if it doesn't cover any actions.
    static Task<> explainMissingActions(QWidget* window);

private:
    PolicyEditorView(const ActionPolicy& policy, const QString& title, QWidget* parent);

    QLayout* newForm();
    QLayout* newButtons();
    ActionPolicy editedPolicy() const;
    void saveTapped();

    const ActionPolicy m_policy;
    QList<PolicyInput> m_inputs;
};
