#include "codegen/BuildRepair.h"

#include "base/Text.h"
#include "codegen/BuildRepairLoop.h"
#include "codegen/CodeGenerationError.h"

using namespace Qt::StringLiterals;

namespace {
Task<> install(std::shared_ptr<GenerationRun> run, ProjectPart part)
{
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidProgress(qtTrId("codeGen.validatingProject"), qtTrId("codeGen.initializingProject"),
                               u"Initializing project dependencies..."_s);
    const BuildResult result = co_await part.stack->install(part.folder, run->request, run->stop);
    if (result.outcome != BuildResult::Outcome::failed) {
        user.generationDidLog(u"✓ Dependencies initialized"_s);
        co_return;
    }
    user.generationDidLog(u"❌ Failed to install dependencies"_s, GenerationLogStyle::error);
    for (const QString& error : result.errors)
        user.generationDidLog(u"  • "_s + error);
}

void tell(CodeGenerationServiceDelegate& user, const QList<FileValidationResult>& failing)
{
    user.generationDidLog({});
    user.generationDidLog(u"⚠ %1 file(s) still have errors after validation attempts:"_s.arg(failing.size()),
                          GenerationLogStyle::error);
    for (const FileValidationResult& file : failing) {
        for (const QString& error : file.errors)
            user.generationDidLog(u"  • %1: %2..."_s.arg(file.filePath, firstCharacters(error, 80)),
                                  GenerationLogStyle::error);
    }
}
} // namespace

Task<> validateAndFix(std::shared_ptr<GenerationRun> run, ProjectPart part)
{
    co_await install(run, part);
    QList<FileValidationResult> failing = co_await validateWithRetries(run, part, run->service);
    if (failing.isEmpty())
        co_return;

    CodeGenerationServiceDelegate& user = *run->delegate;
    tell(user, failing);
    const FailedFilesAction action = co_await user.generationDidEncounterFailedFiles(failing, run->stop);
    switch (action.kind) {
    case FailedFilesAction::Kind::keepAsIs:
        user.generationDidLog(u"Keeping files as-is (may contain errors)"_s);
        co_return;
    case FailedFilesAction::Kind::cancel:
        throw CodeGenerationError(CodeGenerationError::Kind::stopped, u"User cancelled due to validation errors"_s);
    case FailedFilesAction::Kind::switchModel:
        break;
    }

    user.generationDidLog({});
    user.generationDidLog(u"Attempting to fix failed files with different model..."_s);
    failing = co_await validateWithRetries(run, part, action.service);
    user.generationDidLog(failing.isEmpty() ? u"✓ All files fixed successfully with new model"_s
                                            : u"⚠ %1 file(s) could not be fixed"_s.arg(failing.size()));
}
