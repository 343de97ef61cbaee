/*
 * Appends text blocks to one log file per day, on a worker thread so that callers don't wait for
 * the disk. logPrompt() formats a prompt and hands it to append(), which fixes the path and the
 * bytes before it queues the write. The pool's single thread keeps the order, and flush() relies
 * on it.
 */
#include "config/CloudAuditLogger.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"

#include <QDateTime>
#include <QDir>
#include <QSysInfo>

using namespace Qt::StringLiterals;

namespace {
/// Distinguishes the files of different computers. Only root may read the serial number, so this uses the machine ID.
QByteArray identity()
{
    return "Machine " + QSysInfo::machineHostName().toUtf8() + ", id " + QSysInfo::machineUniqueId() + "\n\n";
}

void appendTo(const QString& path, QByteArray block)
{
    QFile file(path);
    // A file that doesn't exist also has size 0, so the identity becomes the first block of each
    // new file.
    if (file.size() == 0)
        block.prepend(identity());
    QDir().mkpath(QFileInfo(path).path());
    // Written data may still be in QFile's buffer, so a full disk may not show before the flush.
    if (!file.open(QFile::Append, ownerOnly) || file.write(block) != block.size() || !file.flush())
        logLine(u"Failed to write the audit log %1: %2"_s.arg(path, file.errorString()));
}
} // namespace

CloudAuditLogger& CloudAuditLogger::shared()
{
    static auto* const instance = [] {
        const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
        return new CloudAuditLogger(AppPaths::supportDirectory() + u"/audit"_s, rules && rules->cloudAuditLog);
    }();
    return *instance;
}

CloudAuditLogger::CloudAuditLogger(QString folder, bool isEnabled) : m_folder(std::move(folder)), m_isEnabled(isEnabled)
{
    m_writer.setMaxThreadCount(1);
}

void CloudAuditLogger::append(QString block)
{
    if (!m_isEnabled)
        return;
    // The day is that of the call, even if the write happens after midnight.
    const QString path = u"%1/%2.log"_s.arg(m_folder, QDate::currentDate().toString(Qt::ISODate));
    m_writer.start([path, bytes = (block.trimmed() + u"\n\n"_s).toUtf8()] { appendTo(path, bytes); });
}

void CloudAuditLogger::logPrompt(AIProvider provider, const QString& model, const QString& prompt)
{
    if (!m_isEnabled)
        return;
    const QDateTime now = QDateTime::currentDateTime();
    // Indented, so that a prompt can't contain a fake block.
    const QString indented = QString(prompt).replace(u"\n"_s, u"\n    "_s);
    // Passing all values in one call matters: a "%1" inside the prompt isn't replaced then, as it
    // would be with chained calls.
    append(u"[%1] Prompt to %2, model %3\n    %4"_s.arg(now.toOffsetFromUtc(now.offsetFromUtc()).toString(Qt::ISODate),
                                                        info(provider).displayName, model, indented));
}

Task<> CloudAuditLogger::flush()
{
    // The empty job is queued behind the earlier blocks, so it finishes after they have been
    // written.
    return onWorker([] {}, m_writer);
}
