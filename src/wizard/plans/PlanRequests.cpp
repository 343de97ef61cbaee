/*
 * Builds prompts for entities and screens, sends them through `reply`, and parses the answers.
 * First requests and refinements share the same parsing, and differ in their prompts. Screens
 * build on the approved entities, so those have to be in the request by then. An Error reaches the
 * caller, except from `parseScreens`, which falls back on a built-in pattern.
 */
#include "wizard/plans/PlanRequests.h"

#include "base/Log.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "generators/mobile/MobileDesignPrompts.h"
#include "wizard/ServiceFor.h"

using namespace Qt::StringLiterals;

namespace {
/// Asks the model. If there's no answer, `failure` goes to the system log.
Task<QString> reply(QString prompt, QString request, ModelChoice model, QString failure, std::stop_token stop)
try {
    // The try block covers this line too, so a model that can't be used is logged like a failed
    // request.
    const std::shared_ptr<AIService> service = co_await serviceFor(model);
    const FormattingContext context{.appName = u"Quorin"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .background = Background::code,
                                    .subjects = {request},
                                    .benefitsFromReasoning = true};
    co_return co_await service->formatText(prompt, context, stop);
} catch (const Error&) {
    // A request that was stopped on purpose isn't logged as a failure, but its error still reaches
    // the caller.
    if (!stop.stop_requested())
        logLine(failure);
    throw;
}

QList<EntityDefinition> entitiesIn(const QString& reply, const CodeGenerationRequest& request)
{
    const bool isFullStack = request.appType == AppType::fullStack;
    // The parser gets a web template only for a full-stack app. The auth flag doesn't count for a
    // mobile app: with `includeAuth` set, the last argument is true for `backendOnly` and false
    // for `mobileApp`.
    return DataModel::withBoardStatus(
        request,
        DataModel::parseEntitiesFromRequirements(reply, isFullStack ? std::optional(request.webTemplate) : std::nullopt,
                                                 request.includeAuth && request.appType != AppType::mobileApp));
}

ScreenDesignResult screensIn(const QString& reply, const CodeGenerationRequest& request)
{
    // Leaves `matchedPattern` empty, which marks the screens as the model's own. Without approved
    // entities, `primaryModel` keeps its default, `Item`; with `User` and `Post`, it becomes
    // `User`.
    ScreenDesignResult result{ScreenDefinition::parseFromDesign(reply)};
    if (!request.approvedEntities.isEmpty())
        result.primaryModel = request.approvedEntities.first().name;
    return result;
}
} // namespace

Task<QList<EntityDefinition>> PlanRequests::parseEntities(CodeGenerationRequest request, ModelChoice model,
                                                          std::stop_token stop)
{
    // Any other type, such as full-stack, counts as general.
    const ModelDesignAppType kind = request.appType == AppType::mobileApp     ? ModelDesignAppType::mobile
                                    : request.appType == AppType::backendOnly ? ModelDesignAppType::backend
                                                                              : ModelDesignAppType::general;
    const QString prompt =
        ModelDesignSupport::buildPrompt(request.appName, request.problemSolving, kind, request.includeAuth);
    co_return entitiesIn(
        co_await reply(prompt, request.problemSolving, model, u"❌ [ModelGen] Entity parsing failed"_s, stop), request);
}

Task<QList<EntityDefinition>> PlanRequests::refineEntities(CodeGenerationRequest request,
                                                           QList<EntityDefinition> currentEntities, QString feedback,
                                                           ModelChoice model, std::stop_token stop)
{
    // This prompt contains the current entities, but neither the kind of app nor the auth flag.
    // `entitiesIn` still applies the request's settings to the reply.
    const QString prompt = ModelDesignSupport::buildModelRefinementPrompt(request.appName, request.problemSolving,
                                                                          currentEntities, feedback);
    co_return entitiesIn(
        co_await reply(prompt, request.problemSolving, model, u"❌ [Quorin] Entity refinement failed"_s, stop),
        request);
}

Task<ScreenDesignResult> PlanRequests::parseScreens(CodeGenerationRequest request, ModelChoice model,
                                                    std::stop_token stop)
{
    const ProjectDesign design{
        .request = request, .modelDesign = DataModel::designText(request.approvedEntities, &FieldType::text) + u'\n'};
    // Stays empty if the request fails, so that one fallback below serves both failed requests and
    // replies without screens.
    QString text;
    try {
        text = co_await reply(MobileDesignPrompts::getScreenDesignPrompt(design), request.problemSolving, model,
                              u"❌ [Quorin] Screen design failed"_s, stop);
    } catch (const Error&) {
        // a built-in pattern is used instead
    }
    ScreenDesignResult result = screensIn(text, request);
    // A stopped request can get here too, but `PlanView` then drops the result.
    if (result.screens.isEmpty()) {
        // The result of the search is dereferenced unchecked, so the library must keep a pattern
        // with this ID.
        const ScreenPattern& list = *std::ranges::find(ScreenPattern::library(), u"crud_list"_s, &ScreenPattern::id);
        result.matchedPattern = ScreenPattern::findBestMatch(request.problemSolving).value_or(list);
        // Uses the model name that `screensIn` has set. The caller can tell from `matchedPattern`
        // that these screens aren't an answer to its prompt.
        result.screens = result.matchedPattern->generateScreens(result.primaryModel);
    }
    co_return result;
}

Task<ScreenDesignResult> PlanRequests::refineScreens(CodeGenerationRequest request,
                                                     QList<ScreenDefinition> currentScreens, QString feedback,
                                                     ModelChoice model, std::stop_token stop)
{
    // There's no fallback here: an error goes to the caller, and a reply without screens gives an
    // empty list, so that the user's present screens can stay.
    const QString prompt =
        MobileDesignPrompts::getScreenRefinementPrompt({.request = request, .screens = currentScreens}, feedback);
    co_return screensIn(
        co_await reply(prompt, request.problemSolving, model, u"❌ [Quorin] Screen refinement failed"_s, stop),
        request);
}
