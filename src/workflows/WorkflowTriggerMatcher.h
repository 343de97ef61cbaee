#pragma once

#include "actions/ActionResult.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

#include <QSet>

struct WorkflowMatch
{
    WorkflowDefinition workflow = {};
    TriggerData data = {};
    std::optional<MailMessage> mail = {}; ///< as it was in the list; its `TriggerKey::content` still has to be read
};

/// Finds the workflow that an action's result triggers. An email triggers each workflow only once.
class WorkflowTriggerMatcher
{
public:
    /// Returns the first workflow that matches. In a list of emails, looks for the first one that matches on its own
    /// and hasn't triggered this workflow before. Ignores emails whose IDs are in `outdated`.
    std::optional<WorkflowMatch> checkTriggers(const QList<WorkflowDefinition>& workflows, const ActionRequest& request,
                                               const ActionResult& result, const QSet<QString>& outdated = {});

private:
    std::optional<WorkflowMatch> matchMail(const WorkflowDefinition& workflow, const QList<MailMessage>& listed,
                                           const QSet<QString>& outdated);

    QSet<std::pair<QUuid, QString>> m_processedEmails; ///< the workflow's ID and `MailMessage::id`
};
