#include "workflows/WorkflowHandOff.h"

#include "actions/ActionCoordinator.h"
#include "actions/mail/EmailActionProvider.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "platform/Notifier.h"
#include "workflows/approval/WorkflowApprovalWindowController.h"
#include "workflows/extraction/AIContentExtractor.h"
#include "workflows/WorkflowEngine.h"
#include "workflows/WorkflowStore.h"

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype longestBody = 20'000; // in characters; an invitation comes to the point long before
constexpr auto patienceWithModel = 30s;

/// Subject, sender and, unless the mail has gone meanwhile, its text.
Task<QString> contentOf(MailMessage mail, QString number, std::shared_ptr<EmailActionProvider> provider)
{
    QString content = u"Subject: %1\nFrom: %2\n"_s.arg(mail.subject, mail.sender.text());
    try {
        const QString body = firstCharacters((co_await provider->inFull(mail)).text, longestBody);
        logLine(u"[Quorin-Workflow] Matched email #%1: fetched full body length=%2"_s.arg(number).arg(body.size()));
        if (!body.isEmpty())
            content += u"Body:\n"_s + body + u'\n';
    } catch (const Error&) {
        logLine(u"[Quorin-Workflow] Matched email #%1: WARNING: could not fetch full body"_s.arg(number));
    }
    co_return content;
}

Task<TriggerData> withExtractedFields(TriggerData data)
{
    // A trigger's pattern finds no more than the name of the host.
    if (!AIContentExtractor::isWebLink(data.value(TriggerKey::meetingLink)))
        data.remove(TriggerKey::meetingLink);
    const ExtractedFields found =
        co_await AIContentExtractor::extract(data.value(TriggerKey::content), patienceWithModel);
    for (const auto& [field, value] : found.asKeyValueRange()) {
        if (data.value(TriggerKey::of(field)).isEmpty())
            data.insert(TriggerKey::of(field), value);
    }
    logLine(u"[Quorin-Workflow] AI extraction completed before approval. Keys: "_s + TriggerKey::list(data));
    co_return data;
}

Task<> report(WorkflowDefinition workflow, WorkflowExecution run)
{
    const bool hasFailed = run.status == WorkflowExecutionStatus::failed;
    logLine(u"[Quorin-Workflow] Workflow '%1' completed with status: %2"_s.arg(
        workflow.name, hasFailed ? u"failed"_s : u"completed"_s));
    if (!hasFailed)
        co_return;
    const ActionResult& result = run.stepResults.last();
    if (result.status == ActionStatus::rejected && !result.isUnanswered())
        co_return;
    const QString step = workflow.sortedSteps()[run.currentStepIndex].description();
    co_await Notifier::shared().show(qtTrId("workflow.stopped").arg(workflow.name),
                                     qtTrId("workflow.stoppedAt").arg(QString::number(run.currentStepIndex + 1), step) +
                                         u'\n' + result.displayMessage());
}
} // namespace

WorkflowHandOff& WorkflowHandOff::shared()
{
    static auto* const instance = new WorkflowHandOff(ActionCoordinator::shared());
    return *instance;
}

Task<> WorkflowHandOff::checkWorkflowTriggers(ActionRequest request, ActionResult result)
{
    if (result.status != ActionStatus::executed || !result.output)
        co_return;
    co_await sleepFor(0ms); // whoever proposed the action shows its result first

    const QList<WorkflowDefinition> workflows = co_await activeWorkflows();
    const QList<WorkflowMatch> matches =
        m_matcher.checkTriggers(workflows, request, *result.output, result.lists.mails.value_or(QList<MailMessage>()));
    if (matches.isEmpty())
        co_return;
    WorkflowMatch match = matches.first();

    const auto mails = std::dynamic_pointer_cast<EmailActionProvider>(m_coordinator.providers.value(request.provider));
    if (match.mail && mails) {
        const QString number = match.data.value(TriggerKey::messageIndex);
        match.data.insert(TriggerKey::content, co_await contentOf(*match.mail, number, mails));
    }
    const TriggerData found = co_await withExtractedFields(match.data);

    const auto approved = co_await WorkflowApprovalWindowController::present(match.workflow, found,
                                                                             ActionCoordinator::usualApprovalLimit);
    if (!approved) {
        logLine(u"[Quorin-Workflow] Workflow '%1' rejected by user"_s.arg(match.workflow.name));
        co_return;
    }
    const WorkflowExecution run =
        co_await WorkflowEngine::execute(match.workflow, *approved, result.lists, &m_coordinator);
    co_await report(match.workflow, run);
}

Task<QList<WorkflowDefinition>> WorkflowHandOff::activeWorkflows()
{
    WorkflowStore& store = m_store ? *m_store : WorkflowStore::shared();
    co_await store.whenLoaded(30s);
    co_return store.activeWorkflows();
}
