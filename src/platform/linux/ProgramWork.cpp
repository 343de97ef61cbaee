#include "platform/linux/ProgramWork.h"

#include <algorithm>
#include <linux/netlink.h>
#include <linux/rtnetlink.h>
#include <linux/sock_diag.h>
#include <linux/unix_diag.h>
#include <netinet/tcp.h>
#include <QDir>
#include <QHash>
#include <QMimeDatabase>
#include <QScopeGuard>
#include <QSet>
#include <sys/socket.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// The local sockets with messages that nobody has read yet, by the names that they have in `/proc`.
std::optional<QSet<QString>> unreadSockets()
{
    const int kernel = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    const auto atEnd = qScopeGuard([kernel] { close(kernel); });
    struct
    {
        nlmsghdr head;
        unix_diag_req asked;
    } request{};
    request.head = {
        .nlmsg_len = sizeof(request), .nlmsg_type = SOCK_DIAG_BY_FAMILY, .nlmsg_flags = NLM_F_REQUEST | NLM_F_DUMP};
    request.asked = {.sdiag_family = AF_UNIX, .udiag_states = 1 << TCP_ESTABLISHED, .udiag_show = UDIAG_SHOW_RQLEN};
    if (send(kernel, &request, sizeof(request), 0) != sizeof(request))
        return std::nullopt;
    QSet<QString> unread;
    alignas(nlmsghdr) std::array<char, 32768> buffer{};
    for (;;) {
        ssize_t left = recv(kernel, buffer.data(), buffer.size(), 0);
        if (left <= 0)
            return std::nullopt;
        for (auto* reply = reinterpret_cast<nlmsghdr*>(buffer.data()); NLMSG_OK(reply, left);
             reply = NLMSG_NEXT(reply, left)) {
            if (reply->nlmsg_type == NLMSG_DONE)
                return unread;
            if (reply->nlmsg_type != SOCK_DIAG_BY_FAMILY)
                return std::nullopt;
            auto* const socket = static_cast<unix_diag_msg*>(NLMSG_DATA(reply));
            auto length = NLMSG_PAYLOAD(reply, sizeof(*socket));
            for (auto* detail = reinterpret_cast<rtattr*>(socket + 1); RTA_OK(detail, length);
                 detail = RTA_NEXT(detail, length)) {
                if (detail->rta_type == UNIX_DIAG_RQLEN &&
                    static_cast<unix_diag_rqlen*>(RTA_DATA(detail))->udiag_rqueue > 0)
                    unread.insert(u"socket:[%1]"_s.arg(socket->udiag_ino));
            }
        }
    }
}
} // namespace

QList<QByteArray> processStatus(qint64 processId)
{
    QFile status(u"/proc/%1/stat"_s.arg(processId));
    const QByteArray content = status.open(QFile::ReadOnly) ? status.readAll() : QByteArray();
    // The program's name is in parentheses, and may contain any character.
    return content.isEmpty() ? QList<QByteArray>() : content.sliced(content.lastIndexOf(')') + 2).split(' ');
}

QString scriptOf(qint64 processId)
{
    QFile arguments(u"/proc/%1/cmdline"_s.arg(processId));
    QList<QByteArray> words = arguments.open(QFile::ReadOnly) ? arguments.readAll().split('\0') : QList<QByteArray>();
    words.removeIf([](const QByteArray& word) { return word.startsWith('-'); }); // as in "python3 -s /usr/bin/chat"
    const QString first = QFile::decodeName(words.value(1)).section(u':', 0, 0); // Java programs may have a list
    const QFileInfo script(QDir(u"/proc/%1/cwd"_s.arg(processId)), first);
    const auto isProgram = [](const QFileInfo& file) {
        const QMimeType type = QMimeDatabase().mimeTypeForFile(file, QMimeDatabase::MatchExtension); // doesn't open it
        return type.inherits(u"application/x-executable"_s) || type.inherits(u"application/x-java-archive"_s);
    };
    return script.isFile() && (script.isExecutable() || isProgram(script)) ? script.filePath() : QString();
}

QHash<qint64, char> processesOf(qint64 processId)
{
    QHash<qint64, std::pair<qint64, char>> all; // parents and states
    for (const QString& process : QDir(u"/proc"_s).entryList({u"[0-9]*"_s}, QDir::Dirs)) {
        const QList<QByteArray> status = processStatus(process.toLongLong());
        if (!status.isEmpty())
            all[process.toLongLong()] = {status.value(1).toLongLong(), status.first().front()};
    }
    QHash<qint64, char> found;
    for (const auto& [process, status] : all.asKeyValueRange()) {
        qint64 ancestor = process;
        while (ancestor != 0 && ancestor != processId)
            ancestor = all.value(ancestor).first;
        if (ancestor != 0)
            found[process] = status.second;
    }
    return found;
}

std::chrono::nanoseconds workOf(qint64 processId)
{
    std::chrono::nanoseconds work{};
    for (const qint64 process : processesOf(processId).keys()) {
        QFile times(u"/proc/%1/schedstat"_s.arg(process));
        if (!times.open(QFile::ReadOnly))
            continue;
        const QList<QByteArray> fields = times.readAll().split(' ');
        work += std::chrono::nanoseconds(fields.value(0).toLongLong() + fields.value(1).toLongLong());
    }
    return work;
}

std::optional<bool> isHeldUp(qint64 processId)
{
    const std::optional<QSet<QString>> unread = unreadSockets();
    if (!unread)
        return std::nullopt;
    return std::ranges::any_of(processesOf(processId).asKeyValueRange(), [&](const auto& process) {
        const QDir files(u"/proc/%1/fd"_s.arg(process.first));
        return process.second == 'D' || // it waits for a disk
               (!unread->isEmpty() &&
                std::ranges::any_of(files.entryInfoList(QDir::Files | QDir::System), [&](const QFileInfo& file) {
                    return unread->contains(file.symLinkTarget().section(u'/', -1));
                }));
    });
}
