#pragma once

#include "actions/ActionRequest.h"
#include "actions/policy/ActionPolicy.h"

namespace PolicyEngine {

struct Decision
{
    std::optional<ActionPolicy> policy = {};
    ApprovalMode approval = ApprovalMode::block; ///< also when no policy covers the request
};

/// Finds the active policy with the lowest priority number that covers the request; among equals, the first of the
/// list. The recipients are those that the provider has settled: parameters such as "to" aren't believed.
Decision evaluate(const ActionRequest& request, const QStringList& recipients, const QList<ActionPolicy>& policies,
                  const QDateTime& localTime = QDateTime::currentDateTime());

/// What keeps a policy from allowing a request that it covers otherwise.
enum class Obstacle { recipients, content, hours };

struct NearMiss
{
    ActionPolicy policy;
    Obstacle obstacle;
};

/// For a request that nothing covers: the policy that comes closest to allowing it, if there is one.
std::optional<NearMiss> nearMiss(const ActionRequest& request, const QStringList& recipients,
                                 const QList<ActionPolicy>& policies,
                                 const QDateTime& localTime = QDateTime::currentDateTime());

/// Whether a policy says that this must not be done, at all or for these people. The lack of one that allows it isn't
/// that.
bool forbids(const ActionRequest& request, const QStringList& people, const QList<ActionPolicy>& policies);

} // namespace PolicyEngine
