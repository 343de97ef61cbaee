#include "generators/backend/BackendPrompts.h"

#include "base/text/Text.h"
#include "codegen/files/PromptBuilder.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"
#include "generators/backend/EntityFields.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;
using BackendTemplates::fill;

namespace {
QJsonArray knownFields(const ProjectDesign& design, const ProjectPart& part)
{
    const EntityFields entities = entityFields(design, part);
    QJsonArray lines;
    for (const auto& [entity, fields] : entities.asKeyValueRange()) {
        QStringList described;
        for (const auto& [name, type] : fields.asKeyValueRange())
            described << u"%1 (%2)"_s.arg(name, type);
        lines << u"%1: %2"_s.arg(entity, described.join(u", "));
    }
    return lines;
}

QJsonObject valuesFor(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part)
{
    QString schema;
    QString modelFile;
    for (const PlannedFile& other : part.plan) {
        if (other.role == FileRole::schema)
            schema = part.texts.value(other.path);
        if (other.role == FileRole::model && other.subject == file.subject && part.owns(other.path))
            modelFile = QFileInfo(other.path).baseName();
    }
    QJsonObject values = BackendValues::of(design);
    values[u"file"_s] = QJsonObject{{u"path"_s, file.path},
                                    {u"subject"_s, file.subject},
                                    {u"route"_s, inLowerCase(file.subject)},
                                    {u"modelFile"_s, modelFile},
                                    {u"isModel"_s, file.role == FileRole::model},
                                    {u"isPayload"_s, file.role == FileRole::payload},
                                    {u"isRepository"_s, file.role == FileRole::repository},
                                    {u"isService"_s, file.role == FileRole::service},
                                    {u"name"_s, QFileInfo(file.path).fileName()},
                                    {u"isRoute"_s, file.role == FileRole::route}};
    values[u"schema"_s] = schema;
    values[u"knownFields"_s] = knownFields(design, part);
    values[u"plannedFiles"_s] = BackendValues::pathsOf(part.plan);
    return values;
}

bool isCode(const CodeGenerationRequest& request, const QString& path)
{
    const QStringView modelPath = traitsOf(request.backendFramework).entityFiles.front().path;
    return QFileInfo(path).suffix() == QFileInfo(modelPath.toString()).suffix();
}
} // namespace

QString BackendPrompts::planning(const ProjectDesign& design, Topic topic)
{
    const CodeGenerationRequest& request = design.request;
    if (topic == Topic::requirements)
        return PromptBuilder::buildRequirementsExpansionPrompt(request);
    QJsonObject values = BackendValues::of(design);
    if (topic == Topic::dataModel)
        return fill(u"prompts/data-model.txt"_s, values);
    if (topic == Topic::architecture && request.appType == AppType::backendOnly)
        return fill(u"prompts/architecture.txt"_s, values);
    if (topic != Topic::fileList)
        return {};
    values[u"fixedFiles"_s] = BackendValues::pathsOf(BackendPlan::fixedFiles(design));
    return fill(request, u"prompts/file-list.txt"_s, values);
}

Ladder BackendPrompts::file(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part,
                            const QString& toolVersion)
{
    const CodeGenerationRequest& request = design.request;
    QJsonObject values = valuesFor(design, file, part);
    if (!isCode(request, file.path)) {
        const QString name = file.role == FileRole::schema ? u"prompts/schema.txt"_s : u"prompts/configuration.txt"_s;
        return {QStringList(3, fill(name, values))};
    }

    values[u"toolVersion"_s] = toolVersion;
    values[u"contract"_s] = fill(request, u"prompts/contract.txt"_s, values);
    values[u"guidance"_s] = fill(request, u"prompts/guidance.txt"_s, values);
    const QString framework = displayName(request.backendFramework).toString();
    const QString guidance = fill(u"prompts/guidance.txt"_s, values);
    const auto withContext = [&](const QString& context) {
        return PromptBuilder::buildSingleFilePrompt(design, framework, file.path, part.plan, context, guidance);
    };
    const QString routes =
        design.architecture.isEmpty() ? QString() : u"\n\nAPI ARCHITECTURE:\n"_s + design.architecture;
    return {
        {withContext(design.modelDesign + routes), withContext({}), fill(request, u"prompts/minimal.txt"_s, values)}};
}
