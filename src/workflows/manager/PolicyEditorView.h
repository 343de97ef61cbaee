#pragma once

#include "ui/windows/QuestionWindow.h"
#include "workflows/manager/PolicyFields.h"

/// The sheet in which a policy is written. One that the organisation has locked can only be read there.
class PolicyEditorView : public QuestionWindow<std::optional<ActionPolicy>>
{
public:
    /// The policy as the user has saved it; nothing when they haven't.
    static Task<std::optional<ActionPolicy>> present(const ActionPolicy& policy, const QString& title, QWidget* parent);
    /// Why a policy without any can't be active.
    static Task<> tellOfMissingActions(QWidget* window);

private:
    PolicyEditorView(const ActionPolicy& policy, const QString& title, QWidget* parent);

    QLayout* form();
    QLayout* buttons();
    ActionPolicy edited() const;
    void saveTapped();

    const ActionPolicy m_policy;
    QList<PolicyInput> m_inputs;
};
