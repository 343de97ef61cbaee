#pragma once

#include "actions/ActionProvider.h"
#include "actions/approval/ApprovalWindow.h"
#include "actions/policy/ActionPolicy.h"

class ApprovalForm;
class Button;

/// A request with what it will reach.
struct SettledAction
{
    ActionRequest request;
    ActionTarget target;
};

/// Asks whether one action may run, and answers with the action as the user has left it.
class ActionApprovalWindowController : public ApprovalWindow<SettledAction>
{
public:
    /// The provider settles a selection that the user changes.
    static Task<std::optional<SettledAction>> present(const SettledAction& action, const ActionPolicy& matchedPolicy,
                                                      std::shared_ptr<ActionProvider> provider,
                                                      std::chrono::milliseconds limit, std::stop_token stop = {});

private:
    ActionApprovalWindowController(const SettledAction& action, const ActionPolicy& matchedPolicy,
                                   std::shared_ptr<ActionProvider> provider, std::chrono::milliseconds limit);

    QLayout* buttons(ActionType action);
    void showTarget(const QString& text, bool isProblem);
    Task<> settleAnew();

    const std::shared_ptr<ActionProvider> m_provider;
    ActionTarget m_target;
    std::stop_source m_settling;
    ApprovalForm* const m_form;
    Button* m_approve = nullptr;
};
