/*
 * Runs the app generation for a backend-only request and checks how it arrives at a data model, an
 * architecture and a file list. generate() queues the model's answers, builds a fresh design and
 * run, and waits for the end. The tests then compare the prompts that were sent, the lines logged
 * by the delegate and the resulting design. A test that needs another approval, logins or earlier
 * entities sets those members before it calls generate().
 */
#include "codegen/design/BackendPlanning.h"

#include "codegen/CodeGenerationError.h"
#include "codegen/CodeGenerationService.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::Contains;
using testing::ElementsAre;

namespace {
QString modelOf(const QString& entity)
{
    return uR"({"entities": [{"name": "%1", "fields": [{"name": "title", "type": "string"}]}]})"_s.arg(entity);
}

/// Its prompts are the names of their topics. It plans the files that the model suggests.
struct PlannedStack : ScriptedStack
{
    using ScriptedStack::ScriptedStack;

    // Uses the topic's number as an index, so the words must stay in the order of the Topic
    // values. This lets tests compare whole prompt sequences as short names.
    QString prompt(Topic topic) const override
    {
        return u"requirements dataModel architecture screens fileList"_s.split(u' ').at(int(topic));
    }
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override { return {{suggestedPaths.value(0)}}; }
    // Fixed text needs no answer from the model, so writing the files adds nothing to the recorded
    // prompts.
    FileSource source(const PlannedFile&, const ProjectPart&) const override { return FixedText{u"true"_s}; }
};

struct BackendPlanningTest : testing::Test
{
    QTemporaryDir folder;
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<ScriptedModel> model;
    std::shared_ptr<GenerationRun> run;
    bool includeAuth = false;
    QList<EntityDefinition> earlier;

    // Takes only the answers for the data model, because those for the architecture and the file
    // list are appended here. Answers are used in order, so one too many or too few would shift
    // the later ones. The design and run are replaced by each call, but the delegate stays.
    // Exceptions of the run reach the caller.
    void generate(std::deque<std::variant<QString, AIServiceError>> answers,
                  const QList<EntityDefinition>& approved = {})
    {
        const auto design =
            std::make_shared<ProjectDesign>(CodeGenerationRequest{.appName = u"Shelf"_s,
                                                                  .problemSolving = u"Keep {my} books"_s,
                                                                  .appType = AppType::backendOnly,
                                                                  .includeAuth = includeAuth,
                                                                  .outputPath = folder.path(),
                                                                  .approvedEntities = approved,
                                                                  .earlierEntities = earlier});
        const auto stack = std::make_shared<PlannedStack>(design);
        stack->ownTraits.planning = Planning::backend;
        answers.push_back(u"GET /book"_s);
        answers.push_back(u"- run.sh"_s);
        model = says(answers);
        run = std::make_shared<GenerationRun>(design, model, delegate);
        await(generateApp(run, {stack}));
    }
};
} // namespace

TEST_F(BackendPlanningTest, ExtractsEntitiesForApproval)
{
    // The braces in the model's thoughts must not be taken for the start of the JSON. Since the
    // entities are found in the first answer, no dataModel prompt follows.
    generate({u"<think>{hm}</think>"_s + modelOf(u"Book"_s)});
    EXPECT_THAT(model->prompts, ElementsAre(u"requirements"_s, u"architecture"_s, u"fileList"_s));
    EXPECT_EQ(run->design->modelDesign, u"DATA MODELS:\n- Book:\n  - title (string)"_s);
    EXPECT_EQ(run->design->architecture, u"GET /book"_s);
    // Takes the ten lines that follow the end of the analysis, which also fixes their order.
    EXPECT_THAT(delegate->log.mid(delegate->log.indexOf(u"✓ Requirements analyzed"_s) + 1, 10),
                ElementsAre(u"Extracting data entities from requirements"_s, u"✓ Found 1 entity/entities: Book"_s,
                            u"Please review and approve the data model"_s, u"✓ Data model approved with 1 entities"_s,
                            u"✓ Data models ready"_s, u"Designing REST API endpoints and structure"_s,
                            u"✓ API architecture planned"_s, u"Asking AI to plan the file structure"_s,
                            u"Files to create (2):"_s, u"  • run.sh"_s));
}

TEST_F(BackendPlanningTest, ReusesApprovedEntities)
{
    // Entities approved beforehand skip both the requirements prompt and the approval, so no
    // callback is needed.
    delegate->approve = nullptr;
    generate({}, EntityDefinition::parseFromJSON(modelOf(u"Book"_s)));
    EXPECT_THAT(model->prompts, ElementsAre(u"architecture"_s, u"fileList"_s));
    EXPECT_THAT(delegate->log, Contains(u"✓ Using pre-approved data model with 1 entities"_s));
}

TEST_F(BackendPlanningTest, FieldsAddedLaterAreOptional)
{
    earlier = EntityDefinition::parseFromJSON(modelOf(u"Book"_s));
    QList<EntityDefinition> entities = earlier;
    // The new field isn't in the earlier entities. The run has to make it optional and leave title
    // as it was, so the expected list is adjusted only after the run has received the original.
    entities.first().fields << FieldDefinition{u"shelf"_s};
    generate({}, entities);
    entities.first().fields.last().isRequired = false;
    EXPECT_EQ(run->design->entities, entities);
}

TEST_F(BackendPlanningTest, RequestsADataModelWhenEntitiesAreMissing)
{
    // Approving an empty list isn't a rejection: the run goes on and asks for a data model. The
    // loop gets there in two ways, with an answer that has no entities and with a Book that the
    // approval drops. The free text given next names no entity either, so it's kept as the design
    // unchanged.
    delegate->approve = [](const ProposedDataModel&) { return QList<EntityDefinition>(); };
    for (const QString& expansion : {u"Books, I suppose."_s, modelOf(u"Book"_s)}) {
        generate({expansion, u"A table of books"_s});
        EXPECT_EQ(model->prompts.value(1), u"dataModel"_s);
        EXPECT_EQ(run->design->modelDesign, u"A table of books"_s);
        EXPECT_TRUE(run->design->entities.isEmpty());
    }
}

TEST_F(BackendPlanningTest, ParsesDataModelsFromText)
{
    // Entities are also read from headings and lists, which saves the dataModel prompt. The type
    // date ends up as string.
    generate({u"### Lesson\n- day: date\n\n### Pupil\n- name: string"_s});
    EXPECT_THAT(model->prompts, ElementsAre(u"requirements"_s, u"architecture"_s, u"fileList"_s));
    EXPECT_EQ(run->design->modelDesign, u"DATA MODELS:\n- Lesson:\n  - day (string)\n- Pupil:\n  - name (string)"_s);

    // Here the first answer has no entities, so the dataModel prompt is sent and its answer is
    // parsed and rewritten in the common layout.
    generate({u"Books, I suppose."_s, u"- Book: title (string)"_s});
    EXPECT_THAT(model->prompts, ElementsAre(u"requirements"_s, u"dataModel"_s, u"architecture"_s, u"fileList"_s));
    EXPECT_EQ(run->design->modelDesign, u"DATA MODELS:\n- Book:\n  - title (string)"_s);
}

TEST_F(BackendPlanningTest, RegeneratesTheDataModelOnRequest)
{
    ProposedDataModel kept;
    // The first attempt meets the queued "busy" error and returns nothing, which leaves the
    // proposal usable for a second one. That one gets the Novel model, and returning it approves
    // it.
    delegate->approve = [&](const ProposedDataModel& proposal) {
        kept = proposal;
        EXPECT_EQ(await(proposal.onRegenerate(u"Too large"_s, {})), std::nullopt);
        return await(proposal.onRegenerate(u"Call it Novel"_s, {}));
    };
    generate({modelOf(u"Book"_s), AIServiceError(AIServiceError::Kind::other, u"busy"_s), modelOf(u"Novel"_s)});
    // Prompt 0 is the analysis and prompt 1 the failed attempt, so prompt 2 is the second attempt.
    // It carries only its own feedback, and the braces in the description aren't treated as a
    // placeholder.
    EXPECT_THAT(
        model->prompts.value(2).toStdString(),
        testing::HasSubstr("DESCRIPTION: Keep {my} books\n\nUSER FEEDBACK ON DATA MODEL (IMPORTANT - apply these "
                           "changes):\nCall it Novel\n\nYOUR TASK:"));
    EXPECT_THAT(delegate->log, Contains(u"⚠ Failed to regenerate model: busy"_s));
    EXPECT_EQ(run->design->entities.value(0).name, u"Novel"_s);

    // A proposal can outlive its run. Calling it then has to return nothing instead of using the
    // run.
    run.reset();
    EXPECT_EQ(await(kept.onRegenerate({}, {})), std::nullopt);
}

TEST_F(BackendPlanningTest, StopsAfterDataModelRejection)
{
    // Unlike an empty list, no list at all means rejection. It ends the run before the
    // architecture prompt.
    delegate->approve = [](const ProposedDataModel&) { return std::nullopt; };
    EXPECT_THROW(generate({modelOf(u"Book"_s)}), CodeGenerationError);
    EXPECT_EQ(model->prompts.size(), 1);
}

TEST_F(BackendPlanningTest, AddsLoginFieldsToTheUserEntity)
{
    includeAuth = true;
    generate(
        {u"DATA MODELS:\n- USER: Email (int), password (text), password_hash (text), nick (text)\n- Book: owner (USER)"_s});
    // The result equals the standard login entity plus nick, so the model's own email and password
    // fields add nothing to it. USER becomes User in the entity and in the reference from Book.
    EntityDefinition user = EntityDefinition::authUser();
    user.fields << FieldDefinition{.name = u"nick"_s, .isRequired = false};
    ASSERT_EQ(run->design->entities.size(), 2);
    EXPECT_EQ(run->design->entities.first(), user);
    EXPECT_EQ(run->design->entities.last().fields.first().type.entity, u"User"_s);
}

TEST_F(BackendPlanningTest, AddsAUserEntityIfLoginsAreRequired)
{
    includeAuth = true;
    // Book refers to a User that the model hasn't defined. The missing entity is added after Book.
    generate({u"Books, I suppose."_s, u"DATA MODELS:\n- Book: owner (User)"_s});
    ASSERT_EQ(run->design->entities.size(), 2);
    EXPECT_EQ(run->design->entities.first().fields.first().type.entity, u"User"_s);
    EXPECT_THAT(delegate->log, Contains(u"✓ Added authentication User entity"_s));

    // With no entities to extend, the User section is appended to the text of the design, and the
    // list stays empty.
    generate({u"Books, I suppose."_s, u"A table of books"_s});
    EXPECT_TRUE(run->design->entities.isEmpty());
    EXPECT_THAT(run->design->modelDesign.toStdString(),
                testing::StartsWith("A table of books\n\nDATA MODELS:\n- User:\n  - email"));
}
