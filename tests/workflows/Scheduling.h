#pragma once

#include "chat/ChatController.h"
#include "support/Installed.h"
#include "support/ScriptedNotifier.h"
#include "workflows/Office.h"
#include "workflows/scheduler/AutomationScheduler.h"

#include <gmock/gmock.h>

/// An `Office` with a running scheduler. Only the test moves its clock, which begins on a Wednesday at 9:00.
struct Scheduling : testing::Test, Office
{
    static inline ScriptedNotifier* notifier = nullptr;
    const QDateTime morning{QDate(2031, 1, 15), QTime(9, 0)};
    QDateTime now = morning;
    Settings settings{folder.filePath(QStringLiteral("settings.json")), keychain};
    ChatHistoryStore history{folder.path(), keychain};
    ChatController chat{history};
    AutomationScheduler scheduler{settings, coordinator, chat, [this] { return now; }};

    static void SetUpTestSuite() { notifier = install<Notifier, ScriptedNotifier>(); }

    Scheduling()
    {
        *notifier = {};
        settings.mailFolder.set(mail.inbox());
        settings.calendarFolder.set(calendarFolder);
        settings.automationEnabled.set(true);
        scheduler.followSettings();
    }

    QTimer& timer() const { return *scheduler.findChild<QTimer*>(); }

    /// Sets the clock to this many minutes after 9:00, and runs the scheduler, because its own timer would race with
    /// the test.
    Task<> beginAt(int minutes)
    {
        now = morning.addSecs(minutes * 60);
        return scheduler.catchUp();
    }
    void at(int minutes) { await(beginAt(minutes)); }

private:
    const QSignalBlocker m_silentTimer{timer()};
};
