#pragma once

#include "base/OneAtATime.h"

#include <QDeadlineTimer>
#include <QJsonArray>
#include <QUuid>

/// Logs the last 1000 requests from known devices, including their registration, in a JSON file. Writes the file at
/// most once every five seconds.
class CompanionAuditLog
{
public:
    static CompanionAuditLog& shared();

    explicit CompanionAuditLog(QString path) : m_path(std::move(path)) {}

    /// Adds a request, and writes the file in the background. `endpoint` is the method and the path: "GET /ext/info".
    void record(std::optional<QUuid> deviceId, const QString& endpoint, int statusCode, qint64 byteCount);

    /// Writes pending entries. If writing fails, the error is logged, and the entries stay pending.
    Task<> flush();

private:
    const QString m_path;
    QJsonArray m_pendingEntries;
    QDeadlineTimer m_nextWrite;
    OneAtATime m_turns;
};
