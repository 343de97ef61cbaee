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
/// Folders that are one thing to the user, and break when a file in them is missing.
constexpr QStringView packageExtensions[] = {
    u"app",       u"appdir",      u"bundle",     u"framework",     u"xcframework",  u"plugin",
    u"xcodeproj", u"xcworkspace", u"playground", u"photoslibrary", u"musiclibrary", u"sparsebundle",
    u"rtfd",      u"pages",       u"numbers",    u"key",           u"git"};
/// A folder with one of these holds a project, whose files need each other: two projects may have equal ones.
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
constexpr const char* downloadEndings[] = {".part",  ".partial", ".crdownload", ".opdownload",
                                           ".aria2", ".ytdl",    ".!qB",        ".!ut"};
constexpr QStringView previewExtensions[] = {u"txt", u"md", u"text", u"rtf", u"log", u"csv"};

constexpr qint64 largestWholeHash = 10 << 20;
constexpr qint64 partialHashBytes = 64 << 10;
constexpr qint64 previewBytes = 2048;
constexpr qsizetype previewCharacters = 600;

bool isAmong(const auto& list, const QString& text)
{
    return std::ranges::find(list, text) != std::end(list);
}

bool isEntered(const QFileInfo& folder)
{
    // Where they lie there is a program, which misses each file that is moved or put into the trash, or its project.
    static const QStringList programFiles{u"*.dll"_s, u"*.dylib"_s,  u"*.so"_s,     u"*.so.*"_s,
                                          u"*.sln"_s, u"*.csproj"_s, u"*.fsproj"_s, u"*.vbproj"_s};
    const QDir inside(folder.filePath());
    const auto holds = [&](QStringView name) { return inside.exists(name.toString()); };
    const bool isBareRepository = holds(u"HEAD") && holds(u"objects") && holds(u"refs");
    return !isAmong(skipDirectories, folder.fileName()) && !isAmong(packageExtensions, folder.suffix().toLower()) &&
           !isBareRepository && std::ranges::none_of(projectFiles, holds) &&
           inside.entryList(programFiles, QDir::Files).isEmpty();
}

/// Each page that a browser has saved with a folder for its parts, and that folder: "Trip.html" and "Trip_files" or,
/// from a German one, "Trip-Dateien".
QByteArrayList savedPages(const QString& folder, const QByteArrayList& names)
{
    QByteArrayList saved;
    for (const QByteArray& name : names) {
        const QByteArray title = name.first(std::max<qsizetype>({0, name.lastIndexOf('_'), name.lastIndexOf('-')}));
        for (const QByteArray& page : {title + ".html", title + ".htm"}) {
            if (!title.isEmpty() && std::ranges::binary_search(names, page) &&
                QFileInfo(folder + QFile::decodeName(name)).isDir())
                saved << name << page;
        }
    }
    return saved;
}

DirectoryFileEntry::Time timeOf(const statx_timestamp& stamp)
{
    constexpr qint64 latest = 9'000'000'000; // more seconds don't fit into 64 bits of nanoseconds
    return DirectoryFileEntry::Time(std::chrono::seconds(std::clamp<qint64>(stamp.tv_sec, -latest, latest)) +
                                    std::chrono::nanoseconds(stamp.tv_nsec));
}

/// Firefox puts letters of its own into the name of the half file: "setup.Xa81bQ2z.exe.part" is for "setup.exe".
bool isFirefoxDownload(const QByteArray& name, const QByteArrayList& names)
{
    const qsizetype dot = name.indexOf('.') + 1;
    const QByteArray start = name.first(dot);
    const QByteArray end = name.sliced(dot) + ".part";
    auto other = std::ranges::lower_bound(names, start);
    while (dot > 0 && other != names.end() && other->startsWith(start)) {
        if (other++->endsWith(end))
            return true;
    }
    return false;
}

/// The folder's other names are sorted. Some programs keep a second file under the final name until they are done.
bool isDownload(const QByteArray& name, const QByteArrayList& names)
{
    const auto isAdded = [&](const char* ending) {
        return name.endsWith(ending) || std::ranges::binary_search(names, QByteArray(name + ending));
    };
    return isFirefoxDownload(name, names) || std::ranges::any_of(downloadEndings, isAdded);
}

/// Whether a program has just written to the file or has it open. It would save a second one when this is moved.
bool isInUse(const QFileInfo& file, DirectoryFileEntry::Time modified)
{
    const auto now = std::chrono::system_clock::now();
    const QString officeLock = u"%1/.~lock.%2#"_s.arg(file.path(), file.fileName());
    return (modified > now - 1min && modified < now + 1min) || QFileInfo::exists(officeLock);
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
    // The preview has no lines any more, and may end inside a secret.
    entry.holdsSecret = !secretsByShape(text).isEmpty();
}

DirectoryFileEntry describe(const QString& path, const QString& relativePath, const struct statx& status,
                            std::stop_token stop)
{
    const QFileInfo file(path);
    const auto modified = timeOf(status.stx_mtime);
    const auto born = status.stx_mask & STATX_BTIME ? timeOf(status.stx_btime) : modified;
    DirectoryFileEntry entry{.url = path,
                             .relativePath = relativePath,
                             .sizeBytes = qint64(status.stx_size),
                             .createdDate = std::chrono::floor<std::chrono::seconds>(std::min(born, modified)),
                             .birthDate = born,
                             .fileExtension = file.suffix().toLower(),
                             .isScreenshot = ScreenshotTools::isScreenshotName(file.fileName())};
    const bool isLarge = entry.sizeBytes > largestWholeHash;
    entry.sha256Hash = fileHash(path, isLarge ? partialHashBytes : entry.sizeBytes, stop);
    entry.isPartialHash = isLarge && !entry.sha256Hash.isEmpty();
    if (isAmong(previewExtensions, entry.fileExtension))
        readContentPreview(entry);
    return entry;
}

/// As bytes: Qt's own listing drops those that are no UTF-8 without a word.
QByteArrayList visibleNames(const QString& folder, std::error_code& error)
{
    QByteArrayList names;
    for (std::filesystem::directory_iterator item(QFile::encodeName(folder).toStdString(), error), end;
         !error && item != end; item.increment(error)) {
        // Office programs mark an open document with a file of this name.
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
    QStringList prefixes{QString()}; // of the folders still to read: "", "photos/"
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
            if (S_ISREG(status.stx_mode) && (isDownload(bytes, names) || isInUse(item, timeOf(status.stx_mtime))))
                ++scan.filesInUse;
            else if (S_ISREG(status.stx_mode))
                scan.entries << describe(path, prefix + name, status, stop);
            else if (S_ISDIR(status.stx_mode) && isEntered(item))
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
