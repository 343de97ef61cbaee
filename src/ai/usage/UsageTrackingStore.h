#pragma once

#include "ai/usage/UsageRecord.h"
#include "base/Task.h"
#include "storage/SqliteFile.h"

class Settings;

/// The totals of several requests.
struct UsageTotals
{
    qint64 requests = 0;
    qint64 tokens = 0;
    double costUSD = 0;
    qint64 unpricedRequests = 0; ///< requests whose cost isn't known, and isn't in `costUSD`
};

struct ModelUsage : UsageTotals
{
    QString providerName;
    QString modelName;
    bool isLocal = false;
};

/// What the requests of the last year used, in a separate database. Failures are logged and never affect the caller.
class UsageTrackingStore : public QObject
{
    Q_OBJECT

public:
    static UsageTrackingStore& shared();

    UsageTrackingStore(const QString& folder, Settings& settings);

    /// Saves the record on the next turn of the event loop. If saving fails, tries again with the next record. Does
    /// nothing if the user has turned off usage tracking.
    void record(const UsageRecord& record);

    /// Saves pending records, and moves all records from the journal into the database file.
    void flush();

    /// Deletes records that are older than the same month last year.
    void prune();

    // Includes both days, from midnight to midnight in local time.
    UsageTotals total(QDate first, QDate last);
    /// Returns the most expensive models first. Models that cost the same are sorted by their number of requests.
    QList<ModelUsage> byModel(QDate first, QDate last);

Q_SIGNALS:
    void changed();

private:
    void writePending();
    bool attempt(const char* purpose, const std::function<void(SqliteDatabase&)>& work);

    SqliteFile m_file;
    Settings& m_settings;
    QList<UsageRecord> m_pendingRecords;
    SingleShotTimer m_writeTimer;
};
