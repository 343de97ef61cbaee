/*
 * Loads and saves calendar text at a path, which is treated as a plain file unless one of two
 * special sources claims it first. A caller that polls keeps one Version and passes it to
 * readIfChanged() again and again, and the text is read only when the inode, size or change time
 * differs from the stored stamp.
 */
#include "platform/linux/calendar/IcsSource.h"

#include "base/Files.h"
#include "platform/linux/calendar/EvolutionCalendars.h"
#include "platform/linux/calendar/IcsFile.h"
#include "platform/linux/calendar/KOrganizerCalendar.h"

#include <QFileInfo>
#include <sys/stat.h>

std::unique_ptr<const IcsSource> IcsSource::at(const QString& path)
{
    std::unique_ptr<const IcsSource> calendar = EvolutionCalendars::at(path);
    if (!calendar)
        calendar = KOrganizerCalendar::at(path);
    return calendar ? std::move(calendar) : std::make_unique<const IcsSource>(path);
}

bool IcsSource::isReadOnly() const
{
    // Check the permission ourselves, because saving replaces the file, which the system allows even if it's read-only.
    const QFileInfo file(m_path);
    return file.exists() && !(file.isWritable() && file.permission(QFile::WriteOwner));
}

QByteArray IcsSource::read() const
{
    if (QFileInfo(m_path).size() > IcsFile::maxSize)
        throw Error(qtTrId("calendar.tooLarge").arg(m_path));
    return readFileIfPresent(m_path).value_or(QByteArray());
}

std::optional<QByteArray> IcsSource::readIfChanged(Version& version) const
{
    struct stat status = {};
    ::lstat(QFile::encodeName(m_path).constData(), &status);
    version.isWatched = S_ISREG(status.st_mode) && status.st_nlink == 1;
    // For a link, the stamp describes the target, so an edit there counts as a change, while
    // isWatched keeps the answer for the link itself.
    if (S_ISLNK(status.st_mode))
        ::stat(QFile::encodeName(m_path).constData(), &status);
    const std::array<qint64, 3> stamp{qint64(status.st_ino), status.st_size,
                                      status.st_ctim.tv_sec * 1'000'000'000 + status.st_ctim.tv_nsec};
    // The stamp is stored before the text is read, so a change during the read gives a different
    // stamp at the next call.
    if (std::exchange(version.stamp, stamp) == stamp)
        return {};
    if (!S_ISREG(status.st_mode))
        throw FileError(FileError::Kind::failed, m_path, {});
    return read();
}

void IcsSource::write(const QByteArray&, const QByteArray& after) const
{
    if (!after.isEmpty())
        writeFile(m_path, after);
    else if (QFile file(m_path); !file.remove())
        throw FileError(FileError::Kind::failed, m_path, file.errorString());
}
