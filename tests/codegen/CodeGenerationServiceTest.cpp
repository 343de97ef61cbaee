#include "codegen/CodeGenerationService.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Action = FailedFilesAction::Kind;
using Kind = CodeGenerationError::Kind;
using testing::Contains;
using testing::ElementsAre;

namespace {
const QString script = u"#!/bin/bash\nmain() {\n  echo \"hällo\"\n}\nmain"_s;

/// Plans two scripts, and a README that has a step of its own.
struct TwoScripts : ScriptedStack
{
    ToolCheck tools = {.name = u"Bash Script"_s};
    bool compiles = true;

    Task<ToolCheck> checkTools(CodeGenerationRequest, std::stop_token) override { co_return tools; }
    QStringList filePlan(const CodeGenerationRequest&) const override
    {
        return {u"run.sh"_s, u"lib/more.sh"_s, u"readme.md"_s};
    }
    QString requirementsPrompt(const CodeGenerationRequest& request) const override { return request.problemSolving; }
    QString filePrompt(const QString& path, const CodeGenerationRequest& request) const override
    {
        return path + u'|' + request.problemSolving;
    }
    Task<StackFinish> finish(QString, QStringList, CodeGenerationRequest, std::stop_token) override
    {
        if (!compiles)
            throw CodeGenerationError(Kind::buildFailed, u"no main"_s);
        co_return StackFinish();
    }
};

struct CodeGenerationServiceTest : testing::Test
{
    QTemporaryDir folder;
    std::stop_source stop;
    std::shared_ptr<TwoScripts> stack = std::make_shared<TwoScripts>();
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<ScriptedModel> model;
    std::shared_ptr<GenerationRun> run;

    void generate(std::deque<std::variant<QString, AIServiceError>> answers,
                  const QList<EntityDefinition>& entities = {})
    {
        model = says(std::move(answers));
        run = std::make_shared<GenerationRun>(GenerationRun{.request = {.appName = u"Hello"_s,
                                                                        .problemSolving = u"Greet"_s,
                                                                        .outputPath = folder.filePath(u"new"_s),
                                                                        .approvedEntities = entities},
                                                            .service = model,
                                                            .delegate = delegate,
                                                            .stop = stop.get_token()});
        await(generateApp(run, {stack}));
    }
    QString path(const QString& name) const { return folder.filePath(u"new/"_s + name); }
};
} // namespace

TEST_F(CodeGenerationServiceTest, WritesWhatWasPlannedAndCountsIt)
{
    generate({u"<think>Hm</think>Say hello."_s, script, script, u"# Hello"_s});
    const QString requirements = u"ORIGINAL USER REQUEST:\nGreet\n\nDETAILED SPECIFICATION (implement ALL of this):\n"
                                 u"Say hello."_s;
    EXPECT_THAT(model->prompts,
                ElementsAre(u"Greet"_s, u"run.sh|"_s + requirements, u"lib/more.sh|"_s + requirements, u""_s));
    EXPECT_EQ(readFile(path(u"lib/more.sh"_s)), script.toUtf8());
    EXPECT_EQ(readFile(path(u"README.md"_s)), "# Hello");
    EXPECT_EQ(run->stats.filesCreated, 2);
    EXPECT_EQ(run->stats.filesFailed, 0);
    EXPECT_EQ(run->stats.totalBytes, 2 * script.toUtf8().size());
    EXPECT_EQ(run->stats.buildValidated, true);
    EXPECT_TRUE(run->stats.endTime);
    EXPECT_THAT(run->stats.createdFilePaths,
                ElementsAre(path(u"run.sh"_s), path(u"lib/more.sh"_s), path(u"README.md"_s)));
}

TEST_F(CodeGenerationServiceTest, KeepsWhatStoodInItsWay)
{
    writeFile(path(u"README.md"_s), "mine");
    writeFile(path(u"other.sh"_s), "if");
    generate({u"Say hello."_s, script, script, u"# Hello"_s});
    EXPECT_EQ(readFile(path(u"README.md"_s)), "# Hello");
    EXPECT_EQ(readFile(path(u"README 2.md"_s)), "mine");
    EXPECT_EQ(readFile(path(u"other.sh"_s)), "if");
}

TEST_F(CodeGenerationServiceTest, ApprovedEntitiesStandInForTheModelsRequirements)
{
    generate({script}, {{u"Guest"_s, u"Guests"_s, {{u"email"_s}, {u"since"_s, {FieldType::Kind::date}, false}}}});
    EXPECT_EQ(
        model->prompts.first(),
        u"run.sh|USER REQUEST:\nGreet\n\nAPPROVED DATA MODELS:\n- Guest:\n  - email: string (required)\n"
        u"  - since: string\n\nGenerate code using EXACTLY these models and screens. Do not add or remove any."_s);
}

TEST_F(CodeGenerationServiceTest, AModelTooSmallForTheRequirementsWritesFromTheDescription)
{
    generate({AIServiceError(AIServiceError::Kind::promptTooLarge, u"too long"_s), script});
    EXPECT_EQ(model->prompts[1], u"run.sh|Greet"_s);
}

TEST_F(CodeGenerationServiceTest, AFailedFileDoesntEndTheRun)
{
    const QString refusal = u"I'm sorry, but I can't help with that request."_s;
    generate({u"Say hello."_s, refusal, refusal, refusal, script});
    EXPECT_EQ(run->stats.filesCreated, 1);
    EXPECT_EQ(run->stats.filesFailed, 1);
    EXPECT_FALSE(QFile::exists(path(u"run.sh"_s)));
    EXPECT_TRUE(QFile::exists(path(u"lib/more.sh"_s)));
    EXPECT_TRUE(QFile::exists(path(u"README.md"_s)));

    generate({u"Say hello."_s, script, script, AIServiceError(AIServiceError::Kind::other, u"no words"_s)});
    EXPECT_EQ(run->stats.filesCreated, 2);
    EXPECT_EQ(run->stats.filesFailed, 1);
    EXPECT_EQ(run->stats.buildValidated, true);
}

TEST_F(CodeGenerationServiceTest, WithoutToolsTheProjectIsMadeButNotChecked)
{
    stack->tools.missingToValidate = u"Install bash."_s;
    generate({u"Say hello."_s, script});
    EXPECT_EQ(run->stats.filesCreated, 2);
    EXPECT_EQ(run->stats.buildValidated, std::nullopt);
    EXPECT_EQ(run->stats.warningMessage, u"Install bash."_s);
    EXPECT_EQ(stack->checks, 0);
}

TEST_F(CodeGenerationServiceTest, EndsWithAnErrorThatTellsAStopFromAFailure)
{
    const auto errorOf = [&](auto answers) {
        try {
            generate(answers);
        } catch (const CodeGenerationError& error) {
            EXPECT_TRUE(run->stats.endTime);
            return error.kind;
        }
        ADD_FAILURE() << "no error";
        return Kind::invalidResponse;
    };
    using Answers = std::deque<std::variant<QString, AIServiceError>>;
    const AIServiceError lost(AIServiceError::Kind::connection, u"gone"_s);
    EXPECT_EQ(errorOf(Answers{u"Say hello."_s, lost}), Kind::connectionFailed) << "a dead server is asked once";
    EXPECT_EQ(model->prompts.size(), 2);
    EXPECT_EQ(errorOf(Answers{AIServiceError(AIServiceError::Kind::cancelled, u"declined"_s)}), Kind::stopped);

    stack->compiles = false;
    EXPECT_EQ(errorOf(Answers{u"Say hello."_s, script}), Kind::buildFailed);
    EXPECT_EQ(run->stats.buildValidated, false) << "although the check had passed";

    stack->tools.missingToCreate = u"Install a generator."_s;
    EXPECT_EQ(errorOf(Answers{script}), Kind::missingPrerequisite);
    stop.request_stop();
    EXPECT_EQ(errorOf(Answers{script}), Kind::stopped);
}
