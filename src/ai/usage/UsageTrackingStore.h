#pragma once

#include "ai/usage/UsageRecord.h"
#include "storage/SqliteFile.h"

#include <QTimer>

class Settings;

/// Requests summed up.
struct UsageTotals
{
    qint64 requests = 0;
    qint64 tokens = 0;
    double costUSD = 0;
    qint64 unpricedRequests = 0; ///< those whose cost isn't known and not in `costUSD`
};

struct ModelUsage : UsageTotals
{
    QString providerName;
    QString modelName;
    bool isLocal = false;
};

/// What the requests of the last year used, in a database of its own. A failure is logged and never reaches the caller.
class UsageTrackingStore : public QObject
{
    Q_OBJECT

public:
    static UsageTrackingStore& shared();

    UsageTrackingStore(const QString& folder, Settings& settings);

    /// Queues the record for the next turn of the event loop; what can't be written waits for the
    /// next one. Does nothing while the user has usage tracking switched off.
    void record(const UsageRecord& record);

    /// Writes what is still waiting and leaves all records in the database file itself.
    void flush();

    /// Forgets what is older than the same month of last year.
    void prune();

    // Both days count, from midnight to midnight where the user is.
    UsageTotals total(QDate first, QDate last);
    /// The most expensive first; those that cost the same by their number of requests.
    QList<ModelUsage> byModel(QDate first, QDate last);

Q_SIGNALS:
    void changed();

private:
    void writeWaiting();
    bool attempt(const char* purpose, const std::function<void(SqliteDatabase&)>& work);

    SqliteFile m_file;
    Settings& m_settings;
    QList<UsageRecord> m_waiting;
    QTimer m_soon;
};
