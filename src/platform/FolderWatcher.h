#pragma once

#include <QSet>
#include <QSocketNotifier>

/// Reports when something is added to certain folders or removed from them. Unlike QFileSystemWatcher, it watches
/// paths: a folder doesn't have to exist yet, and can be removed, moved away, and created again.
class FolderWatcher : public QObject
{
    Q_OBJECT

public:
    /// Throws an Error if the system allows no more watches.
    explicit FolderWatcher(QStringList folders);
    ~FolderWatcher() override;

    /// Watches these folders from now on, instead of the earlier ones.
    void setFolders(QStringList folders);

Q_SIGNALS:
    /// May be sent even if nothing has changed.
    void changed();

private:
    void renewWatches();
    void watch(const QString& folder);

    QStringList m_folders;
    const int m_descriptor;
    QSocketNotifier m_notifier{QSocketNotifier::Read};
    QSet<int> m_watches;
};
