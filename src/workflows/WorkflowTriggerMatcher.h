#pragma once

#include "actions/ActionResult.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

#include <QSet>

struct WorkflowMatch
{
    WorkflowDefinition workflow = {};
    TriggerData data = {};
    std::optional<MailMessage> mail = {}; ///< the email that matched, if any; its full text isn't loaded yet
};

/// Finds the workflow that an action's result triggers. An email triggers each workflow only once.
class WorkflowTriggerMatcher
{
public:
    /// Returns the first workflow that matches. In a list of emails, looks for the first one that matches on its own
    /// and hasn't triggered this workflow before. Ignores emails whose IDs are in `outdatedMails`.
    std::optional<WorkflowMatch> checkTriggers(const QList<WorkflowDefinition>& workflows, const ActionRequest& request,
                                               const ActionResult& result, const QSet<QString>& outdatedMails = {});

private:
    std::optional<WorkflowMatch> matchMail(const WorkflowDefinition& workflow, const QList<MailMessage>& mails,
                                           const QSet<QString>& outdatedMails);

    QSet<std::pair<QUuid, QString>> m_processedEmails; ///< the workflow's ID and `MailMessage::id`
};
