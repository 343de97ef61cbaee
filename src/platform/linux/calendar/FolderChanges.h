#pragma once

#include <QHash>
#include <QString>

/// Checks whether the files directly in a folder may have changed, which is much faster than calling `stat` for each.
/// Unlike `FolderWatcher`, it doesn't need an event loop, and never wakes the program.
class FolderChanges
{
public:
    FolderChanges() = default;
    ~FolderChanges();
    Q_DISABLE_COPY_MOVE(FolderChanges)

    /// Whether something may have changed since the last call for this folder. Also true the first time, and whenever
    /// the system doesn't know. If a link points to a file in another folder, changes to that file aren't noticed.
    bool mayHaveChanged(const QString& folder);

private:
    int m_descriptor = -1;
    QHash<QString, std::pair<int, qint64>> m_lastStates; ///< by folder: its inotify watch, and when it last changed
};
