#include "codegen/BuildRepairLoop.h"

#include "base/Files.h"
#include "base/Process.h"
#include "base/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/FileRequest.h"
#include "codegen/PromptBuilder.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;

namespace {
constexpr int maximalBuilds = 5;

void log(const GenerationRun& run, const QString& line)
{
    run.delegate->generationDidLog(line);
}

void endIfStopped(const GenerationRun& run)
{
    if (!run.stop.stop_requested())
        return;
    log(run, u"🛑 Cancelled by user"_s);
    throw CodeGenerationError(CodeGenerationError::Kind::stopped, u"Cancelled by user"_s);
}

/// The file of this run that an error line is about; empty when it names none. With a single file there is no other.
QString fileOfError(const GenerationRun& run, const ProjectPart& part, const QString& error)
{
    const QString named = part.stack->fileOfError(error, run.request);
    if (part.writtenFiles.contains(named))
        return named;
    return part.plannedFiles.size() == 1 ? part.plannedFiles.first() : QString();
}

QList<FileValidationResult> byFile(const GenerationRun& run, const ProjectPart& part, const QStringList& errors)
{
    QList<FileValidationResult> files;
    for (const QString& error : errors) {
        const QString path = fileOfError(run, part, error);
        if (path.isEmpty())
            log(run, u"⚠ Could not identify file for error: %1..."_s.arg(firstCharacters(error, 80)));
        auto file = std::ranges::find(files, path, &FileValidationResult::filePath);
        if (file == files.end())
            file = files.insert(files.end(), {.filePath = path});
        file->errors << error;
    }
    return files;
}

/// The file stays as it is unless the model gives a better one.
Task<> repair(std::shared_ptr<GenerationRun> run, ProjectPart part, std::shared_ptr<AIService> service,
              FileValidationResult failing)
{
    endIfStopped(*run);
    const QString path = failing.filePath;
    log(*run, u"Fixing: %1..."_s.arg(firstCharacters(failing.errors.first(), 100)));
    try {
        const QString fullPath = QDir(part.folder).filePath(path);
        const QString text = QString::fromUtf8(readFile(fullPath));
        const FileReply fixed = co_await requestFile(
            {run, part, path, service, text},
            PromptBuilder::buildErrorFixPrompt(*part.stack, run->request, path, text, failing.errors.join(u'\n')));
        if (!fixed.isUsable || fixed.text == text.trimmed()) {
            log(*run, u"⚠ AI returned invalid fix for %1, keeping original"_s.arg(path));
            co_return;
        }
        writeFile(fullPath, fixed.text.toUtf8());
        ++run->stats.errorsFixed;
        log(*run, u"✓ Fixed: "_s + path);
    } catch (const CodeGenerationError&) {
        throw;
    } catch (const Error& error) {
        log(*run, u"⚠ Failed to fix %1: %2"_s.arg(path, error.message()));
    }
}
} // namespace

Task<BuildResult> checkProject(std::shared_ptr<GenerationRun> run, ProjectPart part)
{
    BuildResult result;
    try {
        result = co_await part.stack->check(part.folder, run->request, run->stop);
    } catch (const ProcessError& error) {
        log(*run, u"⚠ Build command failed: "_s + error.message());
        result = {.outcome = Outcome::notChecked, .output = error.message()};
    }
    endIfStopped(*run);
    if (result.outcome == Outcome::failed && result.errors.isEmpty()) {
        const QString output = firstCharacters(result.output.trimmed(), 5000);
        result.errors = {output.isEmpty() ? u"The check failed without a message."_s : output};
    }
    co_return result;
}

Task<QList<FileValidationResult>> validateWithRetries(std::shared_ptr<GenerationRun> run, ProjectPart part,
                                                      std::shared_ptr<AIService> service)
{
    QList<FileValidationResult> failing;
    std::optional<qsizetype> previousCount;
    bool hasRisen = false;
    for (int number = 1; number <= maximalBuilds; ++number) {
        const QString status = u"Build attempt #%1..."_s.arg(number);
        run->delegate->generationDidProgress(qtTrId("codeGen.validatingProject"), status, status);
        const BuildResult result = co_await checkProject(run, part);
        if (result.outcome == Outcome::notChecked) {
            run->stats.buildValidated.reset();
            run->stats.warningMessage = result.output;
            co_return {};
        }
        run->stats.buildValidated = result.outcome == Outcome::passed;
        if (result.outcome == Outcome::passed) {
            log(*run, u"✓ "_s + qtTrId("codeGen.buildSucceeded"));
            co_return {};
        }

        const qsizetype count = result.errors.size();
        log(*run, u"Found %1 error(s) to fix"_s.arg(count));
        if (previousCount && count > *previousCount) {
            log(*run, u"⚠ Error count increased (%1 → %2)"_s.arg(*previousCount).arg(count));
            if (hasRisen) {
                log(*run,
                    u"⚠ Stopping validation: Fixes are making errors worse. Manual intervention may be needed."_s);
                co_return failing;
            }
            hasRisen = true;
        } else if (previousCount && count < *previousCount) {
            hasRisen = false;
        }
        previousCount = count;

        failing = byFile(*run, part, result.errors);
        for (const FileValidationResult& file : failing) {
            if (part.writtenFiles.contains(file.filePath))
                co_await repair(run, part, service, file);
        }
    }
    co_return failing;
}
