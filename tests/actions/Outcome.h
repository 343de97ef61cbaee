#pragma once

#include "actions/ActionProvider.h"
#include "base/Error.h"
#include "support/Await.h"

/// Resolves and executes a request. Returns its output, or "failed: " and the message to the user. Numbers in the
/// request refer to the lists that earlier requests have left in `lists`.
inline std::string outcomeOf(ActionProvider& provider, ActionType action, const ActionParameters& parameters,
                             NumberedLists& lists)
{
    ActionRequest request{.actionType = action, .parameters = parameters, .lists = lists};
    try {
        const ActionTarget target = await(provider.resolve(request, {}));
        request.parameters.insert(target.parameters); // as the coordinator does
        const ActionResult result = await(provider.execute(request, target, {}));
        lists.update(result.lists);
        return result.error ? "failed: " + result.error->toStdString() : result.output->toStdString();
    } catch (const Error& error) {
        return std::string("failed: ") + error.what();
    }
}
