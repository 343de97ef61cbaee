/*
 * Keeps usage records in an SQLite table and adds them up by period and by model. New records
 * first wait in memory; a timer then writes them together and announces the change, so that views
 * can read the new totals. Reading queries the database directly and doesn't see records that are
 * still waiting. All access goes through `attempt`, which turns an `Error` into a log line, so
 * callers get empty results instead of an exception.
 */
#include "ai/usage/UsageTrackingStore.h"

#include "base/AppPaths.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "config/Settings.h"
#include "storage/AgingDate.h"

using namespace Qt::StringLiterals;

namespace {
// `readTotals` reads these four columns by position, and `byModel` adds its own from position 4
// on. For costs, `total` skips NULL and gives 0 if there are no rows, where `sum` would give NULL.
const QString totalColumns = u"count(*), sum(input_tokens + output_tokens), total(cost_usd), sum(cost_usd IS NULL)"_s;
const QString inPeriod = u" FROM usage_records WHERE timestamp >= ? AND timestamp < ?"_s;

const QString tableDefinition = uR"(CREATE TABLE IF NOT EXISTS usage_records (
    id TEXT PRIMARY KEY,
    timestamp REAL NOT NULL,
    provider INTEGER NOT NULL,
    provider_name TEXT NOT NULL,
    model_name TEXT NOT NULL,
    request_type TEXT NOT NULL,
    input_tokens INTEGER NOT NULL,
    output_tokens INTEGER NOT NULL,
    latency_ms REAL NOT NULL,
    cost_usd REAL,
    is_local INTEGER NOT NULL,
    success INTEGER NOT NULL
))"_s;
const QString indexDefinition = u"CREATE INDEX IF NOT EXISTS usage_timestamp ON usage_records (timestamp)"_s;

// Fills the two placeholders of `inPeriod`. The end is the midnight after the last day and is
// itself excluded: 1 to 31 March runs up to 1 April, 0:00, so a request at midnight counts for one
// day only.
QList<SqliteValue> period(QDate first, QDate last)
{
    return {ReferenceDate::seconds(first.startOfDay()), ReferenceDate::seconds(last.addDays(1).startOfDay())};
}

UsageTotals readTotals(const SqliteStatement& row)
{
    return {.requests = row.integer(0),
            .tokens = row.integer(1),
            .costUSD = row.number(2),
            .unpricedRequests = row.integer(3)};
}
} // namespace

UsageTrackingStore& UsageTrackingStore::shared()
{
    static auto* const instance = new UsageTrackingStore(AppPaths::supportDirectory(), Settings::shared());
    return *instance;
}

UsageTrackingStore::UsageTrackingStore(const QString& folder, Settings& settings)
    : m_file(folder + u"/usage-tracking.db"_s, {tableDefinition, indexDefinition}), m_settings(settings)
{
    connect(&m_writeTimer, &QTimer::timeout, this, &UsageTrackingStore::writePending);
}

void UsageTrackingStore::record(const UsageRecord& record)
{
    if (!m_settings.usageTrackingEnabled())
        return;
    // Records that are added before the timer fires are written together. Starting the timer again
    // also replaces the longer wait after a failed attempt.
    m_pendingRecords.append(record);
    m_writeTimer.start(0ms);
}

void UsageTrackingStore::flush()
{
    // Pending records must be written first, or the checkpoint would miss them.
    writePending();
    m_file.checkpoint();
}

void UsageTrackingStore::writePending()
{
    if (m_pendingRecords.isEmpty())
        return;
    // The list of values holds a plain number for the cost, so -1 stands for an unknown one and
    // `nullif` turns it into NULL. A known cost of 0 stays 0.
    constexpr double unknown = -1; // stored as NULL
    const bool wasSaved = attempt("record usage", [&](SqliteDatabase& database) {
        // Ignore duplicates, because an earlier attempt may have saved some of these records.
        const QString insert =
            u"INSERT OR IGNORE INTO usage_records VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, nullif(?, -1), ?, ?)"_s;
        // The statement names no columns, so the values must keep the order of `tableDefinition`.
        for (const UsageRecord& record : m_pendingRecords)
            database.execute(insert,
                             {uuidText(record.id), ReferenceDate::seconds(record.timestamp), qint64(record.provider),
                              record.providerName, record.modelName, record.requestType, qint64(record.inputTokens),
                              qint64(record.outputTokens), record.latencyMs, record.costUSD.value_or(unknown),
                              qint64(record.isLocal), qint64(record.success)});
    });
    if (!wasSaved)
        return m_writeTimer.start(1min); // the disk may have space again
    // Only cleared once everything is saved; after a failure, the records stay for the next
    // attempt. The signal comes last, so that listeners who read the totals at once find the new
    // records.
    m_pendingRecords.clear();
    Q_EMIT changed();
}

void UsageTrackingStore::prune()
{
    attempt("prune usage", [&](SqliteDatabase& database) {
        SqliteStatement newest(database, u"SELECT max(timestamp) FROM usage_records"_s);
        newest.next();
        const QDate today = agingDate(ReferenceDate::date(newest.number(0))).toLocalTime().date();
        // Keeps whole months: on any day in May 2025, records from 1 May 2024 on remain.
        const QDate oldestKept = QDate(today.year() - 1, today.month(), 1);
        database.execute(u"DELETE FROM usage_records WHERE timestamp < ?"_s,
                         {ReferenceDate::seconds(oldestKept.startOfDay())});
    });
}

UsageTotals UsageTrackingStore::total(QDate first, QDate last)
{
    // If reading fails, the caller gets these zeros, the same as for a period without requests.
    UsageTotals totals;
    attempt("read usage", [&](SqliteDatabase& database) {
        SqliteStatement select(database, u"SELECT "_s + totalColumns + inPeriod, period(first, last));
        // A query for sums without GROUP BY gives exactly one row, even if no record matches.
        select.next();
        totals = readTotals(select);
    });
    return totals;
}

QList<ModelUsage> UsageTrackingStore::byModel(QDate first, QDate last)
{
    QList<ModelUsage> models;
    attempt("read usage", [&](SqliteDatabase& database) {
        // Starts with an empty list whenever the work runs, so a repeated run can't list a model
        // twice.
        models.clear();
        SqliteStatement select(database,
                               u"SELECT "_s + totalColumns + u", provider, provider_name, model_name, is_local"_s +
                                   inPeriod +
                                   u" GROUP BY provider, model_name ORDER BY total(cost_usd) DESC, count(*) DESC"_s,
                               period(first, last));
        while (select.next()) {
            // The stored name may be outdated.
            const std::optional<AIProvider> provider = aiProviderFrom(int(select.integer(4)));
            // Falls back to the stored name if the number no longer belongs to a known provider.
            const QString name = provider ? info(*provider).displayName.toString() : select.text(5);
            models.append({readTotals(select), name, select.text(6), select.integer(7) != 0});
        }
    });
    return models;
}

// Runs the work on the database and returns whether it succeeded. `purpose` only appears in the
// log. Exceptions other than `Error` still reach the caller.
bool UsageTrackingStore::attempt(const char* purpose, const std::function<void(SqliteDatabase&)>& work)
{
    try {
        m_file.run(work);
        return true;
    } catch (const Error& error) {
        logLine(u"[Quorin] Failed to %1: %2"_s.arg(QLatin1String(purpose), error.message()));
        return false;
    }
}
