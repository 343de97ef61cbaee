#include "organizer/DirectoryOrganizerScanner.h"

#include "ai/secrets/SecretSearch.h"
#include "base/FileHash.h"
#include "base/Files.h"
#include "base/text/Text.h"
#include "base/TextFiles.h"
#include "platform/ScreenshotTools.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <QDir>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView skipDirectories[] = {u".git", u"node_modules", u".build", u"DerivedData", u".svn", u"__pycache__",
                                           u"Pods", u".Trash",       u".npm",   u".yarn",       u"dist", u"build"};
/// To the user, such a folder is a single item, which breaks if a file in it is missing.
constexpr QStringView packageExtensions[] = {
    u"app",       u"appdir",      u"bundle",     u"framework",     u"xcframework",  u"plugin",
    u"xcodeproj", u"xcworkspace", u"playground", u"photoslibrary", u"musiclibrary", u"sparsebundle",
    u"rtfd",      u"pages",       u"numbers",    u"key",           u"git"};
/// If a folder contains one of these, it's a project. Its files need each other, so a duplicate of a file in another
/// project isn't clutter.
constexpr QStringView projectFiles[] = {u".git",
                                        u".hg",
                                        u".svn",
                                        u".obsidian",
                                        u"index.html",
                                        u"Makefile",
                                        u"CMakeLists.txt",
                                        u"meson.build",
                                        u"package.json",
                                        u"composer.json",
                                        u"pyproject.toml",
                                        u"setup.py",
                                        u"requirements.txt",
                                        u"Cargo.toml",
                                        u"go.mod",
                                        u"pom.xml",
                                        u"build.gradle",
                                        u"build.gradle.kts",
                                        u"Package.swift",
                                        u"pubspec.yaml",
                                        u"Gemfile",
                                        u"pyvenv.cfg"};
/// Browsers can only continue a paused download if it's still in the same place.
constexpr QStringView downloadExtensions[] = {u"part", u"crdownload", u"opdownload"};
constexpr QStringView previewExtensions[] = {u"txt", u"md", u"text", u"rtf", u"log", u"csv"};

constexpr qint64 maxFullHashSize = 10 << 20;
constexpr qint64 partialHashBytes = 64 << 10;
constexpr qint64 previewBytes = 2048;
constexpr qsizetype previewCharacters = 600;

bool isAmong(const auto& list, const QString& text)
{
    return std::ranges::find(list, text) != std::end(list);
}

bool isScanned(const QFileInfo& folder)
{
    // A folder with such files contains a program or its source, which would break if a file were moved or deleted.
    static const QStringList programFiles{u"*.dll"_s, u"*.dylib"_s,  u"*.so"_s,     u"*.so.*"_s,
                                          u"*.sln"_s, u"*.csproj"_s, u"*.fsproj"_s, u"*.vbproj"_s};
    const QDir directory(folder.filePath());
    const auto contains = [&](QStringView name) { return directory.exists(name.toString()); };
    const bool isBareRepository = contains(u"HEAD") && contains(u"objects") && contains(u"refs");
    return !isAmong(skipDirectories, folder.fileName()) && !isAmong(packageExtensions, folder.suffix().toLower()) &&
           !isBareRepository && std::ranges::none_of(projectFiles, contains) &&
           directory.entryList(programFiles, QDir::Files).isEmpty();
}

/// Browsers save a web page with a folder for its parts: "Trip.html" and "Trip_files", or in German, "Trip-Dateien".
/// Returns the names of all such pages and folders.
QByteArrayList savedPages(const QString& folder, const QByteArrayList& names)
{
    QByteArrayList savedNames;
    for (const QByteArray& name : names) {
        const QByteArray title = name.first(std::max<qsizetype>({0, name.lastIndexOf('_'), name.lastIndexOf('-')}));
        for (const QByteArray& page : {title + ".html", title + ".htm"}) {
            if (!title.isEmpty() && std::ranges::binary_search(names, page) &&
                QFileInfo(folder + QFile::decodeName(name)).isDir())
                savedNames << name << page;
        }
    }
    return savedNames;
}

DirectoryFileEntry::Time timeOf(const statx_timestamp& stamp)
{
    constexpr qint64 latest = 9'000'000'000; // more seconds would overflow 64-bit nanoseconds
    return DirectoryFileEntry::Time(std::chrono::seconds(std::clamp<qint64>(stamp.tv_sec, -latest, latest)) +
                                    std::chrono::nanoseconds(stamp.tv_nsec));
}

/// Whether a program has the file open, has just written to it, or is still downloading it. If the file were moved, the
/// program would save it again at the old path.
bool isInUse(const QFileInfo& file, DirectoryFileEntry::Time modified)
{
    const auto now = std::chrono::system_clock::now();
    const QString officeLock = u"%1/.~lock.%2#"_s.arg(file.path(), file.fileName());
    return (modified > now - 1min && modified < now + 1min) || QFileInfo::exists(officeLock) ||
           isAmong(downloadExtensions, file.suffix());
}

void readContentPreview(DirectoryFileEntry& entry)
{
    QFile file(entry.url);
    if (!file.open(QFile::ReadOnly | QFile::Unbuffered))
        return;
    const QString text =
        TextFiles::decoded(file.read(previewBytes), entry.sizeBytes <= previewBytes).value_or(QString());
    if (const QString preview = firstCharacters(text.simplified(), previewCharacters); !preview.isEmpty())
        entry.contentPreview = preview;
    // Check the whole text, because the preview has no line breaks and may end in the middle of a secret.
    entry.containsSecret = mayHaveSecret(entry.relativePath + u'\n' + text);
}

DirectoryFileEntry describe(const QString& path, const QString& relativePath, const struct statx& status,
                            std::stop_token stop)
{
    const QFileInfo file(path);
    const auto modified = timeOf(status.stx_mtime);
    const auto created = status.stx_mask & STATX_BTIME ? timeOf(status.stx_btime) : modified;
    DirectoryFileEntry entry{.url = path,
                             .relativePath = relativePath,
                             .sizeBytes = qint64(status.stx_size),
                             .createdDate = std::chrono::floor<std::chrono::seconds>(std::min(created, modified)),
                             .birthDate = created,
                             .fileExtension = file.suffix().toLower(),
                             .isScreenshot = ScreenshotTools::isScreenshotName(file.fileName())};
    const bool isLarge = entry.sizeBytes > maxFullHashSize;
    entry.sha256Hash = fileHash(path, isLarge ? partialHashBytes : entry.sizeBytes, stop);
    entry.isPartialHash = isLarge && !entry.sha256Hash.isEmpty();
    if (isAmong(previewExtensions, entry.fileExtension))
        readContentPreview(entry);
    return entry;
}

/// Returns bytes, because Qt's own listing silently drops names that aren't valid UTF-8.
QByteArrayList visibleNames(const QString& folder, std::error_code& error)
{
    QByteArrayList names;
    for (std::filesystem::directory_iterator item(QFile::encodeName(folder).toStdString(), error), end;
         !error && item != end; item.increment(error)) {
        // Office programs create a "~$" file while a document is open.
        if (const QByteArray name(item->path().filename().c_str()); !name.startsWith('.') && !name.startsWith("~$"))
            names << name;
    }
    std::ranges::sort(names);
    return names;
}

DirectoryScan scanSync(const QString& directory, std::stop_token stop)
{
    const QDir root(directory);
    DirectoryScan scan;
    QStringList prefixes{QString()}; // the folders that are still to be read: "", "photos/"
    while (!prefixes.isEmpty() && !stop.stop_requested()) {
        const QString prefix = prefixes.takeFirst();
        std::error_code error;
        const QString folder = root.path() + u'/' + prefix;
        const QByteArrayList names = visibleNames(folder, error);
        if (error && prefix.isEmpty())
            throw FileError(FileError::Kind::failed, directory, qt_error_string(error.value()));
        const QByteArrayList pages = savedPages(folder, names);
        for (const QByteArray& bytes : names) {
            if (stop.stop_requested())
                break;
            const QString name = QFile::decodeName(bytes);
            if (QFile::encodeName(name) != bytes) {
                ++scan.undecodableNames;
                continue;
            }
            const QString path = folder + name;
            struct statx status;
            if (::statx(AT_FDCWD, QFile::encodeName(path), AT_SYMLINK_NOFOLLOW, STATX_BASIC_STATS | STATX_BTIME,
                        &status) != 0)
                continue;
            const QFileInfo item(path);
            if (pages.contains(bytes))
                continue;
            if (S_ISREG(status.stx_mode) && isInUse(item, timeOf(status.stx_mtime)))
                ++scan.filesInUse;
            else if (S_ISREG(status.stx_mode) && status.stx_size > 0) // a download may be about to replace an empty one
                scan.entries << describe(path, prefix + name, status, stop);
            else if (S_ISDIR(status.stx_mode) && isScanned(item))
                prefixes << prefix + name + u'/';
        }
        if (prefix.isEmpty())
            scan.subfolders = QStringList(prefixes).replaceInStrings(u"/"_s, QString());
    }
    return scan;
}
} // namespace

Task<DirectoryScan> DirectoryOrganizerScanner::scan(QString directory, std::stop_token stop)
{
    return onWorker(std::bind_front(scanSync, std::move(directory), std::move(stop)));
}
