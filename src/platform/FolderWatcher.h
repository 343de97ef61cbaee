#pragma once

#include <QSet>
#include <QSocketNotifier>

/// Tells when entries come to or leave some folders. Unlike QFileSystemWatcher it goes by their paths: a folder need
/// not exist yet, and may be removed, moved away and made again.
class FolderWatcher : public QObject
{
    Q_OBJECT

public:
    /// Throws an Error when the system has no watch left.
    explicit FolderWatcher(QStringList folders);
    ~FolderWatcher() override;

    /// Watches these from now on, in place of the earlier ones.
    void setFolders(QStringList folders);

Q_SIGNALS:
    /// May come without a change in any of the folders.
    void changed();

private:
    void renewWatches();
    void watch(const QString& folder);

    QStringList m_folders;
    const int m_descriptor;
    QSocketNotifier m_notifier{QSocketNotifier::Read};
    QSet<int> m_watches;
};
