/*
 * Takes the result of an executed action from a trigger match to a finished workflow. For an
 * email, the data passes through `withMailDetails`, which adds the text and the invitation, and
 * then `withExtractedFields`, where the model fills the gaps. After that, the user approves the
 * data, the engine runs the steps, and `report` shows a notification if needed. `m_outdatedMails`
 * holds the emails that matching should skip; it's filled from the settings at the start and from
 * each list of emails that's checked. An email is saved as handled only after a refusal or a run
 * that got somewhere.
 */
#include "workflows/WorkflowHandOff.h"

#include "actions/ActionCoordinator.h"
#include "actions/mail/EmailActionProvider.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "platform/Calendar.h"
#include "platform/Notifier.h"
#include "workflows/approval/WorkflowApprovalWindowController.h"
#include "workflows/extraction/AIContentExtractor.h"
#include "workflows/WorkflowEngine.h"
#include "workflows/WorkflowStore.h"

#include <algorithm>
#include <QDeadlineTimer>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxBodyLength = 20'000; // in characters; an invitation gets to the point long before that
constexpr auto modelTimeout = 30s;
const QString handledKey = u"handledInvitations"_s;

/// Adds the subject and the sender. Unless the email has been deleted in the meantime, also adds its text and the
/// details that a calendar program included.
Task<TriggerData> withMailDetails(TriggerData data, MailMessage mail, std::shared_ptr<EmailActionProvider> provider)
{
    QString content = u"Subject: %1\nFrom: %2\n"_s.arg(mail.subject, mail.sender.text());
    const QString number = data.value(TriggerKey::messageIndex);
    try {
        // If this throws, `mail` keeps the values from the list, so the subject and the sender are
        // still used below.
        mail = co_await provider->loadFull(mail);
        const QString body = firstCharacters(mail.text, maxBodyLength);
        logLine(u"[Quorin-Workflow] Matched email #%1: fetched full body length=%2"_s.arg(number).arg(body.size()));
        if (!body.isEmpty())
            content += u"Body:\n"_s + body + u'\n';
    } catch (const Error&) {
        logLine(u"[Quorin-Workflow] Matched email #%1: WARNING: could not fetch full body"_s.arg(number));
    }
    data.insert(TriggerKey::content, content);
    if (mail.invitation.isEmpty())
        co_return data;
    if (const auto invitation = co_await Calendar::invitation(mail.invitation)) {
        const CalendarEvent& event = invitation->event;
        // All-day events are written as a local date, such as 2026-12-27, because converting to
        // UTC could move them to another day. Other events become a UTC time, such as
        // 2026-12-27T09:00:00Z.
        const auto isoText = [&event](const QDateTime& time) {
            return event.isAllDay ? time.toLocalTime().date().toString(Qt::ISODate)
                                  : time.toUTC().toString(Qt::ISODate);
        };
        data.insert(TriggerKey::title, event.title.isEmpty() ? mail.subject : event.title);
        data.insert(TriggerKey::dateTime, isoText(event.start));
        // The end of an all-day event is taken as the day after its last one: an event on December
        // 27 ends on the 28th, and is stored as the 27th. `withExtractedFields` also relies on
        // this key to recognize an invitation.
        data.insert(TriggerKey::endDate, isoText(event.isAllDay ? event.end.toLocalTime().addDays(-1) : event.end));
        // May insert an empty text, which `withExtractedFields` treats as missing and lets the
        // model fill.
        data.insert(TriggerKey::location, event.location);
        if (invitation->repeats)
            data.insert(TriggerKey::repeats, u"true"_s);
        if (invitation->isChange)
            data.insert(TriggerKey::isChange, u"true"_s);
    }
    co_return data;
}

/// Returns the IDs of outdated emails: for each event, all emails except the newest, or all of them if the event was
/// canceled.
Task<QSet<QString>> outdatedMails(QList<MailMessage> newestFirst)
{
    QSet<QString> newerEvents;
    QSet<QString> outdated;
    // Depends on the order of the list: an email counts as outdated because of those that were
    // visited before it.
    for (const MailMessage& mail : newestFirst) {
        if (mail.invitation.isEmpty())
            continue;
        const auto invitation = co_await Calendar::invitation(mail.invitation);
        if (!invitation)
            continue;
        // An ID that is just the series and a slash covers the whole series. For the series "a", a
        // newer "a/" outdates "a/1", but a newer "a/1" doesn't outdate "a/".
        const bool hasNewerMail =
            newerEvents.contains(invitation->series + u'/') || newerEvents.contains(invitation->id);
        if (hasNewerMail || invitation->isCancelled || mail.isCancellation)
            outdated << mail.id;
        // Has to follow the check, or each email would find its own ID. Cancellations are added
        // too, so that they outdate the older invitation.
        newerEvents << invitation->id;
    }
    co_return outdated;
}

/// Returns nothing if the model says that the email doesn't propose a meeting. An invitation from a calendar program
/// always counts as a meeting.
Task<std::optional<TriggerData>> withExtractedFields(TriggerData data)
{
    // The trigger's pattern may have found only a host name.
    if (!AIContentExtractor::isWebLink(data.value(TriggerKey::meetingLink)))
        data.remove(TriggerKey::meetingLink);
    const std::optional<ExtractedFields> extractedFields =
        co_await AIContentExtractor::extract(data.value(TriggerKey::content), modelTimeout);
    if (!extractedFields && !data.contains(TriggerKey::endDate)) {
        logLine(u"The model didn't find a meeting"_s);
        co_return std::nullopt;
    }
    for (const auto& [field, value] : extractedFields.value_or(ExtractedFields()).asKeyValueRange()) {
        // Details from the invitation take precedence over the model's. Only missing or empty
        // values are filled.
        if (data.value(TriggerKey::forField(field)).isEmpty())
            data.insert(TriggerKey::forField(field), value);
    }
    logLine(u"[Quorin-Workflow] AI extraction completed before approval. Keys: "_s + TriggerKey::keysForLog(data));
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
    // There is a last result, because the engine adds it before it sets the status to failed. If
    // the user turned the step down, they already know, so only a question that went unanswered is
    // reported.
    if (result.status == ActionStatus::rejected && !result.isUnanswered())
        co_return;
    // The index refers to the sorted steps, not to `workflow.steps`. Sorting again gives the same
    // order, because ties are kept as listed.
    const QString step = workflow.sortedSteps()[run.currentStepIndex].description();
    co_await Notifier::shared().show(qtTrId("workflow.stopped").arg(workflow.name),
                                     qtTrId("workflow.stoppedAt").arg(QString::number(run.currentStepIndex + 1), step) +
                                         u'\n' + result.displayMessage());
}
} // namespace

WorkflowHandOff::WorkflowHandOff(ActionCoordinator& coordinator, WorkflowStore* store)
    : m_coordinator(coordinator), m_store(store)
{
    // Handled emails go into the same set as outdated ones, so the matcher skips both in the same
    // way.
    for (const QString& mail : Settings::shared().file().value<QStringList>(handledKey))
        m_outdatedMails << mail;
}

WorkflowHandOff& WorkflowHandOff::shared()
{
    // Is never deleted, so it stays valid for tasks that are still running when the program ends.
    static auto* const instance = new WorkflowHandOff(ActionCoordinator::shared());
    return *instance;
}

Task<> WorkflowHandOff::checkWorkflowTriggers(ActionRequest request, ActionResult result)
{
    if (result.status != ActionStatus::executed || !result.output)
        co_return;
    co_await sleepFor(0ms); // let the caller show the action's result first

    const QList<WorkflowDefinition> workflows = co_await activeWorkflows();
    // Is null if the action's provider doesn't handle email. The match's own data is then used
    // without loading anything.
    const auto mails = std::dynamic_pointer_cast<EmailActionProvider>(m_coordinator.providers.value(request.provider));
    // Adds to the earlier IDs instead of replacing them, so an invitation stays outdated even if a
    // later list no longer contains the email that canceled it.
    m_outdatedMails.unite(co_await outdatedMails(result.lists.mails.value_or(QList<MailMessage>())));
    std::optional<WorkflowMatch> match;
    std::optional<TriggerData> triggerData;
    // Goes on to the next match when the model finds no meeting in an email. The loop moves
    // forward only because the matcher doesn't return the same email twice.
    while (!triggerData) {
        match = m_matcher.checkTriggers(workflows, request, result, m_outdatedMails);
        if (!match)
            co_return;
        triggerData = co_await withExtractedFields(
            match->mail && mails ? co_await withMailDetails(match->data, *match->mail, mails) : match->data);
        if (!triggerData && !match->mail) // only emails are remembered, so anything else would match again
            co_return;
    }

    // Starts before the question is shown and lasts as long. If it has expired when no data comes
    // back, nobody answered; if time is left, the user said no.
    const QDeadlineTimer deadline(ActionCoordinator::defaultApprovalTimeout, Qt::PreciseTimer);
    const auto approvedData = co_await WorkflowApprovalWindowController::present(
        match->workflow, *triggerData, ActionCoordinator::defaultApprovalTimeout);
    if (!approvedData) {
        // Has to come before the deadline is checked: when Quorin quits, the question also closes
        // early, and would be mistaken for a refusal and saved.
        if (m_isEnding)
            co_return;
        if (!deadline.hasExpired())
            rememberHandled(match->mail);
        logLine(u"[Quorin-Workflow] Workflow '%1' rejected by user"_s.arg(match->workflow.name));
        co_return;
    }
    const WorkflowExecution run =
        co_await WorkflowEngine::execute(match->workflow, *approvedData, result.lists, &m_coordinator);
    // If the first step fails, nothing has been carried out, so the email may be offered again.
    // From index 1 on, at least one step has succeeded, and another run would repeat it.
    if (run.status != WorkflowExecutionStatus::failed || run.currentStepIndex > 0)
        rememberHandled(match->mail);
    // Comes after saving, so a delay in showing the notification can't keep the email from being
    // remembered.
    co_await report(match->workflow, run);
}

void WorkflowHandOff::rememberHandled(const std::optional<MailMessage>& mail)
{
    constexpr qsizetype maxHandled = 200; // lists only show the newest emails
    if (!mail)
        return;
    SettingsFile& settings = Settings::shared().file();
    const QStringList handledMails = settings.value<QStringList>(handledKey) << mail->id;
    // New IDs are at the end, so the oldest are dropped: 201 become the last 200. The minimum is
    // needed because `last` must not be asked for more than the list has.
    settings.setValue(handledKey, handledMails.last(std::min(handledMails.size(), maxHandled)));
}

Task<QList<WorkflowDefinition>> WorkflowHandOff::activeWorkflows()
{
    WorkflowStore& store = m_store ? *m_store : WorkflowStore::shared();
    // The list must not be read before this, as the store may still be loading.
    co_await store.whenLoaded(30s);
    QList<WorkflowDefinition> workflows = store.activeWorkflows();
    workflows.removeIf([this](const WorkflowDefinition& workflow) {
        const auto isTurnedOff = [this](ActionProviderType service) {
            return !m_coordinator.providers.contains(service);
        };
        // One unavailable service rules out the whole workflow, so it can't stop halfway for that
        // reason. A workflow without steps is kept.
        return std::ranges::any_of(workflow.steps, isTurnedOff, &WorkflowStepDefinition::provider);
    });
    co_return workflows;
}
