#pragma once

#include "base/Error.h"

#include <functional>
#include <optional>
#include <QFileDevice>

// Every function blocks and may be called from any thread. What fails throws a FileError and has changed nothing.

/// The message names the file and the system's reason: "notes.txt: Permission denied".
class FileError : public Error
{
public:
    /// `notFound` is certain: a file that may exist behind a closed folder or a failed disk is `failed`.
    enum class Kind { notFound, exists, failed };

    FileError(Kind kind, const QString& path, const QString& reason);

    const Kind kind;
    const QString reason; ///< without the file's name
};

constexpr QFileDevice::Permissions ownerOnly = QFileDevice::ReadOwner | QFileDevice::WriteOwner;

QByteArray readFile(const QString& path);
/// Nothing only when the file is definitely missing; any other failure is a FileError.
std::optional<QByteArray> readFileIfPresent(const QString& path);

/// Replaces the file in one step, so that nobody ever sees half of it; missing folders are created. A link stays a
/// link, and a file that exists keeps its permissions unless others are given.
void writeFile(const QString& path, const QByteArray& content,
               std::optional<QFileDevice::Permissions> permissions = {});

/// `writeFile` for a content too large to hold in memory: `write` is handed the open device. It needn't check its
/// writes, since any that fails makes this call throw. What `write` itself throws leaves the old file, too.
void writeFileStreamed(const QString& path, const std::function<void(QIODevice&)>& write,
                       std::optional<QFileDevice::Permissions> permissions = {});

/// Where a path that came from outside leads, taken from `root`. Nothing when that isn't below `root`, be it through
/// "..", an absolute path or a link. Neither of them needs to exist yet.
std::optional<QString> insideFolder(const QString& root, const QString& path);

/// A path from the settings, with the home folder in the place of a leading "~/".
QString withHomeExpanded(const QString& path);

/// Moves a file, or a folder within its file system, to a name that must be free; missing folders are created.
void moveFile(const QString& from, const QString& to);

/// `path` itself while nothing stands there, else the first free of "name 2.txt" to "name 99.txt".
std::optional<QString> freePath(const QString& path, QChar separator = u' ');

/// Moves a file to `to` or to the first of its numbered names that is free in that very moment, and returns where it
/// lies then. A file that already has one of these names keeps it rather than take a later one.
QString moveToFreePath(const QString& from, const QString& to, QChar separator = u' ');

void moveToTrash(const QString& path);

/// Renames a damaged file, so that a new one can be written without losing it, and logs its new name.
void setAside(const QString& path);
/// Whether a file that was set aside from this path still lies there.
bool wasSetAside(const QString& path);
/// The path under which `setAside` keeps the file.
QString setAsidePath(const QString& path);
