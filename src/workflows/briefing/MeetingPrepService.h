#pragma once

#include "base/Task.h"
#include "platform/CalendarEvent.h"
#include "workflows/scheduler/WallClock.h"

class ActionCoordinator;
class ChatController;
class Settings;

/// Makes the briefing for a meeting from its event and its attendees' mails. The switch is the user's consent, so these
/// reads are no proposals: they ask nothing and leave no audit row. Only a policy that blocks them holds.
class MeetingPrepService
{
public:
    MeetingPrepService(const Settings& settings, ActionCoordinator& coordinator, ChatController& chat, WallClock now)
        : m_settings(settings), m_coordinator(coordinator), m_chat(chat), m_now(std::move(now))
    {
    }

    /// Shows the briefing in the chat and announces it, unless the meeting has ended meanwhile. Never fails; after a
    /// stop it touches nothing.
    Task<> prepareBriefingAndPresent(CalendarEvent event, std::stop_token stop);

    /// What the model makes of the data within the time limit, or else the data itself.
    static Task<QString> generateBriefing(CalendarEvent event, QString meetingData, std::chrono::milliseconds limit,
                                          std::stop_token stop);

private:
    Task<QString> prepareBriefing(CalendarEvent event, std::stop_token stop);
    /// Empty when they may not or can't be read.
    Task<QString> fetchEmailsForAttendee(QString address, std::stop_token stop);

    const Settings& m_settings;
    ActionCoordinator& m_coordinator;
    ChatController& m_chat;
    const WallClock m_now;
};
