#pragma once

#include <QMap>
#include <QSet>
#include <QStringList>

/// The files that an attempt has made, so that the next one can clear them away.
class CreatedFiles
{
public:
    /// A file that was written just now, by its full path.
    void track(const QString& path);
    /// A content that the attempt gave one of them later, as a repair does.
    void trackContent(const QByteArray& content);
    /// Deletes those that still hold what the attempt wrote, and forgets all.
    void removeUnchanged();
    /// Has files that made way for these change names with them, by their old paths and the present ones.
    void putBack(const QMap<QString, QString>& displaced);

private:
    QStringList m_paths;
    QSet<QByteArray> m_digests;
};
