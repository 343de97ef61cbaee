#pragma once

#include <QMap>
#include <QSet>
#include <QStringList>

/// Remembers the files that an attempt has created, so that the next attempt can delete them.
class CreatedFiles
{
public:
    /// Adds a file that has just been written. Takes its full path.
    void track(const QString& path);
    /// Adds content that the attempt has written to one of its files later, for example to repair it.
    void trackContent(const QByteArray& content);
    /// Deletes the files that nobody has edited since, and forgets all of them.
    void removeUnchanged();
    /// Restores the names of the user's files that were renamed to make room for new ones. Takes each original path
    /// with the current one.
    void putBack(const QMap<QString, QString>& renamedFiles);

private:
    QStringList m_paths;
    QSet<QByteArray> m_digests;
};
