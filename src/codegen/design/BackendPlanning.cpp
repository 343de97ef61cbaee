/*
 * Settles a backend's data model and then its API architecture. Entities come from the design if
 * it already has them, otherwise from the expanded requirements, and failing that from a separate
 * question to the model; newly found ones need the user's approval. The result lives in the design
 * as a list, `entities`, and as text, `modelDesign`. The order matters: the built-in user is added
 * after approval, and the text is rebuilt from the list after that.
 */
#include "codegen/design/BackendPlanning.h"

#include "ai/AIServiceFactory.h"
#include "base/Log.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/design/CompleteDataModel.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/files/PromptBuilder.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
/// The entities in the form that the project stores.
QList<EntityDefinition> fitted(const GenerationRun& run, const QList<EntityDefinition>& entities)
{
    const CodeGenerationRequest& request = run.design->request;
    const std::optional<WebTemplate> webTemplate = run.parts.first()->stack->traits().webTemplate;
    // The template's fields are added first, so the search for mirrored lists sees the entities
    // complete with them.
    return DataModel::withoutMirroredLists(DataModel::withTemplateFields(entities, webTemplate, request.includeAuth),
                                           request.earlierEntities);
}

QList<EntityDefinition> entitiesIn(const GenerationRun& run, const QString& reply)
{
    return fitted(run, DataModel::parseAnswer(reply, run.design->request.includeAuth));
}

Task<ProposedDataModel::Entities> regenerate(std::weak_ptr<GenerationRun> asking, QString feedback,
                                             std::optional<AIProvider> provider)
{
    // Holding the run from here on keeps it alive across the awaits below. If it's already gone,
    // there's nothing to regenerate.
    const std::shared_ptr<GenerationRun> run = asking.lock();
    if (!run)
        co_return std::nullopt;
    // A copy, so the feedback doesn't end up in the design. A second regeneration starts from the
    // original description and carries only its own feedback.
    CodeGenerationRequest request = run->design->request;
    if (!feedback.isEmpty())
        request.problemSolving += u"\n\nUSER FEEDBACK ON DATA MODEL (IMPORTANT - apply these changes):\n"_s + feedback;
    try {
        std::shared_ptr<AIService> service;
        if (provider)
            service = co_await AIServiceFactory::createService(*provider);
        // Without a chosen provider, or if no service could be made for it, the run's own service
        // is asked.
        if (service)
            run->log(u"Using %1 for model regeneration..."_s.arg(info(*provider).displayName));
        else
            service = run->service;
        const QString reply =
            co_await askForText(run, service, PromptBuilder::buildRequirementsExpansionPrompt(request));
        const QList<EntityDefinition> entities = fitted(*run, completeDataModel(request, reply));
        run->log(u"✓ Model regenerated with %1 entities"_s.arg(entities.size()));
        co_return entities;
    } catch (const Error& error) {
        // The failure ends here as a warning, and the empty result tells the caller that there's
        // no new proposal.
        run->log(u"⚠ Failed to regenerate model: "_s + error.message(), GenerationLogStyle::warning);
    }
    co_return std::nullopt;
}

Task<QList<EntityDefinition>> askForApproval(std::shared_ptr<GenerationRun> run, QList<EntityDefinition> entities)
{
    const QStringList names = namesOf(entities);
    run->log(u"✓ Found %1 entity/entities: %2"_s.arg(names.size()).arg(names.join(u", ")));
    run->delegate->generationDidProgress(qtTrId("codeGen.modelApproval"), qtTrId("codeGen.waitingForApproval"),
                                         u"Please review and approve the data model"_s);
    // The delegate receives this callback and is itself owned by the run. A shared pointer in it
    // could keep the run alive in a cycle, so it holds a weak one.
    const ProposedDataModel proposal{entities, std::bind_front(regenerate, std::weak_ptr(run))};
    const ProposedDataModel::Entities approved =
        co_await run->delegate->generationDidParseEntities(proposal, run->stop);
    // Having no list means that the user cancelled, which ends the run. An empty list is an
    // approval and passes.
    if (!approved)
        throw CodeGenerationError(CodeGenerationError::Kind::stopped, u"Model approval cancelled by user"_s);
    run->log(u"✓ Data model approved with %1 entities"_s.arg(approved->size()));
    co_return *approved;
}

Task<> planDataModel(std::shared_ptr<GenerationRun> run, QString expansion)
{
    ProjectDesign& design = *run->design;
    // Entities that are already there are taken over without asking the model or the user.
    if (!design.entities.isEmpty()) {
        run->log(u"✓ Using pre-approved data model with %1 entities"_s.arg(design.entities.size()));
        co_return;
    }
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.parsingModel"),
                                         u"Extracting data entities from requirements"_s);
    const std::optional<WebTemplate> webTemplate = run->parts.first()->stack->traits().webTemplate;
    logLine(u"🎯 [Quorin] App type: %1, webTemplate: %2"_s.arg(caseName(design.request.appType),
                                                               webTemplate ? caseName(*webTemplate) : u"nil"));
    const QList<EntityDefinition> entities = fitted(*run, completeDataModel(design.request, expansion));
    if (!entities.isEmpty()) {
        design.entities = co_await askForApproval(run, entities);
        co_return;
    }
    run->log(u"⚠ No entities found in requirements, falling back to LLM model design"_s, GenerationLogStyle::warning);
    // The answer is stored before it's parsed. If no entity can be read from it, the text alone
    // remains as the data model, and nobody is asked for approval.
    design.modelDesign = co_await askAbout(run, Topic::dataModel);
    run->log(u"✓ Data models designed by AI"_s);
    if (const QList<EntityDefinition> designed = entitiesIn(*run, design.modelDesign); !designed.isEmpty())
        design.entities = co_await askForApproval(run, designed);
}

/// Adds the built-in user. If no entity could be read, adds the user only to `modelDesign`, because an entity list with
/// nothing but the user would look complete.
void addAuthUser(GenerationRun& run)
{
    ProjectDesign& design = *run.design;
    // One more try to read entities, since planBackend may have asked for a new design text after
    // planDataModel returned.
    if (design.entities.isEmpty())
        design.entities = entitiesIn(run, design.modelDesign);
    // Counted before the user is added, to tell below whether the list grew. Going from 3 to 4
    // entities is logged; staying at 3 isn't.
    const qsizetype entityCount = design.entities.size();
    if (design.entities.isEmpty())
        design.modelDesign += u"\n\n"_s + DataModel::designText({EntityDefinition::authUser()});
    else
        design.entities = DataModel::withAuthUser(design.entities);
    const bool isNew = design.request.earlierEntities.isEmpty();
    if (isNew && (entityCount == 0 || design.entities.size() > entityCount))
        run.log(u"✓ Added authentication User entity"_s);
}
} // namespace

Task<> planBackend(std::shared_ptr<GenerationRun> run, QString expansion)
{
    ProjectDesign& design = *run->design;
    co_await planDataModel(run, expansion);
    if (design.entities.isEmpty() && design.modelDesign.isEmpty()) // for example, if the user approved an empty list
        design.modelDesign = co_await askAbout(run, Topic::dataModel);
    // Has to come before the text is rebuilt, or the user would be missing from it.
    if (design.request.includeAuth)
        addAuthUser(*run);
    // Replaces the model's own wording, so that text and list agree. Without entities, that
    // wording stays, with the user appended if the project has authentication.
    if (!design.entities.isEmpty())
        design.modelDesign = DataModel::designText(design.entities);
    run->log(u"✓ Data models ready"_s);

    // A stack without an architecture prompt is done here, and `architecture` keeps its value.
    if (run->parts.first()->stack->prompt(Topic::architecture).isEmpty())
        co_return;
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.planningApi"),
                                         u"Designing REST API endpoints and structure"_s);
    design.architecture = co_await askAbout(run, Topic::architecture);
    run->log(u"✓ API architecture planned"_s);
}
