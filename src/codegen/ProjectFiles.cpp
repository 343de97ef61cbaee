/*
 * Writes the generated files to disk, one at a time, and keeps the counts and the progress display
 * up to date. Planned files and the README take the same path through `write`: await the text,
 * check that the target lies inside the folder, move aside what stands there, then write. An
 * unusable reply costs just that file, while other generation errors end the run.
 */
#include "codegen/ProjectFiles.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/FileGenerator.h"

#include <QDir>

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;

namespace {
/// Returns the size; nothing when the model didn't give the file.
Task<std::optional<qsizetype>> write(std::shared_ptr<GenerationRun> run, QString folder, QString path,
                                     Task<QString> generation)
{
    try {
        // Awaited inside the `try`, so that an invalid response from the generator is counted
        // below like a path outside the project.
        const QByteArray text = (co_await std::move(generation)).toUtf8();
        const std::optional<QString> fullPath = insideFolder(folder, path);
        if (!fullPath)
            throw CodeGenerationError(Kind::invalidResponse, u"%1 is outside the project"_s.arg(path));
        // Must happen before writeFile, which would otherwise replace the user's file.
        keepWhatStandsThere(*run, *fullPath);
        writeFile(*fullPath, text);
        run->stats.createdFilePaths << *fullPath;
        run->delegate->generationDidCreateFile(*fullPath);
        co_return text.size();
    } catch (const CodeGenerationError& error) {
        // A stop, for example, has to reach the caller instead of counting as a failed file.
        if (error.kind != Kind::invalidResponse)
            throw;
        ++run->stats.filesFailed;
        run->delegate->generationDidLog(u"⚠ "_s + error.message(), GenerationLogStyle::warning);
    }
    co_return std::nullopt;
}

/// With the README.
int fileCount(const GenerationRun& run)
{
    int count = 1;
    for (const ProjectPart& part : run.parts)
        count += int(part.plannedFiles.size());
    return count;
}
} // namespace

void keepWhatStandsThere(const GenerationRun& run, const QString& fullPath)
{
    // The same path coming back means that nothing is in the way; no path at all means that
    // there's no name to move the old file to, so the run refuses to go on.
    const std::optional<QString> kept = freePath(fullPath);
    if (run.ownsFolder || kept == fullPath)
        return;
    if (!kept)
        throw FileError(FileError::Kind::exists, fullPath, qt_error_string(EEXIST));
    moveFile(fullPath, *kept);
    run.delegate->generationDidLog(
        u"Kept the existing %1 as %2"_s.arg(QFileInfo(fullPath).fileName(), QFileInfo(*kept).fileName()));
}

Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run)
{
    GenerationStats& stats = run->stats;
    CodeGenerationServiceDelegate& user = *run->delegate;
    const int total = fileCount(*run);
    int number = 0;
    for (ProjectPart& part : run->parts) {
        // Loops over a copy, so a change to the plan while a file is being generated can't
        // invalidate the iteration.
        for (const QString& path : QStringList(part.plannedFiles)) {
            if (run->stop.stop_requested())
                throw CodeGenerationError(Kind::stopped, u"Cancelled by user"_s);
            // Reports the files finished so far. With 3 and 2 planned files, the total is 6 with
            // the README, and the first file moves the display from 0 to 1.
            user.generationDidUpdateProgress(number, total);
            user.generationDidProgress(qtTrId("codeGen.generatingCode"),
                                       u"Generating file %1 of %2..."_s.arg(++number).arg(total),
                                       u"Generating: "_s + path);
            const auto size = co_await write(run, part.folder, path, generateSingleFile(run, part, path));
            user.generationDidUpdateProgress(number, total);
            // A failed file has already advanced the progress, but it stays out of `writtenFiles`
            // and the byte count.
            if (!size)
                continue;
            part.writtenFiles << path;
            ++stats.filesCreated;
            stats.totalBytes += *size;
            user.generationDidLog(u"✓ Generated: %1 (%2 bytes)"_s.arg(path).arg(*size));
        }
    }
}

Task<> writeReadme(std::shared_ptr<GenerationRun> run)
{
    const int total = fileCount(*run);
    run->delegate->generationDidProgress(u"Finalizing"_s, u"Generating documentation..."_s, u"Creating README.md"_s);
    const ProjectPart part = run->parts.first();
    // Tests whether there is a size, not its value, so an empty README would count as written too.
    // It isn't added to `filesCreated`.
    if (co_await write(run, run->request.outputPath, u"README.md"_s, generateReadme(run, part)))
        run->delegate->generationDidLog(u"✓ Generated README.md"_s);
    run->delegate->generationDidUpdateProgress(total, total);
}
