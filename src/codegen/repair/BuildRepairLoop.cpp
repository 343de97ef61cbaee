/*
 * Alternates between building a part and repairing the files that the build rejects, and remembers
 * the best state so that harmful repairs can be undone. checkProject stores its result in the
 * part's `lastCheck` and returns it again until a changed file clears it. validateWithRetries
 * groups the errors by file, saves the texts of the files that may change, and passes each file to
 * repairFile. Saving has to come before repairing, because a version is restored from those texts
 * alone. A stop request is noticed after a check and before each repair, and ends the work with an
 * exception.
 */
#include "codegen/repair/BuildRepairLoop.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/process/Process.h"
#include "base/text/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/repair/FileRepair.h"
#include "codegen/repair/StackStep.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
constexpr int maxRounds = 5;

void throwIfStopped(const GenerationRun& run)
{
    if (!run.stop.stop_requested())
        return;
    run.log(u"🛑 Cancelled by user"_s);
    throw CodeGenerationError::cancelled();
}

// A planned file that isn't there yet can still be repaired, by asking for it again. Files in
// `keptFiles` are left out, because they hold the user's edits.
bool willBeWritten(const ProjectPart& part, const QString& path)
{
    return std::ranges::count(part.plan, path, &PlannedFile::path) > 0 && !part.keptFiles.contains(path);
}

/// The part's own file that an error is about, even if the model hasn't provided the file yet. Empty if the error
/// doesn't name one. If the part has only a single file, the error must be about that file.
QString fileOf(const BuildError& error, const ProjectPart& part)
{
    if (part.owns(error.file) || willBeWritten(part, error.file))
        return error.file;
    return part.plan.size() == 1 && part.scaffoldFiles.isEmpty() ? part.plan.first().path : QString();
}

// Groups the errors by file, in the order in which the files first appear. Errors that fileOf
// can't place share one entry with an empty path.
QList<FileValidationResult> byFile(const GenerationRun& run, const ProjectPart& part, const QList<BuildError>& errors)
{
    QList<FileValidationResult> files;
    for (const BuildError& error : errors) {
        const QString path = fileOf(error, part);
        auto file = std::ranges::find(files, path, &FileValidationResult::filePath);
        if (file == files.end())
            file = files.insert(files.end(), {.filePath = path});
        // Further errors are dropped here, but still count in `result.errors`, which decides
        // whether a version is worse.
        if (file->errors.size() == errorsPerFile)
            continue;
        file->errors << error.line;
        // An error that names a file outside the part also has an empty path here, but it isn't
        // logged as unidentified.
        if (path.isEmpty() && error.file.isEmpty())
            run.log(u"⚠ Could not identify file for error: %1..."_s.arg(firstCharacters(error.line, 80)));
        else if (!path.isEmpty() && file->errors.size() == 1)
            logLine(u"📍 [CodeGen] Error associated with file: "_s + path);
    }
    if (files.size() == 1 && files.first().filePath.isEmpty())
        logLine(u"⚠️ [CodeGen] Errors detected but no files identified"_s);
    return files;
}

/// Compilers don't notice a missing schema, but the service won't start without it.
void reportMissingSchema(const ProjectPart& part, BuildResult& result)
{
    for (const PlannedFile& file : part.plan) {
        if (file.role != FileRole::schema || part.owns(file.path) || result.outcome == Outcome::notChecked ||
            std::ranges::count(result.errors, file.path, &BuildError::file) > 0)
            continue;
        // This can turn a passed check into a failed one. As the error names a planned file,
        // fileOf accepts it, and repairFile then requests the file from the model.
        result.outcome = Outcome::failed;
        result.errors << BuildError{file.path, u"Error: Cannot find the file '%1'"_s.arg(file.path)};
    }
}

/// Returns false if none of these files has a repair to try.
Task<bool> repairFiles(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                       std::shared_ptr<AIService> service, QList<FileValidationResult> failing, bool isLastTry)
{
    bool hasTried = false;
    for (const FileValidationResult& file : std::as_const(failing)) {
        // A repair may wait for the model for a long time, so a stop request is looked for before
        // each file.
        throwIfStopped(*run);
        if (!file.filePath.isEmpty() && co_await repairFile(run, part, service, file, isLastTry))
            hasTried = true;
    }
    co_return hasTried;
}

/// The state of the part at one of its checks.
struct Version
{
    QList<FileValidationResult> failing = {};
    BuildResult result = {};
    // The run's count at the time of the check, to go back to if later fixes are undone.
    int errorsFixed = 0;
    QMap<QString, QByteArray> texts = {}; ///< contents of the files that may have changed since the check

    /// Call this before repairing these files.
    void saveTexts(const ProjectPart& part, const QList<FileValidationResult>& files)
    {
        for (const FileValidationResult& file : files) {
            const QString& path = file.filePath;
            // The first text saved for a path is the one from the check. A later one would already
            // contain repairs, so it mustn't replace it.
            if (part.owns(path) && !texts.contains(path) && QFileInfo(part.fullPath(path)).isFile())
                texts[path] = readFile(part.fullPath(path));
        }
    }

    // Code that can't be parsed is worse, whatever the counts: one syntax error hides others, so
    // it loses against 12 type errors. Otherwise more errors are worse, and equal counts aren't.
    bool isWorseThan(const Version& other) const
    {
        if (canBeParsed() != other.canBeParsed())
            return !canBeParsed();
        return result.errors.size() > other.result.errors.size();
    }

private:
    /// Whether the code has no syntax errors. Most compilers report nothing else until those are fixed.
    bool canBeParsed() const
    {
        // Only the first group ignores case. The patterns with $ must end the line, so "';'
        // expected" counts as a syntax error, but "expected string, got int" doesn't.
        static const QRegularExpression wrongSyntax(
            uR"((?i:syntax ?error|unterminated|unclosed)|IndentationError|TabError|error TS17\d{3}:)"
            uR"(|\bexpected\.?$|illegal start of|while parsing$|not a statement$)"_s);
        return result.errorLines().filter(wrongSyntax).isEmpty();
    }
};

void restoreVersion(const Version& version, GenerationRun& run, ProjectPart& part)
{
    for (const auto& [path, text] : version.texts.asKeyValueRange()) {
        // Writing the saved text here would overwrite changes that the user has made in the
        // meantime.
        if (part.isEdited(path))
            continue;
        writeFile(part.fullPath(path), text);
        part.texts[path] = QString::fromUtf8(text);
    }
    // The files match this result again, so the next checkProject can return it without a build.
    part.lastCheck = version.result;
    run.stats.errorsFixed = version.errorsFixed;
    run.log(u"Restored the best version, which has %1 error(s)"_s.arg(version.result.errors.size()));
}
} // namespace

Task<BuildResult> checkProject(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    if (part->lastCheck)
        co_return std::as_const(*part->lastCheck); // QCoro would move the errors out of a variable that isn't const
    // A tool that can't be run says nothing about the code, so a ProcessError leads to
    // `notChecked` rather than `failed`, and nothing gets repaired because of it.
    BuildResult result;
    try {
        result = co_await runStep(run, part, &Stack::check);
        reportMissingSchema(*part, result);
        if (result.outcome == Outcome::notChecked)
            run->log(u"⚠ "_s + result.output, GenerationLogStyle::warning);
    } catch (const ProcessError& error) {
        run->log(u"⚠ Build command failed: "_s + error.message());
        result = {.outcome = Outcome::notChecked, .output = error.message()};
    }
    // This comes before the result is recorded, so a check during which the user stopped the run
    // leaves no outcome behind.
    throwIfStopped(*run);
    // From here on, a failed result has at least one error. Without it, byFile would return an
    // empty list, which callers take to mean that no file fails.
    if (result.outcome == Outcome::failed && result.errors.isEmpty()) {
        const QString output = firstCharacters(result.output.trimmed(), 5000);
        result.errors = {{.line = output.isEmpty() ? u"The check failed without a message."_s : output}};
    }
    run->setOutcome(*part, result.outcome);
    part->lastCheck = result;
    if (result.outcome == Outcome::notChecked)
        run->stats.warningMessage = result.output;
    co_return result;
}

Task<QList<FileValidationResult>> validateWithRetries(std::shared_ptr<GenerationRun> run,
                                                      std::shared_ptr<ProjectPart> part,
                                                      std::shared_ptr<AIService> service)
{
    std::optional<Version> best;
    Version latest;
    std::optional<qsizetype> previousCount;
    bool hasIncreased = false;
    int builds = 0;
    // The extra round only checks the result of the fifth repair, and ends before another one.
    for (int round = 1; round <= maxRounds + 1; ++round) {
        // While no file has changed, a build would find the same errors, but the model may do better on another try.
        if (round == 1 || !part->lastCheck) {
            ++builds;
            run->delegate->generationDidProgress(qtTrId("codeGen.validatingProject"),
                                                 qtTrId("codeGen.buildAttempt").arg(builds),
                                                 u"Build attempt #%1..."_s.arg(builds));
            const BuildResult result = co_await checkProject(run, part);
            if (result.outcome == Outcome::notChecked)
                co_return {};
            if (result.outcome == Outcome::passed) {
                run->log(u"✓ Build succeeded"_s);
                co_return {};
            }

            latest = {.result = result, .errorsFixed = run->stats.errorsFixed};
            const qsizetype count = result.errors.size();
            run->log(u"Found %1 error(s) to fix"_s.arg(count));
            // An increase is tolerated once. A second one ends the loop unless the count has
            // dropped in between; an equal count doesn't reset this. So 4, 6, 6, 7 stops at 7, but
            // 4, 6, 5, 7 goes on.
            if (previousCount && count > *previousCount) {
                run->log(u"⚠ Error count increased (%1 → %2)"_s.arg(*previousCount).arg(count));
                if (hasIncreased) {
                    run->log(
                        u"⚠ Stopping validation: Fixes are making errors worse. Manual intervention may be needed."_s);
                    logLine(u"⚠️ [CodeGen] Validation stopped: Error count increased twice consecutively (%1 → %2)"_s
                                .arg(*previousCount)
                                .arg(count));
                    break;
                }
                hasIncreased = true;
            } else if (previousCount && count < *previousCount) {
                hasIncreased = false;
            }
            previousCount = count;

            latest.failing = byFile(*run, *part, result.errors);
            // With equal counts the newer version wins, so the fixes made so far are kept. The
            // copy starts without texts, since nothing has changed since its check.
            if (!best || !latest.isWorseThan(*best))
                best = latest;
        }
        if (round > maxRounds)
            break;
        // The files failing now may not be those that failed in the best version. One that is
        // about to be changed for the first time since then still has its text from that version,
        // so it's saved there.
        best->saveTexts(*part, latest.failing);
        const bool hasTried = co_await repairFiles(run, part, service, latest.failing, round == maxRounds);
        // repairFile can return false after it has written syntax fixes. That clears `lastCheck`,
        // and the loop goes on to build them.
        if (!hasTried && part->lastCheck)
            break;
    }
    // `best` is set by now, because the first build has no previous count to exceed and so can't
    // leave the loop early.
    if (latest.isWorseThan(*best))
        restoreVersion(*best, *run, *part);
    co_return best->failing;
}
