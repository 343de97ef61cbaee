#include "platform/linux/calendar/FolderChanges.h"

#include <QFile>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

FolderChanges::~FolderChanges()
{
    if (m_descriptor >= 0)
        ::close(m_descriptor);
}

bool FolderChanges::mayHaveChanged(const QString& folder)
{
    if (m_descriptor < 0)
        m_descriptor = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    // Any event counts as a change in all folders. Changes are rare, and this way, an overflow of the queue needs no
    // special handling.
    for (char events[4096]; ::read(m_descriptor, events, sizeof events) > 0;)
        m_lastStates.clear();

    const QByteArray path = QFile::encodeName(folder);
    const int watch = inotify_add_watch(m_descriptor, path, IN_MODIFY | IN_ATTRIB | IN_CREATE | IN_DELETE | IN_MOVE);
    // If another computer has replaced a file, there's no event, but the folder's own time changes.
    struct stat status = {};
    ::stat(path, &status);
    const std::pair<int, qint64> state{watch, status.st_ctim.tv_sec * 1'000'000'000 + status.st_ctim.tv_nsec};
    return std::exchange(m_lastStates[folder], state) != state || watch < 0;
}
