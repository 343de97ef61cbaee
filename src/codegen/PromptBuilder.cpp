/*
 * Fills the prompt templates that don't depend on a stack: for detailed requirements, for the rest
 * of a cut-off file, and for repairing a file. Each template is loaded on first use and then kept.
 */
#include "codegen/PromptBuilder.h"

#include "base/TextTemplate.h"
#include "codegen/ModelDesignSupport.h"
#include "codegen/RelatedFiles.h"

using namespace Qt::StringLiterals;

namespace {
bool missesMethod(const QString& errors)
{
    const QString lower = errors.toLower();
    // The patterns are in lower case to match the lowered text. "Method foo not found" matches,
    // and so do the two parts when they come from different errors, as the caller joins all of
    // them.
    return lower.contains(u"isn't defined") || lower.contains(u"undefined name") ||
           (lower.contains(u"method") && lower.contains(u"not found"));
}
} // namespace

QString PromptBuilder::buildRequirementsExpansionPrompt(const CodeGenerationRequest& request)
{
    if (request.appType == AppType::backendOnly)
        return ModelDesignSupport::buildPrompt(request.appName, request.problemSolving, ModelDesignAppType::backend);
    static const TextTemplate prompt(u":/codegen/specification.txt"_s);
    return prompt.fill({{u"purpose"_s, request.problemSolving}});
}

QString PromptBuilder::buildCodeContinuationPrompt(const QString& appName, const QString& stackName,
                                                   const QString& path, const QString& code)
{
    static const TextTemplate prompt(u":/codegen/continuation.txt"_s);
    // Passes on just the last 40 lines. A final line break counts as starting one more, empty
    // line.
    return prompt.fill(
        {{u"path"_s, path}, {u"app"_s, appName}, {u"stack"_s, stackName}, {u"end"_s, code.section(u'\n', -40)}});
}

QString PromptBuilder::buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors,
                                           const QMap<QString, QString>& relatedFiles)
{
    static const TextTemplate prompt(u":/codegen/error-fix.txt"_s);
    QJsonArray related;
    // Models and services get twice the room of other files in the prompt.
    for (const auto& [other, otherText] : relatedFiles.asKeyValueRange())
        related << QJsonObject{{u"path"_s, other},
                               {u"text"_s, excerpt(otherText, isModelOrService(other) ? 5000 : 2500)}};
    // The hint about missing methods is given only along with related files.
    return prompt.fill({{u"path"_s, path},
                        {u"errors"_s, errors.join(u'\n')},
                        {u"text"_s, text},
                        {u"related"_s, related},
                        {u"missesMethod"_s, !related.isEmpty() && missesMethod(errors.join(u'\n'))}});
}
