/*
 * Finds kept files that fail the check after other edited files were replaced, and puts the run's
 * own text in their place. Checks and replacements alternate until no kept file with a known text
 * is named in an error. Each replacement takes a file off `keptFiles`, so the loop comes to an
 * end.
 */
#include "codegen/repair/EditedFiles.h"

#include "base/Files.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/repair/BuildRepairLoop.h"

#include <algorithm>

namespace {
bool hasReplacedEdits(const GenerationRun& run, const ProjectPart& part)
{
    return std::ranges::any_of(part.texts.keys(), [&](const QString& path) {
        const QString fullPath = part.fullPath(path);
        return run.renamedFiles.contains(fullPath) && run.earlierFileHashes.contains(fullPath);
    });
}

void replaceEdited(GenerationRun& run, ProjectPart& part, const QString& path)
{
    const QString fullPath = part.fullPath(path);
    // The edited version has to be moved away first, or writing would destroy it.
    renameExisting(run, part, fullPath);
    writeFile(fullPath, bytesOf(part.texts[path]));
    part.keptFiles.removeOne(path);
    // Otherwise checkProject would return the old errors instead of building again.
    part.lastCheck.reset();
    ++run.stats.filesCreated;
    run.stats.createdFilePaths << fullPath;
    run.delegate->generationDidCreateFile(fullPath);
}
} // namespace

Task<> replaceBrokenEdits(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    if (!hasReplacedEdits(*run, *part))
        co_return;
    QStringList broken;
    do { // compilers don't report all errors at once
        const BuildResult result = co_await checkProject(run, part);
        broken.clear();
        for (const BuildError& error : result.errors) {
            // Without an entry in `texts`, there would be nothing to write in place of the edited
            // file.
            if (part->keptFiles.contains(error.file) && part->texts.contains(error.file) &&
                !broken.contains(error.file))
                broken << error.file;
        }
        for (const QString& path : std::as_const(broken))
            replaceEdited(*run, *part, path);
    } while (!broken.isEmpty());
}
