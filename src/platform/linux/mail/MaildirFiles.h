#pragma once

#include <optional>
#include <QString>
#include <vector>

/// Whether a folder is a mailbox in this format.
bool isMaildir(const QString& folder);

/// The files of one mailbox, handed out with the newest delivery first. A name begins with the second of its delivery,
/// so only those that are taken cost more than their entry in the directory.
class MaildirFiles
{
public:
    struct File
    {
        qint64 delivered; ///< in seconds since 1970
        bool isNew;       ///< it lies in new/, not in cur/
        std::string name;
        qint64 modified = 0; ///< in nanoseconds; orders the deliveries of one second
    };

    /// Throws an Error when the mailbox can't be read.
    MaildirFiles(const QString& mailbox, bool isOnlyNew);

    /// Nothing after the last.
    std::optional<File> takeNewest();
    /// The path of the file that has this name before its flags.
    std::optional<QString> find(const QString& id) const;

    QString pathOf(const File& file) const;

    // A file is named "1700000000.M1P2.host:2,FS": its id, and its flags.
    static QString idOf(const QString& path) { return path.section(u'/', -1).section(QStringLiteral(":2,"), 0, 0); }
    static QString flagsOf(const QString& path) { return path.section(u'/', -1).section(QStringLiteral(":2,"), 1); }

private:
    void read(bool isNew);
    qint64 modified(const File& file) const;

    const QString m_mailbox;
    std::vector<File> m_heap;
    std::vector<File> m_sameSecond; ///< taken from the heap together; the newest last
};
