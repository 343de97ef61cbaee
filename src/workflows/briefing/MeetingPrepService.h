#pragma once

#include "base/Task.h"
#include "platform/CalendarEvent.h"
#include "workflows/scheduler/WallClock.h"

class ActionCoordinator;
class ChatController;
class Settings;

/// Prepares the briefing for a meeting from its event and the attendees' emails. Users who turn on briefings agree to
/// this, so reading the emails doesn't ask for approval and isn't in the audit log. Only a policy can block it.
class MeetingPrepService
{
public:
    MeetingPrepService(const Settings& settings, ActionCoordinator& coordinator, ChatController& chat, WallClock now)
        : m_settings(settings), m_coordinator(coordinator), m_chat(chat), m_now(std::move(now))
    {
    }

    /// Shows the briefing in the chat and announces it, unless the meeting has ended in the meantime. Never fails.
    /// Does nothing once `stop` is triggered.
    Task<> prepareBriefingAndPresent(CalendarEvent event, std::stop_token stop);

    /// Returns the model's briefing, or the data itself if the model is missing, fails, or takes too long.
    static Task<QString> generateBriefing(CalendarEvent event, QString meetingData, std::chrono::milliseconds limit,
                                          std::stop_token stop);

private:
    Task<QString> prepareBriefing(CalendarEvent event, std::stop_token stop);
    /// Returns an empty string if the emails can't be read, or if a policy blocks reading them.
    Task<QString> fetchEmailsForAttendee(QString address, std::stop_token stop);

    const Settings& m_settings;
    ActionCoordinator& m_coordinator;
    ChatController& m_chat;
    const WallClock m_now;
};
