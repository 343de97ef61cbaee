/*
 * Takes a snapshot of a process from /proc and compares two of them. `of` reads the memory from
 * the status file of the process, counts the entries of its fd folder, and reads one status file
 * per thread. `wakeUpsSince` then subtracts the counters of an earlier snapshot, matching threads
 * by their id.
 */
#include "ProcessUse.h"

#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {
/// The fields of a `status` file under /proc. Empty if the thread has just ended.
QHash<QByteArray, QByteArray> statusIn(const QString& folder)
{
    QHash<QByteArray, QByteArray> fields;
    QFile file(folder + u"/status"_s);
    if (file.open(QFile::ReadOnly)) {
        for (const QByteArray& line : file.readAll().split('\n'))
            fields[line.left(line.indexOf(':'))] = line.mid(line.indexOf(':') + 1).trimmed();
    }
    return fields;
}

double megabytesIn(const QByteArray& kilobytes)
{
    // The kernel writes "2000 kB" but means KiB, so this gives 2000 * 1024 / 1e6 = 2.048 MB.
    return kilobytes.split(' ').first().toDouble() * 1024 / 1e6;
}
} // namespace

ProcessUse ProcessUse::of(qint64 process)
{
    const QString folder = u"/proc/%1"_s.arg(process);
    const auto status = statusIn(folder);
    if (!status.contains("VmRSS"))
        qFatal("The measured program has ended");
    const auto entries = [&](const QString& name) {
        // Descriptors of sockets and pipes are links without a real target, which QDir lists only
        // with the System flag.
        return QDir(folder + name).entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot);
    };
    ProcessUse use{megabytesIn(status["VmRSS"]), megabytesIn(status["RssAnon"]), entries(u"/fd"_s).size()};
    for (const QString& id : entries(u"/task"_s)) {
        // A thread can end between the listing and this read, and is then left out.
        if (const auto thread = statusIn(folder + u"/task/"_s + id); !thread.isEmpty())
            use.threads[id.toInt()] = {QString::fromUtf8(thread["Name"]),
                                       thread["voluntary_ctxt_switches"].toLongLong()};
    }
    return use;
}

QString ProcessUse::wakeUpsSince(const ProcessUse& earlier) const
{
    qint64 sum = 0;
    QStringList whose;
    for (const auto& [id, thread] : threads.asKeyValueRange()) {
        // A thread that is new since the earlier snapshot is compared with a default Thread, so
        // its whole count is included.
        if (const qint64 count = thread.wakeUps - earlier.threads.value(id).wakeUps; count > 0) {
            sum += count;
            whose << u"%1 %2"_s.arg(thread.name).arg(count);
        }
    }
    return sum == 0 ? u"0"_s : u"%1 (%2)"_s.arg(sum).arg(whose.join(u", "));
}
