#include "codegen/headless/HeadlessCodeGenerator.h"

#include "base/FileHash.h"
#include "base/Files.h"
#include "base/Json.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/design/HiddenRecords.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/Readme.h"
#include "codegen/headless/GenerationJob.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "codegen/request/OrderedLanguage.h"
#include "codegen/spring/SpringInitializerParser.h"

#include <algorithm>
#include <cstdio>
#include <QDir>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
const QString hashesKey = u"fileHashes"_s;
const QString entitiesKey = u"entities"_s;
const QString ordersKey = u"orders"_s;
const QString hiddenKey = u"hiddenEntities"_s;
const QString screensKey = u"screens"_s;
const QString fileListKey = u"fileList"_s;
const QString settingsKey = u"settings"_s;
const QString scriptKey = u"script"_s;
const QString unfinishedKey = u"unfinishedFiles"_s;

/// In a terminal, what has begun stands on one line that the next takes the place of.
struct Printer : CodeGenerationServiceDelegate
{
    const bool isTerminal = isatty(fileno(stdout));

    void generationDidLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) override
    {
        const bool isPlannedFile = style == GenerationLogStyle::normal && line.startsWith(u"  • "); // told when written
        if (!isPlannedFile)
            print(line + u'\n');
    }
    void generationDidProgress(const QString&, const QString&, const QString& log) override
    {
        if (isTerminal) // without a second row in a narrow one, which would stay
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

/// What has become of the script that a further order means; empty where it is set aside, which is told anyway.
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

/// What whoever has ordered the project needs next.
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

/// The last word on the parts that were written and checked, after the last repair. Only what that changed is
/// built again.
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

/// What an earlier run wrote there; empty for anybody else's file.
QJsonObject earlierResult(const QString& path)
{
    try {
        const QJsonObject result = Json::parseObject(readFileIfPresent(path).value_or("{}"));
        return result.contains(hashesKey) ? result : QJsonObject();
    } catch (const JsonError&) {
        return {};
    }
}

/// With the settings of the jobs that have made the project in this folder, where neither this one nor its order says
/// others.
QJsonObject withSettings(QJsonObject job, const QJsonObject& earlier, const QString& folder)
{
    const bool isThere = !earlier[hashesKey].toObject().isEmpty();
    if (isThere && !earlier.contains(settingsKey) && !job.contains("appType"_L1))
        throw GenerationJobError(qtTrId("codeGen.job.noSettings").arg(folder));
    const std::optional<ScriptLanguage> language = orderedLanguage(job.value("problemSolving"_L1).toString());
    if (language && !job.contains("scriptLanguage"_L1))
        job["scriptLanguage"_L1] = caseName(*language).toString();
    QJsonObject settings = earlier[settingsKey].toObject();
    if (const QJsonArray orders = earlier[ordersKey].toArray(); !orders.isEmpty())
        settings["problemSolving"_L1] = orders.last(); // whoever only changes a setting repeats it
    for (auto setting = settings.begin(); setting != settings.end(); ++setting) {
        if (!job.contains(setting.key()))
            job[setting.key()] = setting.value();
    }
    return job;
}

/// What this run should have written or changed: the model gave no usable answer, or the run was stopped before.
QStringList unfinishedFiles(const GenerationRun& run, const QDir& folder)
{
    QStringList paths;
    for (const std::shared_ptr<ProjectPart>& part : run.parts) {
        for (const PlannedFile& file : std::as_const(part->plan)) {
            const bool isDone = part->texts.contains(file.path) || part->kept.contains(file.path);
            if (!isDone || run.stats.failedFiles.contains(file.path))
                paths << folder.relativeFilePath(part->fullPath(file.path));
        }
    }
    return paths;
}

/// By the hashes of all files that runs have left in the folder the next one knows which hold nobody's work.
QJsonObject withHashesOf(const QStringList& paths, const QDir& folder, QJsonObject hashes)
{
    for (const QString& path : hashes.keys()) {
        if (!folder.exists(path)) // who writes it anew is its owner
            hashes.remove(path);
    }
    for (const QString& path : paths) {
        if (const QByteArray hash = fileHash(path, QFileInfo(path).size()); !hash.isEmpty())
            hashes[folder.relativeFilePath(path)] = QString::fromLatin1(hash);
    }
    return hashes;
}
} // namespace

Task<bool> HeadlessCodeGenerator::run(QByteArray file, QString outputFolder, std::shared_ptr<AIService> service,
                                      StackTable stacksFor, std::stop_token stop)
{
    QJsonObject job = Json::parseObject(file);
    const QString id = GenerationJob::testId(job);
    const QString folder = QDir::cleanPath(QDir(outputFolder).absoluteFilePath(id));
    const QString resultPath = folder + u"/result.json"_s;
    const QJsonObject earlier = earlierResult(resultPath);
    const auto printer = std::make_shared<Printer>();
    const auto run =
        std::make_shared<GenerationRun>(GenerationRun{.service = service, .delegate = printer, .stop = stop});

    for (const auto& [path, hash] : earlier[hashesKey].toObject().toVariantMap().asKeyValueRange())
        run->earlierFiles[QDir(folder).filePath(path)] = hash.toByteArray();

    QStringList buildErrors;
    std::optional<QString> problem;
    try {
        job = withSettings(job, earlier, folder);
        CodeGenerationRequest request = GenerationJob::request(job);
        request.outputPath = folder;
        request.earlierOrders = earlier[ordersKey].toVariant().toStringList();
        // The model may lose much of a script that it writes anew.
        run->keepsEarlierFiles =
            request.appType == AppType::script && !request.earlierOrders.endsWith(request.problemSolving);
        if (request.appType == AppType::script && earlier.contains(scriptKey))
            run->earlierScript = QDir(folder).filePath(earlier[scriptKey].toString());
        request.earlierOrders.removeAll(request.problemSolving); // it is tried again
        request.earlierEntities = EntityDefinition::listFrom(earlier[entitiesKey].toArray(), request.includeAuth);
        request.hiddenEntities =
            EntityDefinition::listFrom(earlier[hiddenKey].toArray(), request.includeAuth, request.earlierEntities);
        request.earlierScreens = ScreenDefinition::parseFromDesign(earlier[screensKey].toString());
        request.earlierFileList = earlier[fileListKey].toVariant().toStringList();
        for (const QString& path : earlier[unfinishedKey].toVariant().toStringList())
            request.unfinishedFiles << QDir(folder).filePath(path);
        if (auto& imported = request.springInitializerConfig)
            imported = co_await SpringInitializerParser::parseZipFile(imported->zipPath, stop);
        run->design = std::make_shared<ProjectDesign>(request);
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
    // Until the first file is written, the folder holds the project of before.
    for (const QString& key :
         {entitiesKey, hiddenKey, screensKey, fileListKey, ordersKey, settingsKey, scriptKey, unfinishedKey}) {
        if (earlier.contains(key))
            result[key] = earlier[key];
    }
    if (!run->stats.createdFilePaths.isEmpty()) {
        const CodeGenerationRequest& request = run->design->request;
        if (!run->design->entities.isEmpty()) {
            result[entitiesKey] = ModelDesignSupport::toJson(DataModel::withoutLogins(run->design->entities));
            result[hiddenKey] = ModelDesignSupport::toJson(HiddenRecords::of(*run->design));
            if (!run->design->screens.isEmpty())
                result[screensKey] = ScreenDefinition::formatForPrompt(run->design->screens);
        }
        QStringList unfinished = unfinishedFiles(*run, folder);
        if (problem) // nobody has read yet what the order changes
            unfinished << projectReadme().path;
        result[unfinishedKey] = QJsonArray::fromStringList(unfinished);
        result[ordersKey] = QJsonArray::fromStringList(request.earlierOrders + QStringList{request.problemSolving});
        result[settingsKey] = GenerationJob::settings(job);
        if (request.appType == AppType::script)
            result[scriptKey] = QDir(folder).relativeFilePath(run->stats.createdFilePaths.first());
        for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
            if (!part->suggested.isEmpty())
                result[fileListKey] = QJsonArray::fromStringList(part->suggested);
        }
    }
    result[hashesKey] = withHashesOf(run->stats.createdFilePaths, folder, earlier[hashesKey].toObject());
    if (earlier.isEmpty() && QFileInfo::exists(resultPath))
        moveFile(resultPath, freePath(resultPath).value_or(resultPath));
    writeFile(resultPath, Json::pretty(result));
    if (!run->stats.removedFiles.isEmpty())
        printer->generationDidLog(qtTrId("codeGen.job.removed").arg(run->stats.removedFiles.join(u", ")));
    QStringList kept;
    for (const QString& path : std::as_const(run->displaced))
        kept << QDir(folder).relativeFilePath(path);
    if (!kept.isEmpty())
        printer->generationDidLog(qtTrId("codeGen.job.kept").arg(kept.join(u", ")));
    if (!problem) {
        for (const QString& line : lastWords(*run))
            printer->generationDidLog(line);
    }
    co_return succeeded && run->stats.buildValidated.value_or(true);
}
