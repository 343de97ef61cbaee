#include "platform/linux/ProgramWork.h"

#include <QDir>
#include <QHash>

using namespace Qt::StringLiterals;

std::chrono::nanoseconds workOf(qint64 processId)
{
    QHash<qint64, qint64> parents;
    for (const QString& process : QDir(u"/proc"_s).entryList({u"[0-9]*"_s}, QDir::Dirs)) {
        QFile status(u"/proc/%1/stat"_s.arg(process));
        if (!status.open(QFile::ReadOnly))
            continue; // it has just ended
        // The program's name is in parentheses, and may contain any character.
        const QByteArray content = status.readAll();
        parents[process.toLongLong()] = content.sliced(content.lastIndexOf(')') + 1).split(' ').value(2).toLongLong();
    }
    std::chrono::nanoseconds work{};
    for (const qint64 process : parents.keys()) {
        qint64 ancestor = process;
        while (ancestor != 0 && ancestor != processId)
            ancestor = parents.value(ancestor);
        QFile times(u"/proc/%1/schedstat"_s.arg(process));
        if (ancestor == 0 || !times.open(QFile::ReadOnly))
            continue;
        const QList<QByteArray> fields = times.readAll().split(' ');
        work += std::chrono::nanoseconds(fields.value(0).toLongLong() + fields.value(1).toLongLong());
    }
    return work;
}
