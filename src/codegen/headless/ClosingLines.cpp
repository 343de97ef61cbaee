/*
 * Turns the record of a run into translated lines for the user. Both public functions leave the
 * run as it is, but they also look at the disk, so what they say depends on the files that exist
 * when they're called. `aboutResult` ends with a line on where the result is, so its list is never
 * empty.
 */
#include "codegen/headless/ClosingLines.h"

#include "base/FileHash.h"
#include "codegen/files/ProjectFiles.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// What happened to the script from an earlier request. Empty if it was renamed, because that's reported elsewhere.
QStringList aboutEarlierScript(const GenerationRun& run)
{
    const QString earlier = run.earlierScriptPath;
    const QString script = run.stats.createdFilePaths.value(0);
    if (script.isEmpty() || !QFile::exists(earlier) || run.renamedFiles.contains(earlier))
        return {};
    const QString name = QFileInfo(earlier).fileName();
    // With another path, the earlier script still exists beside the new one, so the line names
    // both. With the same path, there's only something to say if the run keeps earlier files.
    if (script != earlier)
        return {qtTrId("codeGen.job.otherScript").arg(QFileInfo(script).fileName(), name)};
    return run.keepsEarlierFiles ? QStringList(qtTrId("codeGen.job.sameScript").arg(name)) : QStringList();
}
} // namespace

QStringList ClosingLines::aboutReplacedFiles(const GenerationRun& run)
{
    const QDir folder(run.stats.outputPath);
    QStringList lines, dropped;
    if (!run.stats.removedFiles.isEmpty())
        lines << qtTrId("codeGen.job.removed").arg(run.stats.removedFiles.join(u", "));
    // Leads from the original path to the copy. If nothing exists at the original path now, only
    // the copy is left, and a single line at the end names all such copies.
    for (const auto& [path, copy] : run.renamedFiles.asKeyValueRange()) {
        const QString name = folder.relativeFilePath(path);
        const QString copyName = folder.relativeFilePath(copy);
        // Empty if no hash was recorded. An existing file then counts as renamed, not as edited.
        const QByteArray earlier = run.earlierFileHashes.value(path);
        if (!QFile::exists(path))
            dropped << copyName;
        else if (!earlier.isEmpty() && !run.updatedFiles.contains(path) &&
                 earlier != fileHash(copy, QFileInfo(copy).size()))
            lines << qtTrId("codeGen.job.edited").arg(name, copyName);
        else
            lines << qtTrId("codeGen.job.renamed").arg(name, copyName);
    }
    if (!dropped.isEmpty())
        lines << qtTrId("codeGen.job.kept").arg(dropped.join(u", "));
    return lines;
}

QStringList ClosingLines::aboutResult(const GenerationRun& run)
{
    const GenerationStats& stats = run.stats;
    QStringList lines, missing = stats.failedFiles, unchanged;
    for (const std::shared_ptr<ProjectPart>& part : run.parts) {
        for (const PlannedFile& file : std::as_const(part->plan)) {
            const QString path = part->fullPath(file.path);
            const bool isFromEarlierRun =
                run.earlierFileHashes.contains(path) && !stats.createdFilePaths.contains(path);
            // A failed file that still has its earlier content is unchanged rather than missing.
            // `removeOne` must come last, because it alters the list: it takes the file out only
            // if the other conditions hold, and returns false for files that didn't fail.
            if (QFile::exists(path) && (isFromEarlierRun || !earlierText(run, *part, file).isEmpty()) &&
                missing.removeOne(file.path))
                unchanged << file.path;
        }
    }
    if (stats.warningMessage)
        lines << u"⚠ "_s + *stats.warningMessage;
    if (!missing.isEmpty())
        lines << u"⚠ "_s + qtTrId("codeGen.summaryNotGenerated").arg(missing.join(u", "));
    if (!unchanged.isEmpty())
        lines << u"⚠ "_s + qtTrId("codeGen.job.notChanged").arg(unchanged.join(u", "));
    for (const auto& [path, fields] : stats.lostFields.asKeyValueRange())
        lines << u"⚠ "_s + qtTrId("codeGen.job.lostFields").arg(path, fields.join(u", "));
    // Without a value, no result of a build is known, so there's no warning.
    if (!stats.buildValidated.value_or(true))
        lines << u"⚠ "_s + qtTrId("codeGen.job.hasErrors");
    lines << aboutEarlierScript(run);
    const auto readme = std::ranges::find_if(
        stats.createdFilePaths, [&](const QString& path) { return path.startsWith(stats.outputPath + u"/README"_s); });
    return lines << (readme == stats.createdFilePaths.end()
                         ? qtTrId("codeGen.job.done").arg(stats.outputPath)
                         : qtTrId("codeGen.job.doneWithReadme").arg(stats.outputPath, QFileInfo(*readme).fileName()));
}
