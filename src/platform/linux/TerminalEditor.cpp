#include "platform/TerminalEditor.h"

#include "platform/linux/ProgramWork.h"

#include <QFile>

using namespace Qt::StringLiterals;

bool isTextEditorIn(const Application& terminal)
{
    // Debian's list of the programs that `editor` can start
    QFile list(u"/var/lib/dpkg/alternatives/editor"_s);
    const QList<QByteArray> editors = list.open(QFile::ReadOnly) ? list.readAll().split('\n') : QList<QByteArray>();
    QHash<QByteArray, bool> tabs; // by terminal device
    for (const qint64 process : terminal.processId ? processesOf(terminal.processId).keys() : QList<qint64>()) {
        const QList<QByteArray> status = processStatus(process);
        const bool isInForeground = status.size() > 5 && status[2] == status[5]; // the group that gets the keys
        const QString program = QFile::symLinkTarget(u"/proc/%1/exe"_s.arg(process));
        if (isInForeground)
            tabs[status[4]] |= editors.contains(program.toUtf8());
    }
    return !tabs.isEmpty() && !tabs.values().contains(false);
}
