#pragma once

#include "base/OneAtATime.h"

#include <QDeadlineTimer>
#include <QJsonArray>
#include <QUuid>

/// The last 1000 requests of known devices, registrations included, in a JSON file that is written at most every five
/// seconds.
class CompanionAuditLog
{
public:
    static CompanionAuditLog& shared();

    explicit CompanionAuditLog(QString path) : m_path(std::move(path)) {}

    /// Returns at once. `endpoint` is method and path: "GET /ext/info".
    void record(std::optional<QUuid> deviceId, const QString& endpoint, int statusCode, qint64 byteCount);

    /// Writes the entries that still wait. After a failure, which is logged, they go on waiting.
    Task<> flush();

private:
    const QString m_path;
    QJsonArray m_waiting;
    QDeadlineTimer m_nextWrite;
    OneAtATime m_turns;
};
