#include "codegen/CodeGenerationService.h"

#include "base/Files.h"
#include "base/Log.h"
#include "codegen/BuildRepair.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/ProjectFiles.h"
#include "codegen/Requirements.h"

#include <QDir>
#include <utility>

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;

namespace {
Task<> checkConnection(std::shared_ptr<GenerationRun> run)
{
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidProgress(u"Checking Connection"_s, u"Verifying AI service..."_s,
                               u"Checking AI service connection"_s);
    if (const std::optional<QString> problem = co_await run->service->checkConnection(run->stop)) {
        logLine(u"❌ [CodeGen] AI service connection check failed"_s);
        user.generationDidLog(u"❌ AI service not available: "_s + *problem, GenerationLogStyle::error);
        const FailedFilesAction action = co_await user.generationDidEncounterInvalidResponse(
            u"connection check"_s, {UnusableResponse::Kind::error, *problem}, run->stop);
        if (action.kind == FailedFilesAction::Kind::cancel)
            throw CodeGenerationError(Kind::stopped, *problem);
        if (action.kind == FailedFilesAction::Kind::switchModel)
            throw CodeGenerationError(Kind::connectionFailed, u"Please restart generation with new model"_s);
        user.generationDidLog(u"⚠ Continuing despite connection warning..."_s);
    }
    user.generationDidLog(u"✓ AI service connected"_s);
}

std::shared_ptr<Stack> stackFor(const CodeGenerationRequest& request, const QList<std::shared_ptr<Stack>>& stacks)
{
    for (const std::shared_ptr<Stack>& stack : stacks) {
        if (stack->serves(request))
            return stack;
    }
    throw CodeGenerationError(Kind::missingPrerequisite,
                              qtTrId("codeGen.noGenerator").arg(displayName(request.appType)));
}

/// The folder of the project, with what the stack's own generator puts there.
Task<> prepareFolder(std::shared_ptr<GenerationRun> run, std::shared_ptr<Stack> stack)
{
    const CodeGenerationRequest request = run->request;
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidLog(u"Configuration: "_s + stack->configuration(request));
    const ToolCheck tools = co_await stack->checkTools(request, run->stop);

    user.generationDidProgress(u"Setting Up Project"_s, u"Creating project directory..."_s,
                               u"Creating directory: "_s + request.outputPath);
    if (!QDir().mkpath(request.outputPath))
        throw FileError(FileError::Kind::failed, request.outputPath, qt_error_string(errno));
    user.generationDidLog(u"Directory created successfully"_s);

    const bool isCheckable = tools.missingToCreate.isEmpty() && tools.missingToValidate.isEmpty();
    if (isCheckable) {
        user.generationDidLog(u"✓ %1 build tools detected"_s.arg(tools.name));
    } else {
        user.generationDidLog(u"⚠ %1 not found - build validation will be skipped"_s.arg(tools.name));
        run->stats.warningMessage = tools.missingToValidate;
    }
    if (!tools.missingToCreate.isEmpty())
        throw CodeGenerationError(Kind::missingPrerequisite, tools.missingToCreate);
    const QString folder = co_await stack->scaffold(request.outputPath, request, run->stop);
    run->parts << ProjectPart{.stack = stack, .folder = folder, .isCheckable = isCheckable};
}

void planFiles(GenerationRun& run)
{
    CodeGenerationServiceDelegate& user = *run.delegate;
    user.generationDidProgress(qtTrId("codeGen.planningPhase"), u"Determining project structure..."_s,
                               u"Asking AI to plan the file structure"_s);
    QStringList lines;
    for (ProjectPart& part : run.parts) {
        part.plannedFiles = part.stack->filePlan(run.request);
        // The README has a step of its own.
        part.plannedFiles.removeIf(
            [](const QString& path) { return path.compare(u"README.md", Qt::CaseInsensitive) == 0; });
        for (const QString& path : part.plannedFiles)
            lines << u"  • "_s + path;
    }
    if (lines.isEmpty())
        throw Error(u"Could not determine files to create"_s);
    lines << u"  • README.md"_s;
    user.generationDidUpdateProgress(0, int(lines.size()));
    user.generationDidLog(u"Files to create (%1):"_s.arg(lines.size()));
    for (const QString& line : lines)
        user.generationDidLog(line);
}

/// Makes ready for use what was written. That may fail for a project that has failed its check already.
Task<> finish(std::shared_ptr<GenerationRun> run, ProjectPart part)
{
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidProgress(u"Finalizing"_s, u"Preparing scripts..."_s, u"Finalizing script files"_s);
    if (part.isCheckable) {
        for (const QString& path : part.stack->compiledFiles(run->request))
            keepWhatStandsThere(*run, QDir(part.folder).filePath(path));
    }
    StackFinish finish;
    try {
        finish = co_await part.stack->finish(part.folder, part.writtenFiles, run->request, run->stop);
    } catch (const CodeGenerationError& error) {
        if (error.kind != Kind::buildFailed || std::exchange(run->stats.buildValidated, false) != false)
            throw;
        user.generationDidLog(u"⚠ "_s + error.message(), GenerationLogStyle::warning);
        co_return;
    }
    user.generationDidLog(u"✓ Scripts ready"_s);
    for (const QString& path : finish.addedFiles) {
        run->stats.createdFilePaths << QDir(part.folder).filePath(path);
        user.generationDidCreateFile(run->stats.createdFilePaths.last());
    }
    if (!finish.missingProgram.isEmpty()) {
        run->stats.warningMessage = finish.warning;
        user.generationDidLog(u"⚠ %1 not found - install to run the generated script"_s.arg(finish.missingProgram));
    }
}

Task<> runStages(std::shared_ptr<GenerationRun> run, QList<std::shared_ptr<Stack>> stacks)
{
    co_await checkConnection(run);
    co_await prepareFolder(run, stackFor(run->request, stacks));
    co_await expandRequirements(run);
    planFiles(*run);
    co_await writePlannedFiles(run);
    if (run->stats.filesCreated == 0)
        co_return;
    co_await writeReadme(run);
    for (const ProjectPart& part : QList(run->parts)) {
        if (part.isCheckable)
            co_await validateAndFix(run, part);
        co_await finish(run, part);
    }
}
} // namespace

Task<> generateApp(std::shared_ptr<GenerationRun> run, QList<std::shared_ptr<Stack>> stacks)
{
    run->stats = {.outputPath = run->request.outputPath, .appName = run->request.appName};
    try {
        co_await runStages(run, stacks);
    } catch (const std::exception&) {
        run->stats.endTime = QDateTime::currentDateTimeUtc();
        if (run->stop.stop_requested())
            throw CodeGenerationError(Kind::stopped, u"Cancelled by user"_s);
        throw;
    }
    run->stats.endTime = QDateTime::currentDateTimeUtc();
}
