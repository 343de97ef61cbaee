#include "codegen/headless/ProjectRecord.h"

#include "base/FileHash.h"
#include "base/Files.h"
#include "base/Json.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/design/HiddenRecords.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/Readme.h"
#include "codegen/headless/GenerationJob.h"

using namespace Qt::StringLiterals;

namespace {
const QString hashesKey = u"fileHashes"_s;
const QString entitiesKey = u"entities"_s;
const QString requestsKey = u"orders"_s;
const QString hiddenKey = u"hiddenEntities"_s;
const QString screensKey = u"screens"_s;
const QString fileListKey = u"fileList"_s;
const QString settingsKey = u"settings"_s;
const QString scriptKey = u"script"_s;
const QString unfinishedKey = u"unfinishedFiles"_s;

/// The result of an earlier run. Empty if the file is somebody else's.
QJsonObject earlierResult(const QString& path)
{
    try {
        const QJsonObject result = Json::parseObject(readFileIfPresent(path).value_or("{}"));
        return result.contains(hashesKey) ? result : QJsonObject();
    } catch (const JsonError&) {
        return {};
    }
}

/// Files that this run should have written or changed but didn't, because the model failed or the run was stopped.
QStringList unfinishedFiles(const GenerationRun& run, const QDir& folder)
{
    QStringList paths;
    for (const std::shared_ptr<ProjectPart>& part : run.parts) {
        for (const PlannedFile& file : std::as_const(part->plan)) {
            const bool hasText = part->texts.contains(file.path) || part->keptFiles.contains(file.path);
            if (!hasText || run.stats.failedFiles.contains(file.path))
                paths << folder.relativeFilePath(part->fullPath(file.path));
        }
    }
    return paths;
}

/// The hash of what the run wrote to the file, which somebody may have edited since. For a file that a tool wrote, the
/// run only knows the current contents.
QByteArray writtenHash(const GenerationRun& run, const QString& path)
{
    for (const std::shared_ptr<ProjectPart>& part : run.parts) {
        if (const QString relativePath = QDir(part->folder).relativeFilePath(path); part->texts.contains(relativePath))
            return hashOf(part->texts[relativePath]);
    }
    const bool isReadme = path.startsWith(run.stats.outputPath + u"/README"_s);
    return isReadme ? hashOf(run.readme) : fileHash(path, QFileInfo(path).size());
}

/// The hashes of all files from this run and earlier ones. They tell the next run which files nobody has edited.
QJsonObject withHashesOf(const GenerationRun& run, const QDir& folder, QJsonObject hashes)
{
    for (const QString& path : hashes.keys()) {
        if (!folder.exists(path)) // if somebody creates the file again, it's theirs
            hashes.remove(path);
    }
    for (const QString& path : run.stats.createdFilePaths) {
        if (QFileInfo(path).isFile())
            hashes[folder.relativeFilePath(path)] = QString::fromLatin1(writtenHash(run, path));
    }
    return hashes;
}
} // namespace

ProjectRecord::ProjectRecord(const QString& folder)
    : m_folder(folder), m_path(m_folder.filePath(u"result.json"_s)), m_earlier(earlierResult(m_path))
{
}

QJsonObject ProjectRecord::withSettings(QJsonObject job) const
{
    QJsonObject settings = m_earlier[settingsKey].toObject();
    if (const QJsonArray requests = m_earlier[requestsKey].toArray(); !requests.isEmpty())
        settings["problemSolving"_L1] = requests.last(); // a job that only changes a setting repeats the last request
    for (auto setting = settings.begin(); setting != settings.end(); ++setting) {
        if (!job.contains(setting.key()))
            job[setting.key()] = setting.value();
    }
    if (m_earlier[hashesKey].toObject().isEmpty() && !job.contains("appName"_L1))
        throw GenerationJobError(qtTrId("codeGen.job.noProject").arg(m_folder.path()));
    return job;
}

bool ProjectRecord::hasSettings(const QJsonObject& job) const
{
    return GenerationJob::settings(job) == m_earlier[settingsKey].toObject();
}

void ProjectRecord::applyTo(CodeGenerationRequest& request, GenerationRun& run) const
{
    const auto pathOf = [&](const QString& path) { return m_folder.filePath(path); };
    for (const auto& [path, hash] : m_earlier[hashesKey].toObject().toVariantMap().asKeyValueRange())
        run.earlierFileHashes[pathOf(path)] = hash.toByteArray();
    request.outputPath = m_folder.path();
    request.earlierRequests = m_earlier[requestsKey].toVariant().toStringList();
    if (request.appType == AppType::script) {
        // For a new request, the earlier script is kept, because the model may lose much of it in a rewrite.
        run.keepsEarlierFiles = !request.earlierRequests.endsWith(request.problemSolving);
        if (m_earlier.contains(scriptKey))
            run.earlierScriptPath = pathOf(m_earlier[scriptKey].toString());
    }
    request.earlierRequests.removeAll(request.problemSolving); // repeating a request means trying again
    const bool hadLogins = true; // if there were any, stored records may refer to accounts
    request.earlierEntities = EntityDefinition::listFrom(m_earlier[entitiesKey].toArray(), hadLogins);
    request.hiddenEntities =
        EntityDefinition::listFrom(m_earlier[hiddenKey].toArray(), hadLogins, request.earlierEntities);
    if (auto& entities = request.approvedEntities; !entities.isEmpty()) // what the job leaves out was removed
        entities =
            EarlierModel::completed(request, entities, EarlierModel::missingNames(request.earlierEntities, entities));
    request.earlierScreens = ScreenDefinition::parseFromDesign(m_earlier[screensKey].toString());
    request.earlierFileList = m_earlier[fileListKey].toVariant().toStringList();
    for (const QString& path : m_earlier[unfinishedKey].toVariant().toStringList())
        request.unfinishedFiles << pathOf(path);
}

void ProjectRecord::write(QJsonObject result, const QJsonObject& job, const GenerationRun& run) const
{
    // Until the first file is written, the folder still has the earlier project.
    for (const QString& key :
         {entitiesKey, hiddenKey, screensKey, fileListKey, requestsKey, settingsKey, scriptKey, unfinishedKey}) {
        if (m_earlier.contains(key))
            result[key] = m_earlier[key];
    }
    const QStringList& createdFiles = run.stats.createdFilePaths;
    if (!createdFiles.isEmpty()) {
        const ProjectDesign& design = *run.design;
        const CodeGenerationRequest& request = design.request;
        if (!design.entities.isEmpty()) {
            result[entitiesKey] = ModelDesignSupport::toJson(DataModel::withoutLogins(design.entities));
            result[hiddenKey] = ModelDesignSupport::toJson(HiddenRecords::of(design));
            if (!design.screens.isEmpty())
                result[screensKey] = ScreenDefinition::formatForPrompt(design.screens);
        }
        QStringList unfinished = unfinishedFiles(run, m_folder);
        if (result.contains("error"_L1)) // the README doesn't yet tell the user what has changed
            unfinished << projectReadme().path;
        result[unfinishedKey] = QJsonArray::fromStringList(unfinished);
        result[requestsKey] = QJsonArray::fromStringList(request.earlierRequests + QStringList{request.problemSolving});
        result[settingsKey] = GenerationJob::settings(job);
        if (request.appType == AppType::script)
            result[scriptKey] = m_folder.relativeFilePath(createdFiles.first());
        for (const std::shared_ptr<ProjectPart>& part : run.parts) {
            if (!part->suggestedPaths.isEmpty())
                result[fileListKey] = QJsonArray::fromStringList(part->suggestedPaths);
        }
    }
    result[hashesKey] = withHashesOf(run, m_folder, m_earlier[hashesKey].toObject());
    if (m_earlier.isEmpty() && QFileInfo::exists(m_path))
        moveFile(m_path, freePath(m_path).value_or(m_path));
    writeFile(m_path, Json::pretty(result));
}
