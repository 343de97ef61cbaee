/*
 * Identifies a file by its inode number and creation time, because a file system may give the
 * number of a deleted file to a new one.
 */
#include "platform/FileIdentity.h"

#include <fcntl.h>
#include <QFile>
#include <sys/stat.h>

std::optional<FileIdentity> FileIdentity::of(const QString& path)
{
    struct statx status;
    // `statx` can succeed without a creation time, as some file systems store none, so the mask is
    // checked, too. A symbolic link is identified itself, not its target.
    if (::statx(AT_FDCWD, QFile::encodeName(path), AT_SYMLINK_NOFOLLOW, STATX_INO | STATX_BTIME, &status) != 0 ||
        !(status.stx_mask & STATX_BTIME))
        return {};
    const std::chrono::sys_seconds second(std::chrono::seconds(status.stx_btime.tv_sec));
    return FileIdentity{status.stx_ino, second + std::chrono::milliseconds(status.stx_btime.tv_nsec / 1'000'000)};
}
