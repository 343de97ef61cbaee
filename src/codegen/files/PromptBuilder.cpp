/*
 * Turns request data, the design and earlier texts into prompt strings for the model. Nothing is
 * sent here, and the functions don't depend on each other, so they can be called in any order.
 * Each has its own text template from the Qt resources, in a function-local static that's
 * constructed on first use and then shared by later calls. Lists go in as joined text or as JSON
 * arrays.
 */
#include "codegen/files/PromptBuilder.h"

#include "base/text/TextTemplate.h"
#include "codegen/design/entities/ModelDesignSupport.h"

using namespace Qt::StringLiterals;

QString PromptBuilder::buildRequirementsExpansionPrompt(const CodeGenerationRequest& request)
{
    // Only mobile apps use the template below. Every other type gets the data model prompt, and
    // counts as general unless it's purely a backend.
    if (request.appType != AppType::mobileApp) {
        const bool isBackend = request.appType == AppType::backendOnly;
        return ModelDesignSupport::buildPrompt(request.appName, request.problemSolving,
                                               isBackend ? ModelDesignAppType::backend : ModelDesignAppType::general,
                                               request.includeAuth, ModelDesignSupport::earlierModelText(request));
    }
    static const TextTemplate prompt(u":/codegen/detailed-requirements.txt"_s);
    return prompt.fill(
        {{u"purpose"_s, request.problemSolving}, {u"earlierModel"_s, ModelDesignSupport::earlierModelText(request)}});
}

QString PromptBuilder::buildSingleFilePrompt(const ProjectDesign& design, const QString& framework, const QString& path,
                                             const QList<PlannedFile>& plan, const QString& modelContext,
                                             const QString& guidance)
{
    static const TextTemplate prompt(u":/codegen/file.txt"_s);
    // The comparison is case-sensitive, so `path` has to be spelled as in the plan, or the file
    // would be listed among the others.
    QStringList others;
    for (const PlannedFile& file : plan) {
        if (file.path != path)
            others << file.path;
    }
    const QString& competitors = design.request.competitors;
    // `purpose` is the design's requirements here, not `problemSolving` as above. Without
    // competitors, `like` is empty and has no label.
    return prompt.fill({{u"path"_s, path},
                        {u"app"_s, design.request.appName},
                        {u"framework"_s, framework},
                        {u"like"_s, competitors.isEmpty() ? QString() : u"Like: "_s + competitors},
                        {u"otherFiles"_s, others.join(u", ")},
                        {u"purpose"_s, design.requirements},
                        {u"modelContext"_s, modelContext},
                        {u"guidance"_s, guidance}});
}

QString PromptBuilder::buildChangePrompt(const QString& prompt, const QStringList& earlierRequests, const QString& path,
                                         const QString& text, bool isFile)
{
    static const TextTemplate change(u":/codegen/change.txt"_s);
    return change.fill({{u"prompt"_s, prompt},
                        {u"earlierRequests"_s, QJsonArray::fromStringList(earlierRequests)},
                        {u"path"_s, path},
                        {u"text"_s, text.trimmed()},
                        {u"isFile"_s, isFile}});
}

QString PromptBuilder::buildFileListPrompt(const QString& prompt, const QStringList& earlier)
{
    static const TextTemplate list(u":/codegen/file-list.txt"_s);
    // `last()` needs a list that isn't empty, so it's only evaluated in the second branch.
    return earlier.isEmpty() ? prompt
                             : list.fill({{u"prompt"_s, prompt},
                                          {u"earlier"_s, QJsonArray::fromStringList(earlier)},
                                          {u"example"_s, earlier.last()}});
}

QString PromptBuilder::buildCodeContinuationPrompt(const QString& appName, const QString& stackName,
                                                   const QString& path, const QString& code)
{
    static const TextTemplate prompt(u":/codegen/continuation.txt"_s);
    // A negative start counts from the end: of 100 lines, 61 to 100 go in. Shorter code goes in
    // whole. A final newline counts as the start of one more, empty line.
    return prompt.fill(
        {{u"path"_s, path}, {u"app"_s, appName}, {u"stack"_s, stackName}, {u"end"_s, code.section(u'\n', -40)}});
}

QString PromptBuilder::buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors,
                                           const QMap<QString, QString>& relatedFiles)
{
    static const TextTemplate prompt(u":/codegen/error-fix.txt"_s);
    QJsonArray related;
    // QMap iterates in the order of its keys, so the same files give the same prompt.
    for (const auto& [other, otherText] : relatedFiles.asKeyValueRange())
        related << QJsonObject{{u"path"_s, other}, {u"text"_s, otherText}};
    return prompt.fill(
        {{u"path"_s, path}, {u"errors"_s, errors.join(u'\n')}, {u"text"_s, text}, {u"related"_s, related}});
}
