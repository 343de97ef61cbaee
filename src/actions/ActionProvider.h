#pragma once

#include "actions/ActionResult.h"
#include "actions/ActionTarget.h"
#include "base/Task.h"

/// Carries out the actions of one `ActionProviderType`. The coordinator makes these calls in this order, keeps the
/// provider alive meanwhile, and may be at several requests at once.
class ActionProvider
{
public:
    virtual ~ActionProvider() = default;

    /// Why it can't act now, in words for the user; nothing when it can.
    virtual Task<std::optional<QString>> checkAvailability(std::stop_token stop) = 0;

    /// Says whom the request will reach and what a number in it stands for. Changes nothing. Throws an Error when the
    /// request can't be done, an OpenQuestion when the user has to say more.
    virtual Task<ActionTarget> settle(ActionRequest request, std::stop_token stop) = 0;

    /// Asks the user, now that a policy lets it pass, for what the request and no data tell. Throws an OpenQuestion
    /// when they don't answer.
    virtual Task<ActionParameters> askForRest(ActionRequest, std::stop_token) { co_return {}; }

    /// Acts on the settled target. A fault of the request is a failed result, one of the system is thrown as an Error.
    virtual Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) = 0;
};
