#pragma once

#include <functional>
#include <optional>
#include <QFile>
#include <vector>

/// Whether a folder is a Maildir mailbox.
bool isMaildir(const QString& folder);

/// Returns the files of a mailbox, newest delivery first. File names start with the second of the delivery, so files
/// that aren't needed are never opened.
class MaildirFiles
{
public:
    struct File
    {
        qint64 deliveryTime; ///< in seconds since 1970
        bool isNew;          ///< it's in new/, not in cur/
        std::string name;
        qint64 modificationTime = 0; ///< in nanoseconds; sorts deliveries within the same second
    };

    /// Throws an Error if the mailbox can't be read.
    MaildirFiles(const QString& mailbox, bool isOnlyNew);

    /// Skips files that are ruled out, and returns nothing after the last one. Many files can have the same date of
    /// delivery, so this may check some that are older than the one it returns.
    std::optional<File> takeNewest(const std::function<bool(const File&)>& isRuledOut = {});
    /// The path of the file whose name starts with this id, whatever its flags are.
    std::optional<QString> find(const QString& id) const;

    /// The path as the file system has it.
    QByteArray bytePathOf(const File& file) const;
    QString pathOf(const File& file) const { return QFile::decodeName(bytePathOf(file)); }

    // A file is named "1700000000.M1P2.host:2,FS": its id and its flags.
    static QString idOf(const QString& path) { return path.section(u'/', -1).section(QStringLiteral(":2,"), 0, 0); }
    static QString flagsOf(const QString& path) { return path.section(u'/', -1).section(QStringLiteral(":2,"), 1); }

private:
    void readFolder(bool isNew);
    qint64 modificationTime(const File& file) const;

    const QString m_mailbox;
    const QByteArray m_bytePath = QFile::encodeName(m_mailbox);
    std::vector<File> m_heap;            ///< the remaining files, as a heap with the latest delivery on top
    std::vector<File> m_sameSecondFiles; ///< taken from the heap together; the newest is last
};
