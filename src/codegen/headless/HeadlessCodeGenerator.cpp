/*
 * Runs one generation job from start to finish without a user. `run` locks the job's folder,
 * merges the job with what result.json keeps from earlier runs, and hands the request to
 * `generateApp` as a ProjectDesign. Log lines come back through Printer, the delegate of the
 * shared GenerationRun, which also holds the parts and statistics. `checkAgain` then gathers the
 * build errors that are left. An Error during generation doesn't end the function: its message
 * goes into the result, which is still written to the folder.
 */
#include "codegen/headless/HeadlessCodeGenerator.h"

#include "base/Json.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/headless/ClosingLines.h"
#include "codegen/headless/GenerationJob.h"
#include "codegen/headless/ProjectLock.h"
#include "codegen/headless/ProjectRecord.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "codegen/request/RequestedLanguage.h"
#include "codegen/spring/SpringInitializerParser.h"

#include <cstdio>
#include <QDir>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// Prints the run's log. In a terminal, the current step is on a single line, which the next step replaces.
struct Printer : CodeGenerationServiceDelegate
{
    const bool isTerminal = isatty(fileno(stdout));

    void generationDidLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) override
    {
        // Planned files are listed once they're written.
        const bool isPlannedFile = style == GenerationLogStyle::normal && line.startsWith(u"  • ");
        if (!isPlannedFile)
            print(line + u'\n');
    }
    void generationDidProgress(const QString&, const QString&, const QString& log) override
    {
        // The text has no newline at its end, so the next `print` can erase it. A pipe or a log
        // file gets no progress, since nothing could be erased there.
        if (isTerminal) // without wrapping: in a narrow terminal, the first row would never be erased
            print(u"\x1b[?7l"_s + log + u"\x1b[?7h"_s);
    }
    void generationDidUpdateProgress(int, int) override {}
    void generationDidCreateFile(const QString&) override {}

    Task<ProposedDataModel::Entities> generationDidParseEntities(ProposedDataModel proposal, std::stop_token) override
    {
        co_return proposal.entities;
    }
    Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult>, std::stop_token) override
    {
        co_return {};
    }
    Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString, UnusableResponse, std::stop_token) override
    {
        co_return {};
    }

private:
    void print(const QString& text) const
    {
        // Back to the first column, then erase up to the end of the line.
        constexpr char eraseLine[] = "\r\x1b[K";
        std::printf("%s%s", isTerminal ? eraseLine : "", qPrintable(text));
        // A progress line without a newline would otherwise stay in the buffer of stdout.
        std::fflush(stdout);
    }
};

/// Returns the errors that remain after the last repair. Rebuilds only the parts that have changed since their last
/// check.
Task<QStringList> checkAgain(std::shared_ptr<GenerationRun> run)
{
    QStringList errors;
    for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
        // Without an earlier check there's nothing to renew, and a part without texts got none
        // from this run.
        if (part->outcome == BuildResult::Outcome::notChecked || part->texts.isEmpty())
            continue;
        errors << (co_await checkProject(run, part)).errorLines();
    }
    co_return errors;
}

// Optional values are left out rather than stored as null, so that a build nobody checked differs
// from one that failed.
QJsonObject fieldsOf(const GenerationStats& stats)
{
    QJsonObject fields{{u"startTime"_s, stats.startTime.toString(Qt::ISODateWithMs)},
                       {u"filesCreated"_s, stats.filesCreated},
                       {u"filesFailed"_s, stats.filesFailed},
                       {u"totalBytes"_s, stats.totalBytes},
                       {u"outputPath"_s, stats.outputPath},
                       {u"appName"_s, stats.appName},
                       {u"errorsFixed"_s, stats.errorsFixed},
                       {u"createdFilePaths"_s, QJsonArray::fromStringList(stats.createdFilePaths)}};
    if (stats.endTime)
        fields[u"endTime"_s] = stats.endTime->toString(Qt::ISODateWithMs);
    if (stats.buildValidated)
        fields[u"buildValidated"_s] = *stats.buildValidated;
    if (stats.warningMessage)
        fields[u"warningMessage"_s] = *stats.warningMessage;
    return fields;
}
} // namespace

Task<bool> HeadlessCodeGenerator::run(QByteArray file, QString outputFolder, std::shared_ptr<AIService> service,
                                      StackTable stacksFor, std::stop_token stop)
{
    // Errors up to the lock reach the caller, because there's no folder yet that this run may
    // write a result to.
    QJsonObject job = Json::parseObject(file);
    const QString id = GenerationJob::testId(job);
    const QString folder = QDir::cleanPath(QDir(outputFolder).absoluteFilePath(id));
    const ProjectLock lock(folder); // two runs would each overwrite what the other one has stored in result.json
    // Reads result.json right here, so it has to come after the lock, which is held until the
    // function ends.
    const ProjectRecord project(folder);
    const auto printer = std::make_shared<Printer>();
    const auto run =
        std::make_shared<GenerationRun>(GenerationRun{.service = service, .delegate = printer, .stop = stop});

    // Declared outside the `try`, because the result needs both even if generation breaks off.
    QStringList buildErrors;
    std::optional<QString> problem;
    try {
        // Both checks must come before `withSettings`, which fills in the last request and the
        // earlier language. After it, a job that only changes a setting would look like one with a
        // new request.
        const bool hasRequest = job.contains("problemSolving"_L1);
        const bool mayNameLanguage = hasRequest && !job.contains("scriptLanguage"_L1);
        job = project.withSettings(job);
        CodeGenerationRequest request = GenerationJob::request(job);
        if (mayNameLanguage && request.appType == AppType::script) {
            request.scriptLanguage = requestedLanguage(request.problemSolving).value_or(request.scriptLanguage);
            // Stored in the job too, because `hasSettings` and `write` take the settings from
            // there, not from the request.
            job["scriptLanguage"_L1] = caseName(request.scriptLanguage).toString();
        }
        request.changesSettings = !hasRequest || !project.hasSettings(job);
        if (auto& imported = request.springInitializerConfig)
            imported = co_await SpringInitializerParser::parseZipFile(imported->zipPath, stop);
        // Must come before the design is built: it adds the output path and the earlier entities,
        // screens and files to the request.
        project.applyTo(request, *run);
        run->design = std::make_shared<ProjectDesign>(request);
        co_await generateApp(run, stacksFor(run->design));
        buildErrors = co_await checkAgain(run);
    } catch (const Error& error) {
        problem = error.message();
        printer->generationDidLog(u"❌ "_s + *problem);
    }

    // A failed build doesn't count here. It's reported separately as `buildSuccess`, which is
    // absent if there was no final check.
    const bool succeeded = !problem && run->stats.filesFailed == 0;
    QJsonObject result = fieldsOf(run->stats);
    result[u"testId"_s] = id;
    result[u"success"_s] = succeeded;
    if (problem)
        result[u"error"_s] = *problem;
    if (run->stats.buildValidated)
        result[u"buildSuccess"_s] = *run->stats.buildValidated;
    result[u"buildErrors"_s] = QJsonArray::fromStringList(buildErrors);
    // The result must be complete by now: `write` looks for `error` to decide whether the README
    // is unfinished. The job includes the merged settings, so the next one can leave them out.
    project.write(result, job, *run);
    for (const QString& line :
         ClosingLines::aboutReplacedFiles(*run) + (problem ? QStringList() : ClosingLines::aboutResult(*run)))
        printer->generationDidLog(line);
    // Stricter than `success` in the file: if all files were written but the build failed, that
    // says true and this returns false. A build that wasn't checked counts as passed.
    co_return succeeded && run->stats.buildValidated.value_or(true);
}
