#pragma once

#include "platform/MailMessage.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

#include <QSet>

struct WorkflowMatch
{
    WorkflowDefinition workflow = {};
    TriggerData data = {};
    std::optional<MailMessage> mail = {}; ///< as it was listed; its `TriggerKey::content` is still to be read
};

/// Tells which workflows an action's output sets off. A mail, known by sender and subject, sets each off once.
class WorkflowTriggerMatcher
{
public:
    /// In the order of the workflows. Of a list of mails, which `listed` holds, the first counts that matches by itself
    /// and hasn't before.
    QList<WorkflowMatch> checkTriggers(const QList<WorkflowDefinition>& workflows, const ActionRequest& request,
                                       const QString& output, const QList<MailMessage>& listed);

private:
    std::optional<WorkflowMatch> matchMail(const WorkflowDefinition& workflow, const QString& output,
                                           const QList<MailMessage>& listed);

    QSet<QString> m_processedEmails;
};
