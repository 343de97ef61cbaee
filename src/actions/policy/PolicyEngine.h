#pragma once

#include "actions/ActionRequest.h"
#include "actions/policy/ActionPolicy.h"

namespace PolicyEngine {

struct Decision
{
    std::optional<ActionPolicy> policy = {};
    ApprovalMode approval = ApprovalMode::block; ///< also used if no policy applies to the request
};

/// Finds the active policy with the lowest priority number that applies to the request. If several have the same
/// number, the first in the list wins. `recipients` must come from the provider. Parameters such as "to" aren't
/// trusted.
Decision evaluate(const ActionRequest& request, const QStringList& recipients, const QList<ActionPolicy>& policies,
                  const QDateTime& localTime = QDateTime::currentDateTime());

/// Why a policy doesn't allow a request, although it covers that kind of action.
enum class Obstacle { recipients, content, hours };

struct NearMiss
{
    ActionPolicy policy;
    Obstacle obstacle;
};

/// If no policy applies to the request, finds the one that comes closest to allowing it.
std::optional<NearMiss> nearMiss(const ActionRequest& request, const QStringList& recipients,
                                 const QList<ActionPolicy>& policies,
                                 const QDateTime& localTime = QDateTime::currentDateTime());

/// Whether a policy blocks the request, either generally or for these people. Returns false if there's simply no policy
/// that allows it.
bool forbids(const ActionRequest& request, const QStringList& people, const QList<ActionPolicy>& policies);

} // namespace PolicyEngine
