#pragma once

#include "actions/ActionResult.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

#include <QSet>

struct WorkflowMatch
{
    WorkflowDefinition workflow = {};
    TriggerData data = {};
    std::optional<MailMessage> mail = {}; ///< as it was listed; its `TriggerKey::content` is still to be read
};

/// Tells which workflow an action's result sets off. A mail sets each off once.
class WorkflowTriggerMatcher
{
public:
    /// The first workflow that matches. Of listed mails the first counts that matches by itself and hasn't set this
    /// workflow off before. Those that are outdated, by id, don't count.
    std::optional<WorkflowMatch> checkTriggers(const QList<WorkflowDefinition>& workflows, const ActionRequest& request,
                                               const ActionResult& result, const QSet<QString>& outdated = {});

private:
    std::optional<WorkflowMatch> matchMail(const WorkflowDefinition& workflow, const QList<MailMessage>& listed,
                                           const QSet<QString>& outdated);

    QSet<std::pair<QUuid, QString>> m_processedEmails; ///< workflow and `MailMessage::id`
};
