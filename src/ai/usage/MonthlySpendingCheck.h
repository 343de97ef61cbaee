#pragma once

#include "base/Task.h"

#include <functional>
#include <QDate>

class Notifier;
class Settings;
class UsageTrackingStore;

/// Notifies the user when the cost of this month's requests reaches the setting `monthlySpendingLimit`, but only once a
/// month.
class MonthlySpendingCheck : public QObject
{
public:
    static MonthlySpendingCheck& shared();

    /// `openDashboard` is called when the user clicks the notification.
    MonthlySpendingCheck(UsageTrackingStore& store, Settings& settings, Notifier& notifier,
                         std::function<void()> openDashboard);

    /// Compares the month's spending with the limit. This also happens automatically after requests.
    Task<> run(QDate today = QDate::currentDate());

private:
    UsageTrackingStore& m_store;
    Settings& m_settings;
    Notifier& m_notifier;
    const std::function<void()> m_openDashboard;
    QString m_lastNotifiedMonth; ///< "2026-01"; also set if the desktop refused to show the notification
    SingleShotTimer m_checkTimer;
};
