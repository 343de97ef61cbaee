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
    /// Gives files that had to make way for these their places again, by the old paths and the present ones. What the
    /// user has put or changed there since stays.
    void putBack(const QMap<QString, QString>& displaced) const;

private:
    void removeUnchanged(const QString& path) const;

    QStringList m_paths;
    QSet<QByteArray> m_digests;
};
