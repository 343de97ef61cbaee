#pragma once

#include "base/Error.h"

#include <functional>
#include <optional>
#include <QFileDevice>

// All functions block, and can be called on any thread. If one fails, it throws a FileError and doesn't change
// anything.

/// The message names the file and the reason: "notes.txt: Permission denied".
class FileError : public Error
{
public:
    /// `notFound` means that the file definitely doesn't exist. If it may still exist, for example in a closed folder
    /// or on a failing disk, the kind is `failed`.
    enum class Kind { notFound, exists, failed };

    FileError(Kind kind, const QString& path, const QString& reason);

    const Kind kind;
    const QString reason; ///< without the file name
};

constexpr QFileDevice::Permissions ownerOnly = QFileDevice::ReadOwner | QFileDevice::WriteOwner;

QByteArray readFile(const QString& path);
/// Returns nothing only if the file definitely doesn't exist. Any other failure is a FileError.
std::optional<QByteArray> readFileIfPresent(const QString& path);
/// Returns an empty array if the file can't be read, for whatever reason.
QByteArray readFileIfPossible(const QString& path);

/// Replaces the file in one step, so that nobody ever sees an incomplete one. Creates missing folders. A link stays a
/// link, and an existing file keeps its permissions unless new ones are given.
void writeFile(const QString& path, const QByteArray& content,
               std::optional<QFileDevice::Permissions> permissions = {});

/// Like `writeFile`, but for content that is too large to keep in memory. `write` gets the open device, and doesn't
/// have to check for errors. If writing fails or `write` throws, this function throws, and the old file stays.
void writeFileStreamed(const QString& path, const std::function<void(QIODevice&)>& write,
                       std::optional<QFileDevice::Permissions> permissions = {});

/// Resolves an untrusted path, starting at `root`. Returns nothing if the path leaves `root` through "..", an absolute
/// path, or a link. Neither the path nor `root` has to exist.
std::optional<QString> insideFolder(const QString& root, const QString& path);

/// Replaces a leading "~/" in a path from the settings with the home folder.
QString expandHome(const QString& path);

/// Moves a file, or a folder within its file system. Fails if the new name is taken. Creates missing folders.
void moveFile(const QString& from, const QString& to);

/// Returns `path` if nothing exists there, or else the first free name from "name 2.txt" to "name 99.txt".
std::optional<QString> freePath(const QString& path, QChar separator = u' ');

/// Moves a file to `to`, or to its first numbered name that is free at that very moment. Returns the new path. If the
/// file already has one of these names, it never gets a higher number.
QString moveToFreePath(const QString& from, const QString& to, QChar separator = u' ');

void moveToTrash(const QString& path);

/// Renames a damaged file, so that a new one doesn't overwrite it. Logs the new name.
void setAside(const QString& path);
/// Whether a file from this path has been set aside and still exists.
bool wasSetAside(const QString& path);
/// The path that `setAside` moves the file to.
QString setAsidePath(const QString& path);
