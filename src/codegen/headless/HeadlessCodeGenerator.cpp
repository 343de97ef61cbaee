#include "codegen/headless/HeadlessCodeGenerator.h"

#include "base/Json.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/headless/GenerationJob.h"
#include "codegen/headless/ProjectRecord.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "codegen/request/RequestedLanguage.h"
#include "codegen/spring/SpringInitializerParser.h"

#include <algorithm>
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
        constexpr char eraseLine[] = "\r\x1b[K";
        std::printf("%s%s", isTerminal ? eraseLine : "", qPrintable(text));
        std::fflush(stdout);
    }
};

/// What happened to the script from an earlier request. Empty if it was renamed, because that's reported elsewhere.
QStringList aboutEarlierScript(const GenerationRun& run)
{
    const QString earlier = run.earlierScript;
    const QString script = run.stats.createdFilePaths.value(0);
    if (script.isEmpty() || !QFile::exists(earlier) || run.displaced.contains(earlier))
        return {};
    const QString name = QFileInfo(earlier).fileName();
    if (script != earlier)
        return {qtTrId("codeGen.job.otherScript").arg(QFileInfo(script).fileName(), name)};
    return run.keepsEarlierFiles ? QStringList(qtTrId("codeGen.job.sameScript").arg(name)) : QStringList();
}

/// Files that this run removed or renamed.
QStringList asideWords(const GenerationRun& run)
{
    QStringList lines, kept;
    if (!run.stats.removedFiles.isEmpty())
        lines << qtTrId("codeGen.job.removed").arg(run.stats.removedFiles.join(u", "));
    for (const QString& path : run.displaced)
        kept << QDir(run.stats.outputPath).relativeFilePath(path);
    if (!kept.isEmpty())
        lines << qtTrId("codeGen.job.kept").arg(kept.join(u", "));
    return lines;
}

/// What the user needs to know next.
QStringList lastWords(const GenerationRun& run)
{
    const GenerationStats& stats = run.stats;
    QStringList lines, missing = stats.failedFiles, unchanged;
    for (const std::shared_ptr<ProjectPart>& part : run.parts) {
        for (const PlannedFile& file : std::as_const(part->plan)) {
            const QString path = part->fullPath(file.path);
            const bool isLeft = run.earlierFiles.contains(path) && !stats.createdFilePaths.contains(path);
            if (QFile::exists(path) && (isLeft || !earlierText(run, *part, file).isEmpty()) &&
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
    lines << aboutEarlierScript(run);
    const auto readme = std::ranges::find_if(
        stats.createdFilePaths, [&](const QString& path) { return path.startsWith(stats.outputPath + u"/README"_s); });
    return lines << (readme == stats.createdFilePaths.end()
                         ? qtTrId("codeGen.job.done").arg(stats.outputPath)
                         : qtTrId("codeGen.job.doneWithReadme").arg(stats.outputPath, QFileInfo(*readme).fileName()));
}

/// Returns the errors that remain after the last repair. Builds only those parts again that have
/// changed since their last check.
Task<QStringList> checkAgain(std::shared_ptr<GenerationRun> run)
{
    QStringList errors;
    for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
        if (part->outcome == BuildResult::Outcome::notChecked || part->texts.isEmpty())
            continue;
        if (!part->lastCheck)
            co_await checkProject(run, part);
        errors << part->lastCheck->errorLines();
    }
    co_return errors;
}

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
    QJsonObject job = Json::parseObject(file);
    const QString id = GenerationJob::testId(job);
    const ProjectRecord project(QDir::cleanPath(QDir(outputFolder).absoluteFilePath(id)));
    const auto printer = std::make_shared<Printer>();
    const auto run =
        std::make_shared<GenerationRun>(GenerationRun{.service = service, .delegate = printer, .stop = stop});

    QStringList buildErrors;
    std::optional<QString> problem;
    try {
        const bool mayNameLanguage = job.contains("problemSolving"_L1) && !job.contains("scriptLanguage"_L1);
        job = project.withSettings(job);
        CodeGenerationRequest request = GenerationJob::request(job);
        if (auto& imported = request.springInitializerConfig)
            imported = co_await SpringInitializerParser::parseZipFile(imported->zipPath, stop);
        project.tell(request, *run);
        run->design = std::make_shared<ProjectDesign>(request);
        if (mayNameLanguage && request.appType == AppType::script) {
            request.scriptLanguage = co_await requestedLanguage(run);
            job["scriptLanguage"_L1] = caseName(request.scriptLanguage).toString();
            run->design = std::make_shared<ProjectDesign>(request);
        }
        co_await generateApp(run, stacksFor(run->design));
        buildErrors = co_await checkAgain(run);
    } catch (const Error& error) {
        problem = error.message();
        printer->generationDidLog(u"❌ "_s + *problem);
    }

    const bool succeeded = !problem && run->stats.filesFailed == 0;
    QJsonObject result = fieldsOf(run->stats);
    result[u"testId"_s] = id;
    result[u"success"_s] = succeeded;
    if (problem)
        result[u"error"_s] = *problem;
    if (run->stats.buildValidated)
        result[u"buildSuccess"_s] = *run->stats.buildValidated;
    result[u"buildErrors"_s] = QJsonArray::fromStringList(buildErrors);
    project.write(result, job, *run);
    for (const QString& line : asideWords(*run) + (problem ? QStringList() : lastWords(*run)))
        printer->generationDidLog(line);
    co_return succeeded && run->stats.buildValidated.value_or(true);
}
