#include "platform/TerminalPrograms.h"

#include "platform/linux/ProgramWork.h"

#include <algorithm>
#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {
QList<QByteArray> linesOf(const QString& path)
{
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll().split('\n') : QList<QByteArray>();
}

/// Whether each of the terminal's tabs has a program like this in its foreground.
bool isOnly(const auto& isWanted, const Application& terminal)
{
    QHash<QByteArray, bool> tabs; // by terminal device
    for (const qint64 process : terminal.processId ? processesOf(terminal.processId).keys() : QList<qint64>()) {
        const QList<QByteArray> status = processStatus(process);
        const bool isInForeground = status.size() > 5 && status[2] == status[5]; // the group that gets the keys
        if (isInForeground)
            tabs[status[4]] |= isWanted(process);
    }
    return !tabs.isEmpty() && !tabs.values().contains(false);
}

/// Desktop entries and packages don't say which of a terminal's programs are for messages, but their connections do.
bool hasMessageServer(qint64 process)
{
    constexpr QByteArrayView ports[] = {":1466", ":1A0B", ":1A29"}; // XMPP, and IRC without and with encryption
    enum Column { remoteAddress = 2, socket = 9 };
    const QString folder = u"/proc/%1/"_s.arg(process);
    QStringList files;
    for (const QFileInfo& file : QDir(folder + u"fd"_s).entryInfoList(QDir::Files | QDir::System))
        files << file.symLinkTarget().section(u'/', -1);
    return std::ranges::any_of(linesOf(folder + u"net/tcp"_s) + linesOf(folder + u"net/tcp6"_s), [&](const auto& line) {
        const QList<QByteArray> connection = line.simplified().split(' ');
        return std::ranges::any_of(ports, [&](auto port) { return connection.value(remoteAddress).endsWith(port); }) &&
               files.contains(u"socket:[%1]"_s.arg(QString::fromLatin1(connection.value(socket))));
    });
}
} // namespace

bool isTextEditorIn(const Application& terminal)
{
    // Debian's list of the programs that `editor` can start
    const QList<QByteArray> editors = linesOf(u"/var/lib/dpkg/alternatives/editor"_s);
    return isOnly(
        [&](qint64 process) { return editors.contains(QFile::symLinkTarget(u"/proc/%1/exe"_s.arg(process)).toUtf8()); },
        terminal);
}

bool isMessagingAppIn(const Application& terminal)
{
    return isOnly(hasMessageServer, terminal);
}
