/*
 * Takes a written part through installation, the replacement of kept files that no longer compile,
 * and the check by its stack's tool, in that order. The trait `repairsErrors` then picks one of
 * two paths: one only logs what the check found, the other repairs files with validateWithRetries
 * and asks the delegate what to do about those that still fail. The answer keeps them, ends the
 * run, or gives another service a turn. The steps share the part's `lastCheck`, so a result that
 * still holds isn't computed again.
 */
#include "codegen/repair/BuildRepair.h"

#include "base/text/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "codegen/repair/EditedFiles.h"
#include "codegen/repair/Installation.h"

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
Task<> checkWithoutRepair(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const StackTraits traits = part->stack->traits();
    run->delegate->generationDidProgress(qtTrId("codeGen.finalizingPart").arg(traits.label),
                                         qtTrId("codeGen.runningBuild"), u"Validating %1 project"_s.arg(traits.name));
    const BuildResult result = co_await checkProject(run, part);
    if (result.outcome == Outcome::passed)
        run->log(u"✓ %1 build successful"_s.arg(traits.label), GenerationLogStyle::success);
    // If the check couldn't be made, checkProject has already logged why.
    if (result.outcome != Outcome::failed)
        co_return;

    // With 8 errors, the first five are listed, followed by "... and 3 more errors".
    constexpr qsizetype maxShown = 5;
    run->log(u"⚠ %1 build had errors:"_s.arg(traits.label), GenerationLogStyle::warning);
    for (const BuildError& error : result.errors.mid(0, maxShown))
        run->log(u"  - "_s + error.line);
    if (result.errors.size() > maxShown)
        run->log(u"  ... and %1 more errors"_s.arg(result.errors.size() - maxShown));
    if (const QString readme = u"README.md"_s; part->owns(readme))
        run->log(u"Check %1/%2 for troubleshooting"_s.arg(traits.folder, readme));
}

/// Logs the errors that don't name a file, and removes them, because the model can only fix files.
void logErrorsWithoutFile(const GenerationRun& run, QList<FileValidationResult>& failing)
{
    // byFile collects the errors without a file in a single entry, so there's at most one to find.
    const auto unplaced = std::ranges::find(failing, QString(), &FileValidationResult::filePath);
    if (unplaced == failing.end())
        return;
    run.log({});
    run.log(u"⚠ The build fails with errors that aren't in any file of this run:"_s, GenerationLogStyle::error);
    for (const QString& error : std::as_const(unplaced->errors))
        run.log(u"  • "_s + shortened(error, 300), GenerationLogStyle::error);
    failing.erase(unplaced);
}

void logErrors(const GenerationRun& run, const QList<FileValidationResult>& failing)
{
    run.log({});
    run.log(u"⚠ %1 file(s) still have errors after validation attempts:"_s.arg(failing.size()),
            GenerationLogStyle::error);
    for (const FileValidationResult& file : failing) {
        for (const QString& error : file.errors)
            run.log(u"  • %1: %2..."_s.arg(file.filePath, firstCharacters(error, 80)), GenerationLogStyle::error);
    }
}

Task<> checkAndRepair(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    QList<FileValidationResult> failing = co_await validateWithRetries(run, part, run->service);
    // This comes before the question to the user, who should only decide about files that a model
    // can change.
    logErrorsWithoutFile(*run, failing);
    // The list is also empty if the check couldn't be made, or if all errors were without a file.
    if (failing.isEmpty())
        co_return;

    logErrors(*run, failing);
    const FailedFilesAction action = co_await run->delegate->generationDidEncounterFailedFiles(failing, run->stop);
    switch (action.kind) {
    case FailedFilesAction::Kind::keepAsIs:
        run->log(u"Keeping files as-is (may contain errors)"_s);
        co_return;
    case FailedFilesAction::Kind::cancel:
        throw CodeGenerationError(CodeGenerationError::Kind::stopped, u"User cancelled due to validation errors"_s);
    case FailedFilesAction::Kind::switchModel:
        break;
    }

    run->log({});
    run->log(u"Attempting to fix failed files with different model..."_s);
    // The second service starts from the version that the first call left behind, whose result is
    // still in `lastCheck`, so no new build is needed before its first repairs.
    failing = co_await validateWithRetries(run, part, action.service);
    // An empty list alone doesn't prove success, because validateWithRetries also returns one if
    // the check couldn't be made.
    if (failing.isEmpty() && part->outcome == Outcome::passed)
        run->log(u"✓ All files fixed successfully with new model"_s);
    logErrorsWithoutFile(*run, failing);
    if (!failing.isEmpty())
        run->log(u"⚠ %1 file(s) could not be fixed"_s.arg(failing.size()));
}
} // namespace

Task<> validateAndFix(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    // False means that the installation ended as `notChecked`. After one that failed, the part is
    // still checked.
    if (!co_await installDependencies(run, part))
        co_return;
    part->lastCheck.reset(); // the installed packages may be different now
    co_await replaceBrokenEdits(run, part);
    co_await (part->stack->traits().repairsErrors ? checkAndRepair(run, part) : checkWithoutRepair(run, part));
}
