#pragma once

#include "actions/ActionProvider.h"
#include "base/Error.h"

/// Resolves a request to the recipient in "to", or to the one that "messageIndex" refers to in `listed`. Remembers what
/// it has executed.
struct ScriptedProvider : ActionProvider
{
    std::optional<QString> unavailable;
    QStringList listed = {QStringLiteral("anna@example.com"), QStringLiteral("bob@example.com")};
    ActionTarget newTarget; ///< for requests without "messageIndex", except for the recipient
    std::function<Task<ActionResult>(ActionRequest)> outcome;
    QList<std::pair<ActionRequest, QStringList>> executed;

    Task<std::optional<QString>> checkAvailability(std::stop_token) override { co_return unavailable; }

    Task<ActionTarget> resolve(ActionRequest request, std::stop_token) override
    {
        const QString number = request.parameters.value(QStringLiteral("messageIndex"));
        if (number.isEmpty()) {
            ActionTarget target = newTarget;
            target.recipients = {request.parameters.value(QStringLiteral("to"))};
            co_return target;
        }
        const QString person = listed.value(number.toInt() - 1);
        if (person.isEmpty())
            throw Error(QStringLiteral("No such mail"));
        co_return {.recipients = {person}, .item = person, .description = person};
    }

    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token) override
    {
        executed.append({request, target.recipients});
        co_return outcome ? co_await outcome(request) : ActionResult::executed();
    }
};
