/*
 * Runs the stack's install step and, if it fails, gives the model one chance to correct the
 * manifest. installDependencies deals with the lock file and reports the result, repairManifest
 * gets a new manifest text, and installWith tries it out and takes it back unless the installation
 * passes. The manifest on disk and its entry in the part's `texts` are changed together. In the
 * end only `notChecked` stops the caller from going on to the check.
 */
#include "codegen/repair/Installation.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/files/FileRequest.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "codegen/repair/StackStep.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
/// If no errors were recognized, lists the first lines of the output instead.
void listErrors(const GenerationRun& run, const BuildResult& result)
{
    // Empty lines are skipped before the first ten are taken, so they don't use up the limit.
    const QStringList output = result.output.split(u'\n', Qt::SkipEmptyParts).mid(0, 10);
    for (const QString& line : result.errors.isEmpty() ? output : result.errorLines().mid(0, errorsPerFile))
        run.log(u"  • "_s + line, GenerationLogStyle::error);
}

/// Installs with a new text of the manifest. If the installation fails, the old text is restored.
Task<BuildResult> installWith(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part, QString path,
                              QString text)
{
    // This has to be read before writeManifest replaces the entry in `texts`.
    const QString previousText = part->text(path);
    const auto writeManifest = [&](const QString& manifest) {
        writeFile(part->fullPath(path), bytesOf(manifest));
        part->texts[path] = manifest;
    };
    writeManifest(text);
    run->log(u"✓ Updated "_s + path);
    run->log(u"Retrying %1..."_s.arg(part->stack->traits().installCommand));
    try {
        const BuildResult result = co_await runStep(run, part, &Stack::install);
        // The old text also comes back if the retry ended as `notChecked`, because nothing shows
        // that the new one works.
        if (result.outcome != Outcome::passed)
            writeManifest(previousText);
        co_return result;
    } catch (const Error&) {
        // The manifest is restored before the error goes on to repairManifest, which may only log
        // it and continue with the earlier failure.
        writeManifest(previousText);
        throw;
    }
}

/// Lets the model fix the manifest, and returns the final result of the installation.
Task<BuildResult> repairManifest(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                                 BuildResult failure)
{
    const auto manifest = std::ranges::find(std::as_const(part->plan), FileRole::manifest, &PlannedFile::role);
    // A part without a manifest, or with one that it doesn't own, keeps its failure, so that a
    // file of the user's isn't rewritten.
    if (manifest == part->plan.cend() || !part->owns(manifest->path))
        co_return failure;
    const FileRequest file{run, part->stack, *manifest, run->service, part->text(manifest->path), true};
    const QString path = file.planned.path;
    const QString prompt = part->stack->manifestFixPrompt(file.replacedText, failure);
    // An empty prompt means that the stack has no fix to ask for.
    if (prompt.isEmpty())
        co_return failure;

    run->log(u"Attempting to fix %1..."_s.arg(path));
    try {
        const FileReply reply = co_await requestFile(file, prompt);
        if (!reply.isUsable) {
            run->log(u"⚠ AI returned invalid fix for %1, keeping original"_s.arg(path));
            co_return failure;
        }
        const BuildResult result = co_await installWith(run, part, path, reply.text);
        if (result.outcome == Outcome::passed) {
            run->log(u"✓ Dependencies installed successfully"_s);
        } else if (result.outcome == Outcome::failed) {
            run->log(u"⚠ %1 still failing after fix attempt"_s.arg(path), GenerationLogStyle::warning);
            listErrors(*run, result);
        }
        // This may be `notChecked`, and then installDependencies returns false although the first
        // attempt had failed.
        co_return result;
    } catch (const Error& error) {
        // Errors that have to end the run are passed on. After others, the first failure stands.
        rethrowIfFatal(error);
        run->log(u"⚠ Failed to fix %1: %2"_s.arg(path, error.message()));
    }
    co_return failure;
}
} // namespace

Task<bool> installDependencies(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    run->delegate->generationDidProgress(qtTrId("codeGen.validatingProject"), qtTrId("codeGen.initializingProject"),
                                         u"Initializing project dependencies..."_s);
    const auto [manifest, lockFile] = part->stack->traits().lock;
    // This must happen before the install step, which could otherwise use the old lock file.
    if (run->renamedFiles.contains(part->fullPath(manifest))) // the lock file belongs to the earlier manifest
        renameExisting(*run, *part, part->fullPath(lockFile));
    BuildResult result = co_await runStep(run, part, &Stack::install);
    // The tool writes this file, not the run, so it's added to the created files here if it
    // exists.
    if (!lockFile.isEmpty() && QFileInfo::exists(part->fullPath(lockFile)))
        run->stats.createdFilePaths << part->fullPath(lockFile);
    // This comes before the result is looked at, so that a stopped installation isn't reported as
    // failed or given to the model.
    if (run->stop.stop_requested())
        throw CodeGenerationError::cancelled();
    if (result.outcome == Outcome::passed) {
        if (run->design->request.appType != AppType::script) // scripts have nothing to install
            run->log(u"✓ Dependencies initialized"_s);
    } else if (result.outcome == Outcome::failed) {
        run->log(u"❌ Failed to install dependencies"_s, GenerationLogStyle::error);
        listErrors(*run, result);
        result = co_await repairManifest(run, part, result);
    }
    // A failed installation also returns true, so the check that follows can still find errors in
    // the code and record the part's outcome.
    if (result.outcome != Outcome::notChecked)
        co_return true;
    run->log(u"⚠ "_s + result.output, GenerationLogStyle::warning);
    run->stats.warningMessage = result.output;
    co_return false;
}
