#pragma once

#include "actions/ActionProvider.h"
#include "actions/approval/ApprovalWindow.h"
#include "actions/policy/ActionPolicy.h"

class ApprovalForm;
class Button;
class Label;

/// A request, and what it will reach.
struct ResolvedAction
{
    ActionRequest request;
    ActionTarget target;
};

/// Asks the user whether to carry out an action, and returns the action with their changes.
class ActionApprovalWindowController : public ApprovalWindow<ResolvedAction>
{
public:
    /// If the user selects a different item, the provider finds it.
    static Task<std::optional<ResolvedAction>> present(const ResolvedAction& action, const ActionPolicy& matchedPolicy,
                                                       std::shared_ptr<ActionProvider> provider,
                                                       std::chrono::milliseconds limit, std::stop_token stop = {});

private:
    ActionApprovalWindowController(const ResolvedAction& action, const ActionPolicy& matchedPolicy,
                                   std::shared_ptr<ActionProvider> provider, std::chrono::milliseconds limit);

    QLayout* newButtons(ActionType action);
    void showTarget(const QString& text, bool isProblem);
    Task<> resolveAgain();

    const std::shared_ptr<ActionProvider> m_provider;
    ActionTarget m_target;
    std::stop_source m_resolving;
    Label* const m_doubts;
    ApprovalForm* const m_form;
    Button* m_approveButton = nullptr;
};
