#include "codegen/CodeGenerationService.h"

#include "base/Log.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/design/BackendPlanning.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/HiddenRecords.h"
#include "codegen/design/MobilePlanning.h"
#include "codegen/design/Requirements.h"
#include "codegen/files/plan/FilePlan.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/PartSetUp.h"
#include "codegen/repair/BuildRepair.h"
#include "codegen/repair/StackStep.h"

#include <QDir>

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;
using Outcome = BuildResult::Outcome;

namespace {
Task<> checkConnection(std::shared_ptr<GenerationRun> run)
{
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidProgress(qtTrId("codeGen.checkingConnection"), qtTrId("codeGen.verifyingService"),
                               u"Checking AI service connection"_s);
    if (const std::optional<AIServiceError> failure = co_await run->service->checkConnection(run->stop)) {
        const QString problem = failure->message();
        logLine(u"❌ [CodeGen] AI service connection check failed"_s);
        user.generationDidLog(u"❌ AI service not available: "_s + problem, GenerationLogStyle::error);
        const FailedFilesAction action = co_await user.generationDidEncounterInvalidResponse(
            {}, {UnusableResponse::Kind::unavailable, problem}, run->stop);
        if (action.kind == FailedFilesAction::Kind::cancel)
            throw CodeGenerationError(Kind::stopped, problem);
        if (action.kind == FailedFilesAction::Kind::switchModel)
            throw CodeGenerationError(Kind::connectionFailed, u"Please restart generation with new model"_s);
        user.generationDidLog(u"⚠ Continuing despite connection warning..."_s);
        run->isModelUnreachable = true;
    } else {
        user.generationDidLog(u"✓ AI service connected"_s);
    }
}

void addParts(GenerationRun& run, const Stacks& stacks)
{
    const CodeGenerationRequest& request = run.design->request;
    if (stacks.isEmpty())
        throw CodeGenerationError(Kind::missingPrerequisite,
                                  qtTrId("codeGen.noGenerator").arg(displayName(request.appType)));
    QStringList configuration;
    for (const std::shared_ptr<Stack>& stack : stacks) {
        const StackTraits traits = stack->traits();
        stack->setLog(std::bind_front(&CodeGenerationServiceDelegate::generationDidLog, run.delegate));
        run.parts << std::make_shared<ProjectPart>(stack, QDir(request.outputPath).filePath(traits.folder));
        configuration.prepend(traits.configuration); // people name the frontend first
    }
    run.log(u"Configuration: "_s + configuration.join(u", "));
}

/// Makes the written part ready to use. If it has already failed its check, a failure here is only a warning.
Task<> finish(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const StackTraits traits = part->stack->traits();
    if (const std::optional<StepTexts>& step = traits.finishing)
        run->delegate->generationDidProgress(step->title, step->status, step->log);
    if (part->isCheckable) {
        for (const QString& path : traits.compiledFiles)
            renameExisting(*run, *part, part->fullPath(path));
    }
    StackFinish finish;
    try {
        finish = co_await runStep(run, part, &Stack::finish);
    } catch (const CodeGenerationError& error) {
        if (error.kind != Kind::buildFailed)
            throw;
        if (part->outcome != Outcome::failed) {
            run->setOutcome(*part, Outcome::failed);
            throw;
        }
        run->log(u"⚠ "_s + error.message(), GenerationLogStyle::warning);
    }
    for (const QString& path : finish.addedFiles) {
        run->stats.createdFilePaths << part->fullPath(path);
        run->delegate->generationDidCreateFile(part->fullPath(path));
    }
    if (!finish.warning.isEmpty())
        run->stats.warningMessage = finish.warning;
}

/// Returns false if later parts can't build on this one: none of its files were written, or it failed its check.
Task<bool> generatePart(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const bool isFirst = part == run->parts.first();
    if (!isFirst) {
        co_await setUpLaterPart(run, part);
        FilePlan::show(*run, *part);
    }
    co_await writePlannedFiles(run, part);
    if (part->texts.isEmpty())
        co_return false;
    if (part->stack->traits().compilesAll)
        removeDroppedSources(*run, *part);
    if (isFirst)
        co_await writeReadme(run);
    if (part->isCheckable)
        co_await validateAndFix(run, part);
    co_await finish(run, part);
    co_return part->outcome != Outcome::failed;
}

/// Counts the part as failed. The project isn't complete without it, even if the other part is repaired later.
void leaveOut(GenerationRun& run, ProjectPart& part, const ProjectPart& failed)
{
    const QString cause = failed.stack->traits().label.toLower();
    run.log(u"⚠ Skipping %1 generation - %2 build failed"_s.arg(part.stack->traits().label.toLower(), cause),
            GenerationLogStyle::warning);
    run.log(u"Fix the %1 errors and regenerate, or generate a %1-only project first"_s.arg(cause));
    run.setOutcome(part, Outcome::failed);
}

Task<> runStages(std::shared_ptr<GenerationRun> run, Stacks stacks)
{
    co_await checkConnection(run);
    addParts(*run, stacks);
    co_await setUpFirstPart(run);
    const QString expansion = co_await expandRequirements(run);
    if (const Planning planning = run->parts.first()->stack->traits().planning; planning == Planning::backend)
        co_await planBackend(run, expansion);
    else if (planning == Planning::mobileApp)
        co_await planMobileApp(run, expansion);
    const CodeGenerationRequest& request = run->design->request;
    run->design->proposedEntities = run->design->entities;
    run->design->entities =
        EarlierModel::withOptionalAdditions(request.earlierEntities + request.hiddenEntities, run->design->entities);
    co_await FilePlan::make(run);

    std::shared_ptr<ProjectPart> failed;
    for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
        if (failed)
            leaveOut(*run, *part, *failed);
        else if (!co_await generatePart(run, part))
            failed = part;
    }
    if (const Planning planning = run->parts.first()->stack->traits().planning; planning == Planning::backend)
        run->stats.scope = DataModel::scope(run->design->entities, request);
    else if (planning == Planning::mobileApp)
        run->stats.scope = qtTrId("codeGen.mobileScope");
    run->stats.scope = HiddenRecords::withNotice(run->stats.scope, *run->design);
    if (const QString restart = HiddenRecords::restartNotice(*run->design); !restart.isEmpty())
        run->stats.scope += u"\n\n"_s + restart;
    if (!run->stats.scope.isEmpty())
        run->log(run->stats.scope);
}
} // namespace

Task<> generateApp(std::shared_ptr<GenerationRun> run, Stacks stacks)
{
    const CodeGenerationRequest& request = run->design->request;
    run->stats = {.outputPath = request.outputPath, .appName = request.appName};
    try {
        co_await runStages(run, stacks);
    } catch (const std::exception&) {
        run->stats.endTime = QDateTime::currentDateTimeUtc();
        if (run->stop.stop_requested())
            throw CodeGenerationError::cancelled();
        throw;
    }
    run->stats.endTime = QDateTime::currentDateTimeUtc();
}
