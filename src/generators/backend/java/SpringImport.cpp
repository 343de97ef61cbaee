/*
 * Merges an imported Spring project into the output folder. All texts are read into one map first,
 * then the build file gets its missing dependencies and application.properties its missing
 * settings, and only after that is anything written. When a project is imported again, the files
 * in the folder are preferred over the extracted ones, so that changes made there survive. The
 * returned paths are the keys of the map, from which JavaStack knows what belongs to the import.
 */
#include "generators/backend/java/SpringImport.h"

#include "base/Files.h"
#include "codegen/spring/SpringProject.h"
#include "generators/backend/java/ApplicationProperties.h"
#include "generators/backend/java/SpringDependencies.h"

#include <QDirIterator>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The key of the setting on this line. Empty for comments and blank lines.
QString keyOf(const QString& line)
{
    // "server.port=8080" gives "server.port": a key ends at a blank, an equals sign or a colon.
    static const QRegularExpression key(uR"(^\s*([^\s#!=:][^\s=:]*))"_s);
    return key.match(line).captured(1);
}

void writeImportedFile(const QString& folder, const QString& path, const QByteArray& content, bool isProgram)
{
    const std::optional<QString> target = insideFolder(folder, path);
    if (!target)
        throw FileError(FileError::Kind::failed, path, qt_error_string(EXDEV));
    // Equal content isn't moved away, so a repeated import makes no needless .old copies.
    if (QFileInfo::exists(*target) && readFile(*target) != content)
        moveToFreePath(*target, *target + u".old"_s);
    constexpr auto program =
        ownerOnly | QFile::ExeOwner | QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    writeFile(*target, content, isProgram ? std::optional(program) : std::nullopt);
}
} // namespace

QStringList SpringImport::initializeSpringInitializerProject(const QString& folder, const ProjectDesign& design,
                                                             const std::function<void(const QString&)>& log)
{
    // The caller has to make sure that the request has a configuration, as JavaStack::scaffold()
    // does.
    const SpringInitializerConfig& config = *design.request.springInitializerConfig;
    const QDir root(config.extractedPath);
    // Somebody may have worked on the project since an earlier request imported it.
    const bool isImported =
        !design.request.earlierEntities.isEmpty() && QFileInfo(QDir(folder), config.buildFile()).isFile();
    const auto textOf = [&](const QString& path) {
        const std::optional<QByteArray> existing =
            isImported ? readFileIfPresent(QDir(folder).filePath(path)) : std::nullopt;
        // Reading and writing as Latin-1 preserves the bytes of any encoding.
        return QString::fromLatin1(existing ? *existing : readFile(root.filePath(path)));
    };
    QMap<QString, QString> files = {{config.buildFile(), textOf(config.buildFile())}};
    // Hidden files such as .gitignore are included, while links are skipped.
    const auto ownFiles = QDir::Files | QDir::Hidden | QDir::NoSymLinks;
    for (QDirIterator entries(root.path(), ownFiles, QDirIterator::Subdirectories); entries.hasNext();) {
        const QString path = root.relativeFilePath(entries.next());
        files[path] = textOf(path);
    }
    CodeGenerationRequest request = design.request;
    // The folder's build file may already have the dependencies from an earlier run; reading them
    // from there keeps them from being added twice.
    if (isImported)
        request.springInitializerConfig = SpringProject::read(folder);
    files[config.buildFile()] = SpringDependencies::addedTo(files.value(config.buildFile()), request);
    // Creates an empty entry if the project has no such file, so that it's written and returned
    // too.
    QString& properties = files[ApplicationProperties::path];
    properties = mergeApplicationProperties(properties, design);
    const QStringList paths = files.keys();
    for (const auto& [path, text] : files.asKeyValueRange()) {
        const bool isProgram = path == u"mvnw" || path == u"gradlew" || QFileInfo(root, path).isExecutable();
        writeImportedFile(folder, path, text.toLatin1(), isProgram);
    }
    log(u"✓ Imported Spring Initializr project (%1)"_s.arg(config.summary()));
    log(u"✓ Merged database configuration into application.properties"_s);
    return paths;
}

QString SpringImport::mergeApplicationProperties(const QString& properties, const ProjectDesign& design)
{
    QStringList present;
    for (const QString& line : properties.split(u'\n'))
        present << keyOf(line);
    QStringList added = ApplicationProperties::of(design).split(u'\n');
    // The project's value wins: with server.port=9090 present, our server.port=8080 is dropped. A
    // commented-out setting counts as absent.
    added.removeIf([&](const QString& line) { return keyOf(line).isEmpty() || present.contains(keyOf(line)); });
    return added.isEmpty() ? properties : properties + u"\n\n# Added by Quorin\n"_s + added.join(u'\n') + u'\n';
}
