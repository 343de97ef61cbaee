/*
 * Prepares the folder of a part before its files are generated. Both entry points check the tools
 * first, which settles whether the part can be checked later, and then let the stack scaffold the
 * folder. A tool missing for validation only adds a warning, while one missing for creation ends
 * the set-up with an exception. The first part also brings the output folder into being.
 */
#include "codegen/PartSetUp.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"

#include <QDir>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// Returns false if the folder already exists.
bool createFolder(const QString& path)
{
    // Looked up first, because mkpath also succeeds for a folder that already exists.
    const bool isNew = !QFileInfo::exists(path);
    // Creating files in a folder takes the right to write to it and to enter it, so an existing
    // folder without them fails here and not halfway through the run.
    if (!QDir().mkpath(path) || ::access(QFile::encodeName(path), W_OK | X_OK) != 0)
        throw FileError(FileError::Kind::failed, path, qt_error_string(errno));
    return isNew;
}

Task<ToolCheck> checkTools(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const ToolCheck tools = co_await part->stack->checkTools(run->stop);
    part->isCheckable = tools.missingForCreation.isEmpty() && tools.missingForValidation.isEmpty();
    if (!tools.missingForValidation.isEmpty()) {
        // Held by reference, so the new text is appended on its own line and an earlier part's
        // warning survives.
        std::optional<QString>& warning = run->stats.warningMessage; // may already have one from an earlier part
        warning = (warning ? *warning + u'\n' : QString()) + tools.missingForValidation;
    }
    co_return tools;
}

Task<> scaffold(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part, ToolCheck tools)
{
    if (!tools.missingForCreation.isEmpty())
        throw CodeGenerationError(CodeGenerationError::Kind::missingPrerequisite, tools.missingForCreation);
    // A stack without a folder name skips createFolder altogether, because the name is tested
    // first.
    if (const QString name = part->stack->traits().folder; !name.isEmpty() && createFolder(part->folder))
        run->log(u"✓ Created %1 directory"_s.arg(name));
    const Scaffold created = co_await part->stack->scaffold(part->folder, run->stop);
    // The stack may answer with another folder than it was given. The part's relative paths count
    // from this one from now on.
    part->folder = created.folder;
    part->scaffoldFiles = created.files;
}
} // namespace

Task<> setUpFirstPart(std::shared_ptr<GenerationRun> run)
{
    const std::shared_ptr<ProjectPart> part = run->parts.first();
    const ToolCheck tools = co_await checkTools(run, part);

    const QString output = run->design->request.outputPath;
    run->delegate->generationDidProgress(qtTrId("codeGen.settingUp"), qtTrId("codeGen.creatingFolder"),
                                         u"Creating directory: "_s + output);
    if (createFolder(output))
        run->log(u"Directory created successfully"_s);
    run->log(part->isCheckable ? u"✓ %1 build tools detected"_s.arg(tools.name)
                               : u"⚠ %1 not found - build validation will be skipped"_s.arg(tools.name));
    co_await scaffold(run, part, tools);
}

Task<> setUpLaterPart(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const StackTraits traits = part->stack->traits();
    const QString label = traits.label.toLower();
    run->delegate->generationDidProgress(qtTrId("codeGen.generatingPart").arg(traits.label),
                                         qtTrId("codeGen.settingUpPart").arg(traits.name),
                                         u"Starting %1 %2 generation"_s.arg(traits.name, label));
    const ToolCheck tools = co_await checkTools(run, part);
    if (!part->isCheckable)
        run->log(u"⚠ %1 not found - %2 will be generated but not validated"_s.arg(tools.name, label),
                 GenerationLogStyle::warning);
    co_await scaffold(run, part, tools);
}
