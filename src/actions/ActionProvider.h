#pragma once

#include "actions/ActionResult.h"
#include "actions/ActionTarget.h"
#include "base/Task.h"

/// Carries out the actions of one `ActionProviderType`. For each request, the coordinator calls these functions in
/// order, and keeps the provider alive until the last one returns. Several requests can run at the same time.
class ActionProvider
{
public:
    virtual ~ActionProvider() = default;

    /// Returns a message for the user if the provider can't do anything at the moment, or nothing if it can.
    virtual Task<std::optional<QString>> checkAvailability(std::stop_token stop) = 0;

    /// Finds out who the request will reach, and which item a number in it refers to. Doesn't change anything. Throws
    /// an Error if the request can't be carried out, and an OpenQuestion if the user has to provide more information.
    virtual Task<ActionTarget> resolve(ActionRequest request, std::stop_token stop) = 0;

    /// Called after a policy has allowed the request. Asks the user for information that can't be found anywhere else.
    /// Throws an OpenQuestion if they don't answer.
    virtual Task<ActionParameters> askForMissingDetails(ActionRequest, std::stop_token) { co_return {}; }

    /// Carries out the request for the target from `resolve`. A problem with the request is returned as a failed
    /// result, and a problem with the system is thrown as an Error.
    virtual Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) = 0;
};
