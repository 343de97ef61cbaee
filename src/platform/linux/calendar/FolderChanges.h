#pragma once

#include <QHash>
#include <QString>

/// Tells on request whether the files directly in a folder may have changed, at far less cost than a `stat` of each.
/// Unlike `FolderWatcher` it needs no event loop and wakes nobody.
class FolderChanges
{
public:
    FolderChanges() = default;
    ~FolderChanges();
    Q_DISABLE_COPY_MOVE(FolderChanges)

    /// Since the last call for this folder. True the first time, and whenever the system can't tell. It doesn't see a
    /// file change through a link that lies elsewhere.
    bool mayHaveChanged(const QString& folder);

private:
    int m_descriptor = -1;
    QHash<QString, std::pair<int, qint64>> m_unchanged; ///< by folder: its watch and the time of its last change
};
