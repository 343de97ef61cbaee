/*
 * Gathers what's known about a meeting, has the model write a briefing and presents it.
 * `prepareBriefingAndPresent` first awaits `prepareBriefing`, which reads the attendees' emails
 * one after another and hands them to `generateBriefing`. Failures to read emails or to get an
 * answer shrink the result instead of ending the work: an attendee's emails are left out, or the
 * data appears without an analysis. The stop token is passed along, and a briefing that's finished
 * after a stop is dropped.
 */
#include "workflows/briefing/MeetingPrepService.h"

#include "actions/ActionCoordinator.h"
#include "actions/mail/EmailActionProvider.h"
#include "ai/CurrentAIService.h"
#include "base/Log.h"
#include "base/text/MarkdownEscapes.h"
#include "chat/window/ChatWindowController.h"
#include "config/Settings.h"
#include "platform/Notifier.h"
#include "workflows/briefing/BriefingText.h"

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxAttendees = 5;
constexpr std::chrono::milliseconds minTimeout = 2min;

// The parameters are copies, because the task can outlive the call that starts it.
Task<> postNotification(QString body, std::stop_source briefingRequested)
{
    try {
        // Copies of a `stop_source` share one state, so a click reaches the token that was passed
        // to `showUnsolicited`. Here, the stop is a signal that the user wants the briefing, not a
        // cancellation.
        const auto openChat = [briefingRequested]() mutable {
            briefingRequested.request_stop();
            ChatWindowController::shared().showWindow();
        };
        co_await Notifier::shared().show(qtTrId("meetingPrep.ready"), body, openChat, Notifier::Sound::standard);
    } catch (const Error& error) {
        // No one awaits this task, so the error ends here. The briefing goes to the chat all the
        // same.
        logLine(u"[Quorin-MeetingPrep] Notification error: "_s + error.message());
    }
}
} // namespace

Task<> MeetingPrepService::prepareBriefingAndPresent(CalendarEvent event, std::stop_token stop)
{
    const QString briefing = co_await prepareBriefing(event, stop);
    // After a stop, the briefing may be just an empty string, so it mustn't be shown.
    if (stop.stop_requested())
        co_return;
    // Show the briefing even if the meeting has already begun, but not once it's over. An event without a duration
    // counts as five minutes long.
    if (std::max(event.end, event.start.addSecs(5 * 60)) < m_now())
        co_return logLine(u"The meeting ended before its briefing was ready"_s);
    // Don't wait for the chat, which may be in use for a while.
    const std::stop_source briefingRequested;
    // Reads the clock again, because writing the briefing may have taken minutes and the
    // announcement says how many are left.
    start(postNotification(BriefingText::announcement(event, m_now()), briefingRequested), "announcing a briefing");
    co_await m_chat.showUnsolicited(BriefingText::question(event), briefing, stop, briefingRequested.get_token());
}

Task<QString> MeetingPrepService::prepareBriefing(CalendarEvent event, std::stop_token stop)
{
    const QStringList attendees = BriefingText::extractAttendeeEmails(event);
    logLine(u"Preparing briefing with %1 attendees"_s.arg(attendees.size()));
    QList<BriefingText::Thread> threads;
    // Only the first five addresses are looked up, which limits the wait before a large meeting.
    // `meetingData` still lists all of them.
    for (const QString& address : attendees.mid(0, maxAttendees)) {
        const QString mails = co_await fetchEmailsForAttendee(address, stop);
        if (stop.stop_requested())
            co_return QString();
        // An empty text can also mean a failure or a policy's block. In each case, the attendee
        // gets no section.
        if (!mails.isEmpty())
            threads.append({address, mails});
    }
    // Measured after the emails have been read, so the model gets the time that's really left. If
    // that's 10 minutes, the limit is 10 minutes. If it's 30 seconds, or if the meeting has begun,
    // the limit is 2 minutes.
    const std::chrono::milliseconds untilStart(m_now().msecsTo(event.start));
    co_return co_await generateBriefing(event, BriefingText::meetingData(event, threads),
                                        std::max(untilStart, minTimeout), stop);
}

Task<QString> MeetingPrepService::fetchEmailsForAttendee(QString address, std::stop_token stop)
{
    const ActionRequest request{.provider = ActionProviderType::email,
                                .actionType = ActionType::read,
                                .parameters = {{u"sender"_s, address}, {u"limit"_s, u"5"_s}, {u"days"_s, u"30"_s}},
                                .reasoning = u"Meeting prep: fetching recent emails from "_s + address};
    // Reading emails doesn't need the rules file.
    EmailActionProvider provider(Mail::inFolder(m_settings.mailFolder()), {});
    try {
        // Asked before anything is read. If the check itself throws an `Error`, the emails stay
        // unread as well.
        if (co_await m_coordinator.forbids(request, {address})) {
            logLine(u"A policy blocks reading an attendee's emails"_s);
            co_return QString();
        }
        // A result without output falls through to the log line at the end, like an error.
        if (const ActionResult result = co_await provider.execute(request, {}, stop); result.output)
            co_return result.markdown();
    } catch (const Error&) { // logged below, like a failed result
    }
    logLine(u"Failed to fetch emails for an attendee"_s);
    co_return QString();
}

Task<QString> MeetingPrepService::generateBriefing(CalendarEvent event, QString meetingData,
                                                   std::chrono::milliseconds limit, std::stop_token stop)
{
    if (!CurrentAIService::shared().isAvailable()) {
        logLine(u"[Quorin-MeetingPrep] No AI service available, returning raw context"_s);
        co_return meetingData;
    }
    // Kept if the reply is empty, and replaced by the kind of error if the service throws one.
    QStringView failure = u"no answer in the reply";
    try {
        const QString reply = co_await CurrentAIService::shared().get()->formatText(
            BriefingText::prompt(event, meetingData),
            {.appName = u"Quorin"_s,
             .appType = TextFormat::rawPrompt,
             .background = Background::knowledge,
             .subjects = {BriefingText::title(event) + u'\n' + event.notes}},
            stop, limit);
        if (!reply.isEmpty())
            co_return reply;
    } catch (const AIServiceError& error) {
        failure = name(error.kind);
    }
    logLine(u"[Quorin-MeetingPrep] AI briefing generation failed: %1"_s.arg(failure));
    // The user still gets the facts and the emails. The title is escaped here because it's
    // inserted separately, while `meetingData` has already escaped its own facts.
    co_return qtTrId("meetingPrep.withoutAnalysis").arg(MarkdownEscapes::text(BriefingText::title(event)), meetingData);
}
