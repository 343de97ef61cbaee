/*
 * Turns changes in the usage store into at most one notification a month. A change starts the
 * timer, the timer starts run(), and run() compares the costs since the first of the month with
 * the limit. The month of the last notice is kept in memory and in the settings file, so it
 * survives a restart.
 */
#include "ai/usage/MonthlySpendingCheck.h"

#include "ai/usage/UsageDashboardWindowController.h"
#include "ai/usage/UsageText.h"
#include "ai/usage/UsageTrackingStore.h"
#include "config/Settings.h"
#include "platform/Notifier.h"

using namespace Qt::StringLiterals;

namespace {
const QString lastNotifiedMonthKey = u"monthlySpendingLastNotice"_s;
} // namespace

MonthlySpendingCheck& MonthlySpendingCheck::shared()
{
    static auto* const instance =
        new MonthlySpendingCheck(UsageTrackingStore::shared(), Settings::shared(), Notifier::shared(),
                                 [] { UsageDashboardWindowController::shared().showWindow(); });
    return *instance;
}

MonthlySpendingCheck::MonthlySpendingCheck(UsageTrackingStore& store, Settings& settings, Notifier& notifier,
                                           std::function<void()> openDashboard)
    : m_store(store), m_settings(settings), m_notifier(notifier), m_openDashboard(std::move(openDashboard)),
      m_lastNotifiedMonth(settings.file().value<QString>(lastNotifiedMonthKey))
{
    // Checks at most once a second, because some tasks send many requests in a row.
    m_checkTimer.setInterval(1s);
    connect(&m_checkTimer, &QTimer::timeout, this, [this] { start(run(), "checking the month's spending"); });
    connect(&store, &UsageTrackingStore::changed, this, [this] {
        // A running timer isn't started again, so a steady stream of requests can't keep
        // postponing the check.
        if (!m_checkTimer.isActive())
            m_checkTimer.start();
    });
}

Task<> MonthlySpendingCheck::run(QDate today)
{
    const QString month = today.toString(u"yyyy-MM"_s);
    const double limit = m_settings.monthlySpendingLimit();
    // A limit of zero or less turns the check off. Without a notifier the month isn't marked, so a
    // later run can still notify.
    if (limit <= 0 || month == m_lastNotifiedMonth || !m_notifier.isAvailable())
        co_return;
    const double spent = m_store.total(QDate(today.year(), today.month(), 1), today).costUSD;
    if (spent < limit)
        co_return;
    // Must be set before the co_await: a run that starts while the notification is pending then
    // returns early. The file is written only after show() has finished.
    m_lastNotifiedMonth = month;
    co_await m_notifier.show(qtTrId("usage.spendingTitle"),
                             qtTrId("usage.spendingBody").arg(UsageText::money(spent), UsageText::money(limit)),
                             m_openDashboard);
    m_settings.file().setValue(lastNotifiedMonthKey, month);
}
