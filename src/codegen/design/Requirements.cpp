/*
 * Sets the design's requirements in one of three ways: from the approved entities, from the
 * model's expansion, or not at all, which leaves the user's own description in place. The returned
 * text is empty unless the model has replied, and planning reads entities from it.
 */
#include "codegen/design/Requirements.h"

#include "codegen/files/ProjectFiles.h"
#include "codegen/files/PromptBuilder.h"

using namespace Qt::StringLiterals;

namespace {
QString approvedModel(const CodeGenerationRequest& request)
{
    const bool isMobile = request.appType == AppType::mobileApp; // its records have real dates and references
    QStringList lines = {u"APPROVED DATA MODELS:"_s};
    for (const EntityDefinition& entity : request.approvedEntities) {
        lines << u"- %1:"_s.arg(entity.name);
        for (const FieldDefinition& field : entity.fields)
            lines << u"  - %1: %2"_s.arg(field.name, isMobile ? field.type.text() : field.type.jsType()) +
                         (field.isRequired ? u" (required)"_s : u""_s);
    }
    // The line break at the start adds to the one from join(), which leaves a blank line between
    // the sections.
    if (!request.approvedScreens.isEmpty())
        lines << u"\nAPPROVED SCREENS:"_s;
    for (const ScreenDefinition& screen : request.approvedScreens)
        lines << u"- %1: %2"_s.arg(screen.name, screen.purpose);
    return lines.join(u'\n');
}

/// A request like "save the list in a file, too" is about the existing script, so the model has to see it.
QString withEarlierScript(const GenerationRun& run, const QString& prompt)
{
    const ProjectPart& part = *run.parts.first();
    // Only stacks that plan nothing get the earlier text, and only if there was an earlier
    // request.
    if (run.design->request.earlierRequests.isEmpty() || part.stack->traits().planning != Planning::nothing)
        return prompt;
    // The first planned file is taken as the script, so such a stack must plan at least one.
    const PlannedFile script = part.stack->plan({}).first();
    const QString text = earlierText(run, part, script);
    return text.isEmpty() ? prompt
                          : PromptBuilder::buildChangePrompt(prompt, run.design->request.earlierRequests,
                                                             earlierName(run, script), text, false);
}
} // namespace

Task<QString> expandRequirements(std::shared_ptr<GenerationRun> run)
{
    ProjectDesign& design = *run->design;
    const CodeGenerationRequest& request = design.request;
    // The model isn't asked at all here. The empty result does no harm, because the design's
    // entities start out as the approved ones and needn't be read from an expansion.
    if (!request.approvedEntities.isEmpty()) {
        design.requirements = u"USER REQUEST:\n"_s + request.problemSolving + u"\n\n"_s + approvedModel(request) +
                              u"\n\nGenerate code using EXACTLY these models and screens. Do not add or remove any."_s;
        co_return {};
    }

    const QString prompt = run->parts.first()->stack->prompt(Topic::requirements);
    // A stack without a prompt for this topic works with the description as it is.
    if (prompt.isEmpty())
        co_return {};
    CodeGenerationServiceDelegate& user = *run->delegate;
    user.generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.analyzingRequirements"),
                               u"Expanding user requirements into detailed specification"_s);
    try {
        const QString expansion = co_await askForText(run, run->service, withEarlierScript(*run, prompt));
        user.generationDidLog(u"✓ Requirements analyzed"_s);
        // Assigned only after the reply has arrived, so a failed request leaves the description
        // untouched. The user's words stay on top, followed by the expansion.
        design.requirements = u"ORIGINAL USER REQUEST:\n"_s + request.problemSolving +
                              u"\n\nDETAILED SPECIFICATION (implement ALL of this):\n"_s + expansion;
        co_return expansion;
    } catch (const AIServiceError& error) {
        // Only a prompt that is too large can be made up for by going on without the expansion.
        // Other errors go to the caller.
        if (error.kind != AIServiceError::Kind::promptTooLarge)
            throw;
        user.generationDidLog(u"⚠ Context too small for requirements expansion, using original requirements"_s);
    }
    co_return {};
}
