/*
 * Gathers facts about a project from its file names and from the beginnings of a few files.
 * `analyzeProject` first walks the tree with `scanFolder`, then derives the language and type from
 * the names, and finally reads manifests, entry points and a readme. These are picked from the
 * relative paths that the walk has collected, so files in skipped folders aren't read. After a
 * stop during the walk, the result holds only what was found until then.
 */
#include "quickactions/readme/ProjectInfo.h"

#include "base/text/Text.h"

#include <algorithm>
#include <filesystem>
#include <QDir>
#include <QStringDecoder>

namespace {

/// Names that begin with a dot are skipped as well.
constexpr QStringView skippedNames[] = {u"node_modules", u"build",       u"dist",   u"Pods",
                                        u"DerivedData",  u"__pycache__", u"vendor", u"target"};
// Also the keys of the result, in this spelling: the text of `Cargo.toml` is stored under
// `cargo.toml`.
constexpr QStringView manifests[] = {u"package.json", u"cargo.toml", u"requirements.txt", u"setup.py",
                                     u"pubspec.yaml", u"go.mod",     u"build.gradle",     u"pom.xml"};
constexpr QStringView readmeNames[] = {u"readme.md", u"readme.txt", u"readme"};

/// Collects everything that can be learned from names, and adds the paths of regular files to `files`. `parentPath` is
/// empty or ends with a slash.
void scanFolder(const std::filesystem::path& folder, const QString& parentPath, ProjectInfo& project,
                QStringList& files, const std::stop_token& stop)
{
    // With error codes, nothing is thrown for a folder that can't be read. The iterator then
    // equals `end`, so only the rest of that folder is left out.
    std::error_code error, ignored;
    for (std::filesystem::directory_iterator entry(folder, error), end; entry != end && !stop.stop_requested();
         entry.increment(error)) {
        const std::string& path = entry->path().native();
        const QString name = QFile::decodeName(path.c_str() + path.rfind('/') + 1);
        // Following symbolic links could make the recursion endless if one leads to a parent
        // folder. The skipped names are compared with their case, so `Build` is searched.
        if (name.startsWith(u'.') || std::ranges::count(skippedNames, name) || entry->is_symlink(ignored))
            continue;
        const QString lowerName = name.toLower();
        // Tested before the type of the entry is known, so a folder with such a name counts as
        // well.
        if (ProjectKinds::isKeyFile(lowerName))
            project.keyFiles.append(parentPath + name);
        if (entry->is_directory(ignored)) {
            if (parentPath.isEmpty())
                project.topLevelDirectories.append(name);
            scanFolder(entry->path(), parentPath + name + u'/', project, files, stop);
        } else if (entry->is_regular_file(ignored)) {
            files.append(parentPath + name);
            // The last dot counts, and needs something on both sides: `data.tar.GZ` is counted as
            // `gz`, but `Makefile` and `notes.` aren't counted.
            if (const qsizetype dot = lowerName.lastIndexOf(u'.'); dot > 0 && !name.endsWith(u'.'))
                ++project.fileExtensions[lowerName.sliced(dot + 1)];
        }
    }
}

/// Returns nothing if the file can't be read, or isn't UTF-8 text.
std::optional<QString> startOfFile(const QString& path, int characters)
{
    constexpr int bytesPerCharacter = 16; // more than enough: most characters take one byte
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    QStringDecoder decoder(QStringDecoder::Utf8);
    // For 2000 characters, this reads up to 32,000 bytes. If they end in the middle of a
    // character, the decoder keeps the incomplete part and doesn't report an error.
    const QString text = decoder(file.read(characters * bytesPerCharacter));
    if (decoder.hasError() || text.contains(QChar::Null))
        return {};
    return firstCharacters(text, characters);
}

/// Returns the beginning of the first readable file with this name directly in the folder. Ignores case.
std::optional<QString> startOfFileNamed(const QDir& folder, const QStringList& files, QStringView name, int characters)
{
    QStringList spellings;
    std::ranges::copy_if(files, std::back_inserter(spellings), [&](const QString& file) {
        // The paths are relative, so only a file directly in the folder can equal a bare name:
        // `app/package.json` doesn't match `package.json`.
        return file.size() == name.size() && file.compare(name, Qt::CaseInsensitive) == 0;
    });
    // Makes the choice predictable if names differ only in case: `README.md` is tried before
    // `readme.md`, as capitals sort first.
    spellings.sort();
    for (const QString& spelling : spellings)
        if (auto text = startOfFile(folder.filePath(spelling), characters))
            return text;
    return {};
}

QMap<QString, QString> readKeyConfigFiles(const QDir& folder, const QStringList& files)
{
    QMap<QString, QString> texts;
    for (const QStringView name : manifests)
        if (const auto text = startOfFileNamed(folder, files, name, 2000))
            texts[name.toString()] = *text;
    return texts;
}

QMap<QString, QString> readKeySourceFiles(const QDir& folder, const QStringList& files, const QString& language)
{
    QMap<QString, QString> texts;
    // A file that can't be read still uses up one of the five places.
    for (const QString& path : ProjectKinds::entryPoints(files, language).mid(0, 5))
        if (const auto text = startOfFile(folder.filePath(path), 3000))
            texts[path] = *text;
    return texts;
}

} // namespace

ProjectInfo analyzeProject(const QString& path, const std::stop_token& stop)
{
    const QDir folder(path);
    ProjectInfo project{.name = folder.dirName()};
    QStringList files;
    scanFolder(QFile::encodeName(path).toStdString(), {}, project, files, stop);
    // The walk doesn't report an unreadable folder, so that's checked here. The names found so far
    // are returned unsorted.
    if (!folder.isReadable() || stop.stop_requested())
        return project;

    // Directories list their entries in no particular order. Sorting gives the same result for the
    // same names.
    project.keyFiles.sort();
    project.topLevelDirectories.sort();
    project.primaryLanguage = ProjectKinds::detectPrimaryLanguage(project.fileExtensions);
    project.projectType = ProjectKinds::detectProjectType(project.keyFiles, project.fileExtensions);
    project.configContents = readKeyConfigFiles(folder, files);
    project.sourceCodeSamples = readKeySourceFiles(folder, files, project.primaryLanguage);
    // The order of the names is their priority: `readme.txt` is only tried if no `readme.md` could
    // be read.
    for (const QStringView name : readmeNames)
        if (!project.existingReadme)
            project.existingReadme = startOfFileNamed(folder, files, name, 1500);
    return project;
}
