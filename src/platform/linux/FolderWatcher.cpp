/*
 * Reports changes in folders through inotify, even if the folders don't exist yet. Events and new
 * lists of folders both lead to `renewWatches`, which sets up the watches from the whole list
 * again. That's how a watch moves down from a parent once the missing folder appears in it.
 */
#include "platform/FolderWatcher.h"

#include "base/Error.h"

#include <QFileInfo>
#include <sys/inotify.h>
#include <unistd.h>

FolderWatcher::FolderWatcher(QStringList folders)
    : m_folders(std::move(folders)), m_descriptor(inotify_init1(IN_NONBLOCK | IN_CLOEXEC))
{
    if (m_descriptor < 0)
        throw Error(qt_error_string(errno));
    renewWatches();
    m_notifier.setSocket(m_descriptor);
    m_notifier.setEnabled(true);
    connect(&m_notifier, &QSocketNotifier::activated, this, [this] {
        char events[4096];
        // Empties the queue, or the notifier would fire again for the rest. The descriptor doesn't
        // block, so `read` fails once nothing is left.
        while (::read(m_descriptor, events, sizeof events) > 0) {
        }
        renewWatches();
        Q_EMIT changed();
    });
}

FolderWatcher::~FolderWatcher()
{
    m_notifier.setEnabled(false);
    ::close(m_descriptor);
}

void FolderWatcher::setFolders(QStringList folders)
{
    m_folders = std::move(folders);
    renewWatches();
}

void FolderWatcher::renewWatches()
{
    const QSet<int> earlier = std::exchange(m_watches, {});
    for (const QString& folder : m_folders)
        watch(folder);
    // For a folder that is already watched, inotify returns the same number as before. So only
    // watches that no folder needs anymore are left in this difference.
    for (const int stale : earlier - m_watches)
        inotify_rm_watch(m_descriptor, stale);
}

/// If the folder doesn't exist, watches the nearest one above it.
void FolderWatcher::watch(const QString& folder)
{
    const auto add = [&] {
        return inotify_add_watch(m_descriptor, QFile::encodeName(folder),
                                 IN_ONLYDIR | IN_CREATE | IN_DELETE | IN_MOVE | IN_DELETE_SELF | IN_MOVE_SELF);
    };
    int number = add();
    // The root is its own parent, which ends the recursion. If only /a exists, watching /a/b/c
    // tries /a/b and then settles on /a.
    if (const QString above = QFileInfo(folder).path(); number < 0 && above != folder) {
        watch(above);
        number = add(); // the folder may have been created just before the watch above it started
    }
    if (number >= 0)
        m_watches << number;
}
