#include "codegen/files/ProjectFiles.h"

#include "base/FileHash.h"
#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/files/plan/FilePlan.h"
#include "codegen/files/Readme.h"

#include <algorithm>
#include <QCryptographicHash>
#include <QDir>

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;
using Origin = GeneratedFile::Origin;

namespace {
void countAsFailed(GenerationStats& stats, const PlannedFile& file)
{
    ++stats.filesFailed;
    stats.failedFiles << file.path;
}

/// Whether an earlier run wrote the file and nobody has edited it since.
bool isFromEarlierRun(const GenerationRun& run, const QString& fullPath)
{
    const auto earlier = run.earlierFileHashes.find(fullPath);
    return earlier != run.earlierFileHashes.end() && *earlier == fileHash(fullPath, QFileInfo(fullPath).size());
}

/// Whether the file belongs to this run or an earlier one.
bool belongsToProject(const GenerationRun& run, const ProjectPart& part, const QString& fullPath)
{
    const QDir folder(QFileInfo(part.folder).canonicalFilePath());
    return part.owns(folder.relativeFilePath(QFileInfo(fullPath).canonicalFilePath())) ||
           isFromEarlierRun(run, fullPath);
}

/// Whether somebody has edited a file that an earlier run wrote.
bool isEdited(const GenerationRun& run, const QString& fullPath)
{
    return run.earlierFileHashes.contains(fullPath) && QFile::exists(fullPath) && !isFromEarlierRun(run, fullPath);
}

/// Whether the existing file stays: a `.env`, because it contains people's settings, or an edited file whose template
/// would still write the same text.
bool keepsExisting(const GenerationRun& run, const QString& path, const GeneratedFile& generated)
{
    if (QFileInfo(path).fileName() == u".env")
        return QFile::exists(path);
    return generated.origin == Origin::fixedText && isEdited(run, path) &&
           hashOf(generated.text) == run.earlierFileHashes.value(path);
}

/// The README of another project keeps its name, and the new one gets a number. A README with the same title is
/// replaced, because it's an earlier version.
QString readmePath(const GenerationRun& run, const ProjectPart& part, const QString& preferred, const QString& text)
{
    const QString beginning = preferred.chopped(qstrlen(".md"));
    for (const QString& earlier : run.earlierFileHashes.keys()) { // an earlier README may have a number, too
        if (earlier.startsWith(beginning) && belongsToProject(run, part, earlier))
            return earlier;
    }
    const std::optional<QString> path = freePath(preferred);
    if (!path || path == preferred || belongsToProject(run, part, preferred))
        return preferred;
    QFile existing(preferred);
    const bool hasSameTitle = existing.open(QIODevice::ReadOnly) &&
                              QString::fromUtf8(existing.readLine()).trimmed() == text.section(u'\n', 0, 0).trimmed();
    return hasSameTitle ? preferred : *path;
}

/// Whether the file already has this content. It's never written again then, because a running development server would
/// restart, and people would lose what they've typed on an open page.
bool hasContent(const QString& path, const QByteArray& bytes)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) && file.readAll() == bytes;
}

/// Writes the file. If the existing file contains somebody's work, renames that file first.
void replaceExisting(GenerationRun& run, const ProjectPart& part, const QString& fullPath, const QByteArray& bytes)
{
    if (hasContent(fullPath, bytes))
        return;
    renameExisting(run, part, fullPath);
    try {
        writeFile(fullPath, bytes);
    } catch (const FileError&) {
        if (run.renamedFiles.contains(fullPath) && !QFile::exists(fullPath))
            moveFile(run.renamedFiles.take(fullPath), fullPath);
        throw;
    }
}

/// Returns the text that was written, or that would have been written if nobody had edited the file. Returns nothing if
/// the model didn't provide any.
Task<std::optional<GeneratedFile>> write(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                                         PlannedFile file)
{
    const bool isReadme = file.role == FileRole::readme;
    try {
        const GeneratedFile generated =
            co_await (isReadme ? generateReadme(run, part) : generateSingleFile(run, part, file));
        auto fullPath = insideFolder(isReadme ? run->design->request.outputPath : part->folder, file.path);
        if (!fullPath)
            throw CodeGenerationError(Kind::invalidResponse, u"%1 is outside the project"_s.arg(file.path));
        if (isReadme)
            fullPath = readmePath(*run, *part, *fullPath, generated.text);
        if (QFileInfo(*fullPath).fileName() == u".gitignore" && QFileInfo(*fullPath).isFile()) {
            addMissingLines(*fullPath, generated.text);
            co_return generated;
        }
        if (keepsExisting(*run, *fullPath, generated)) {
            part->keptFiles << file.path;
            co_return generated;
        }
        if (generated.origin == Origin::placeholder && file.role == FileRole::screen && isEdited(*run, *fullPath))
            throw CodeGenerationError(Kind::invalidResponse, u"%1 was edited by hand, so it's kept"_s.arg(file.path));
        replaceExisting(*run, *part, *fullPath, bytesOf(generated.text));
        if (generated.origin == Origin::placeholder)
            countAsFailed(run->stats, file);
        run->stats.createdFilePaths << *fullPath;
        run->stats.totalBytes += bytesOf(generated.text).size();
        run->delegate->generationDidCreateFile(*fullPath);
        co_return generated;
    } catch (const CodeGenerationError& error) {
        if (error.kind != Kind::invalidResponse)
            throw;
        countAsFailed(run->stats, file);
        run->log(u"⚠ "_s + error.message(), GenerationLogStyle::warning);
    }
    co_return std::nullopt;
}
} // namespace

QByteArray bytesOf(const QString& text)
{
    return text.toUtf8() + (text.endsWith(u'\n') ? "" : "\n");
}

QByteArray hashOf(const QString& text)
{
    return QCryptographicHash::hash(bytesOf(text), QCryptographicHash::Sha256).toHex();
}

void addMissingLines(const QString& path, const QString& lines)
{
    // Reading and writing as Latin-1 preserves the bytes of any encoding.
    const QString existing = QString::fromLatin1(readFileIfPresent(path).value_or(QByteArray()));
    QStringList present = existing.split(u'\n');
    for (QString& line : present)
        line = line.trimmed();
    QStringList missing = lines.split(u'\n');
    missing.removeIf([&](const QString& line) {
        return line.isEmpty() || line.startsWith(u'#') || present.contains(line.trimmed());
    });
    if (missing.isEmpty())
        return;
    const QString separator = existing.isEmpty() || existing.endsWith(u'\n') ? u""_s : u"\n"_s;
    writeFile(path, (existing + separator + missing.join(u'\n') + u'\n').toLatin1());
}

void renameExisting(GenerationRun& run, const ProjectPart& part, const QString& fullPath)
{
    // If the earlier project wasn't a script, its README is kept, too.
    const QStringList scripts = {run.earlierScriptPath, part.fullPath(part.plan.value(0).path)};
    const bool shouldKeep = run.keepsEarlierFiles && isFromEarlierRun(run, fullPath) &&
                            (run.earlierScriptPath.isEmpty() || scripts.contains(fullPath));
    if (freePath(fullPath) == fullPath || (belongsToProject(run, part, fullPath) && !shouldKeep))
        return;
    // With a number, it would look like the newer version, and compilers would still pick it up.
    const std::optional<QString> kept = freePath(fullPath + part.stack->traits().keptSuffix);
    if (!kept || QFileInfo(fullPath).isDir())
        throw FileError(FileError::Kind::exists, fullPath, qt_error_string(EEXIST));
    moveFile(fullPath, *kept);
    run.renamedFiles[fullPath] = *kept;
    run.log(u"Kept the existing %1 as %2"_s.arg(QFileInfo(fullPath).fileName(), QFileInfo(*kept).fileName()));
}

QString earlierText(const GenerationRun& run, const ProjectPart& part, const PlannedFile& file)
{
    if (!run.earlierScriptPath.isEmpty())
        return QString::fromUtf8(readFileIfPresent(run.earlierScriptPath).value_or(QByteArray()));
    const QString path = part.fullPath(file.path);
    return isFromEarlierRun(run, path) ? QString::fromUtf8(readFile(path)) : QString();
}

QString earlierName(const GenerationRun& run, const PlannedFile& file)
{
    return run.earlierScriptPath.isEmpty() ? file.path : QFileInfo(run.earlierScriptPath).fileName();
}

Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    CodeGenerationServiceDelegate& user = *run->delegate;
    const bool isFirst = part == run->parts.first();
    const QString title = run->parts.size() == 1 ? qtTrId("codeGen.generatingCode")
                                                 : qtTrId("codeGen.generatingPart").arg(part->stack->traits().label);
    const int filesBefore = FilePlan::fileCountBefore(*run, *part);
    const int total = FilePlan::fileCount(*run);
    int number = 0;
    for (const PlannedFile& file : std::as_const(part->plan)) {
        if (run->stop.stop_requested())
            throw CodeGenerationError::cancelled();
        user.generationDidUpdateProgress(filesBefore + number, total);
        // A file that nobody has edited is treated as if this run had written it. An edited file stays in `keptFiles`.
        if (part->keptFiles.contains(file.path)) {
            if (const QString text = earlierText(*run, *part, file); !text.isEmpty()) {
                part->texts[file.path] = text;
                part->keptFiles.removeOne(file.path);
            }
            ++number;
            continue;
        }
        user.generationDidProgress(title,
                                   qtTrId("codeGen.generatingFile").arg(++number).arg(FilePlan::fileCount(*run, *part)),
                                   u"Generating: "_s + file.path);
        const std::optional<GeneratedFile> written = co_await write(run, part, file);
        user.generationDidUpdateProgress(filesBefore + number, total);
        if (!written)
            continue;
        part->texts[file.path] = written->text;
        if (part->keptFiles.contains(file.path))
            continue;
        ++run->stats.filesCreated;
        const QString remark = !isFirst && written->origin == Origin::fixedText ? u" (template)"_s : QString();
        if (written->origin != Origin::placeholder)
            run->log(u"✓ Generated%1: %2 (%3 bytes)"_s.arg(remark, file.path,
                                                           QString::number(bytesOf(written->text).size())));
    }
}

void removeDroppedSources(GenerationRun& run, const ProjectPart& part)
{
    if (part.writtenFiles().size() < part.plan.size()) // the earlier project still works better than this one
        return;
    const auto suffixOf = [](const QString& path) { return path.section(u'.', -1); };
    // The earlier project may have used a different framework, whose sources have other suffixes.
    const StackTraits traits = part.stack->traits();
    const bool isAlone = !traits.folder.isEmpty();
    QStringList sources;
    for (const QString& suffix : traits.sourceSuffixes)
        sources << suffixOf(suffix);
    for (const PlannedFile& file : part.plan) {
        if (file.role != FileRole::manifest)
            sources << suffixOf(file.path);
    }
    for (const QString& fullPath : run.earlierFileHashes.keys()) {
        const QString path = QDir(part.folder).relativeFilePath(fullPath);
        const bool isPlanned = std::ranges::find(part.plan, path, &PlannedFile::path) != part.plan.end();
        const bool isSource = sources.contains(suffixOf(path));
        if (isPlanned || part.owns(path) || path == traits.lock.second || path.startsWith(u"../") ||
            !QFileInfo(fullPath).isFile() || !(isSource || (isAlone && belongsToProject(run, part, fullPath))))
            continue;
        renameExisting(run, part, fullPath);
        if (QFile::remove(fullPath))
            run.stats.removedFiles << QDir(run.design->request.outputPath).relativeFilePath(fullPath);
    }
}

Task<> writeReadme(std::shared_ptr<GenerationRun> run)
{
    const std::shared_ptr<ProjectPart> part = run->parts.first();
    const QString title = run->parts.size() > 1 ? qtTrId("codeGen.finalizingPart").arg(part->stack->traits().label)
                                                : qtTrId("codeGen.finalizing");
    run->delegate->generationDidProgress(title, qtTrId("codeGen.generatingDocumentation"), u"Creating README.md"_s);
    if (co_await write(run, part, projectReadme()) && !part->keptFiles.contains(projectReadme().path))
        run->log(u"✓ Generated README.md"_s);
    run->delegate->generationDidUpdateProgress(FilePlan::fileCount(*run, *part), FilePlan::fileCount(*run));
}
