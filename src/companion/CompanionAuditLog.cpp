/*
 * Collects requests in memory and merges them into a JSON file on a worker. record() adds an entry
 * and starts flush() when the last write it started is at least five seconds old. Both the pending
 * list and the file are cut to the newest entries.
 */
#include "companion/CompanionAuditLog.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "companion/CompanionFolder.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype maxEntries = 1000;

QJsonArray newestOf(QJsonArray entries, const QJsonArray& later)
{
    for (const QJsonValue& entry : later)
        entries.append(entry);
    // The oldest entries are in front: 1000 entries plus 2 later ones lose the first 2.
    while (entries.size() > maxEntries)
        entries.removeFirst();
    return entries;
}

QJsonArray storedEntries(const QString& path)
{
    // A missing file counts as an empty array. Text that doesn't parse, or isn't an array, is set
    // aside, and the log starts again.
    try {
        if (const QJsonValue stored = Json::parse(readFileIfPresent(path).value_or("[]")); stored.isArray())
            return stored.toArray();
    } catch (const JsonError&) {
        // treated like a damaged file
    }
    setAside(path);
    return {};
}

} // namespace

CompanionAuditLog& CompanionAuditLog::shared()
{
    static auto* const instance = new CompanionAuditLog(companionFolder() + u"/audit.json"_s);
    return *instance;
}

void CompanionAuditLog::record(std::optional<QUuid> deviceId, const QString& endpoint, int statusCode, qint64 byteCount)
{
    QJsonObject entry{{u"timestamp"_s, ReferenceDate::seconds(QDateTime::currentDateTimeUtc())},
                      {u"endpoint"_s, endpoint},
                      {u"statusCode"_s, statusCode},
                      {u"byteCount"_s, byteCount}};
    if (deviceId)
        entry.insert(u"deviceId", uuidText(*deviceId));
    m_pendingEntries = newestOf(std::move(m_pendingEntries), {entry});
    // A new timer has already expired, so the first request is written at once. With requests at
    // 0, 2 and 6 seconds, the second waits and is written with the third.
    if (m_nextWrite.hasExpired()) {
        m_nextWrite.setRemainingTime(5s);
        start(flush(), "writing the companion's audit log");
    }
}

Task<> CompanionAuditLog::flush()
{
    // Flushes take turns, because two overlapping ones could read the same file and overwrite each
    // other's entries.
    const auto turn = co_await m_turns.turn();
    const QJsonArray entries = std::exchange(m_pendingEntries, {});
    if (entries.isEmpty())
        co_return;
    try {
        co_await onWorker(
            [path = m_path, entries] { writeFile(path, Json::compact(newestOf(storedEntries(path), entries))); });
    } catch (const FileError& error) {
        logLine(u"Audit log: persist failed: "_s + error.message());
        // Requests may have been recorded during the write. They are newer, so the failed entries
        // go in front of them.
        m_pendingEntries = newestOf(entries, m_pendingEntries);
    }
}
