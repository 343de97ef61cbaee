/*
 * Runs whole generations against a scripted model and scripted stacks in a temporary folder, then
 * compares files, prompts and statistics with what was expected. A test arranges the stack, calls
 * generate() with the model's replies in order, and reads the results from run, model and
 * delegate. Each generate() makes a new model and run, while the folder, design, stack, delegate
 * and stop source live on, so a second call in one test meets the files and settings of the first.
 * The last scripted reply is given again when more prompts follow, so a short list can serve a
 * whole run.
 */
#include "codegen/CodeGenerationService.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"
#include "support/FullDisk.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Action = FailedFilesAction::Kind;
using Kind = CodeGenerationError::Kind;
using Outcome = BuildResult::Outcome;
using testing::Contains;
using testing::ElementsAre;

namespace {
// The ä takes two bytes in UTF-8, so counting characters instead of bytes would give a wrong
// total. There's no line break at the end, which lets the tests see that one is added.
const QString script = u"#!/bin/bash\nmain() {\n  echo \"hällo\"\n}\nmain"_s;

const QString readme = u"# Hello"_s;

/// Plans two scripts, and a README as a separate step.
struct TwoScripts : ScriptedStack
{
    ToolCheck tools = {.name = u"Bash Script"_s};
    QStringList scaffoldFiles = {};
    bool compiles = true;

    using ScriptedStack::ScriptedStack;

    Task<ToolCheck> checkTools(std::stop_token) override { co_return tools; }
    // The folder is taken by value because a coroutine keeps its own copy of such a parameter,
    // while a reference could dangle after a suspension. The returned paths are the files made by
    // the tool in this run, and those may be overwritten without a backup.
    Task<Scaffold> scaffold(QString folder, std::stop_token) override
    {
        for (const QString& path : scaffoldFiles)
            writeFile(QDir(folder).filePath(path), "from the tool");
        co_return Scaffold{folder, scaffoldFiles};
    }
    QString prompt(Topic topic) const override
    {
        return topic == Topic::requirements ? request().problemSolving : QString();
    }
    QList<PlannedFile> plan(const QStringList&) const override
    {
        // The plan names the readme itself, in lower case. The run is still expected to list
        // README.md once, after the scripts, and to leave it out of filesCreated.
        return {{u"run.sh"_s}, {u"lib/more.sh"_s}, {u"readme.md"_s}};
    }
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override
    {
        // This prompt consists of the names of the texts made so far, which shows what the part
        // holds by then. The second value is the text to use when the model gives nothing usable.
        if (file.role == FileRole::readme)
            return Ladder{{part.texts.keys().join(u' ')}, u"# Standard"_s};
        // The same prompt three times gives a script three attempts, and with no fallback text it
        // fails after the third. Path and requirements are both in the prompt so that a test can
        // check them, as in run.sh|Greet.
        return Ladder{QStringList(3, file.path + u'|' + design().requirements)};
    }
    Task<StackFinish> finish(ProjectPart, std::stop_token) override
    {
        if (!compiles)
            throw CodeGenerationError(Kind::buildFailed, u"no main"_s);
        co_return StackFinish();
    }
};

// The folder is declared before the run and the model and so destroyed after them. Its destructor
// removes the generated files.
struct CodeGenerationServiceTest : testing::Test
{
    QTemporaryDir folder;
    std::stop_source stop;
    std::shared_ptr<ProjectDesign> design;
    std::shared_ptr<TwoScripts> stack;
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<ScriptedModel> model;
    std::shared_ptr<GenerationRun> run;

    CodeGenerationServiceTest() { order({}); }

    // Replaces design and stack together, since the stack is built on the design. Call it before
    // changing the stack or making a part(), or those would still refer to the former design.
    void order(const QList<EntityDefinition>& entities)
    {
        design = std::make_shared<ProjectDesign>(CodeGenerationRequest{.appName = u"Hello"_s,
                                                                       .problemSolving = u"Greet"_s,
                                                                       .outputPath = folder.filePath(u"new"_s),
                                                                       .approvedEntities = entities});
        stack = std::make_shared<TwoScripts>(design);
    }
    // Waits for the whole run and lets its exception through to the caller. Empty stacks stand for
    // the fixture's own TwoScripts. run is set before the wait, so its statistics can be read
    // after a failure too.
    void generate(std::deque<std::variant<QString, AIServiceError>> answers, const Stacks& stacks = {})
    {
        model = says(std::move(answers));
        run = std::make_shared<GenerationRun>(design, model, delegate, stop.get_token());
        await(generateApp(run, stacks.isEmpty() ? Stacks{stack} : stacks));
    }
    QString path(const QString& name) const { return folder.filePath(u"new/"_s + name); }

    /// A part of a project. Its files come from templates, and it's checked once, with this outcome.
    std::shared_ptr<ScriptedStack> part(const QString& label, Outcome outcome) const
    {
        const auto stack = std::make_shared<ScriptedStack>(design);
        // The lower-case label is the folder, so Frontend writes to frontend/run.sh. The label is
        // also the text of each file, which shows whose readme ended up in the project folder.
        stack->ownTraits = {.folder = label.toLower(), .label = label, .repairsErrors = false};
        stack->sources = {{u"run.sh"_s, FixedText{label}}, {u"README.md"_s, FixedText{label}}};
        stack->results = {{outcome}};
        return stack;
    }
};
} // namespace

TEST_F(CodeGenerationServiceTest, WritesAndCountsPlannedFiles)
{
    // The thought is removed from the first reply, and the rest becomes the specification. The
    // other replies go to run.sh, lib/more.sh and the readme.
    generate({u"<think>Hm</think>Say hello."_s, script, script, readme});
    const QString requirements = u"ORIGINAL USER REQUEST:\nGreet\n\nDETAILED SPECIFICATION (implement ALL of this):\n"
                                 u"Say hello."_s;
    EXPECT_THAT(model->prompts, ElementsAre(u"Greet"_s, u"run.sh|"_s + requirements, u"lib/more.sh|"_s + requirements,
                                            u"lib/more.sh run.sh"_s));
    EXPECT_EQ(readFile(path(u"lib/more.sh"_s)), script.toUtf8() + '\n');
    EXPECT_EQ(readFile(path(u"README.md"_s)), "# Hello\n");
    // The readme counts in totalBytes and createdFilePaths but not in filesCreated. Each script
    // adds its UTF-8 size plus one for the line break, and the readme adds 8 bytes.
    EXPECT_EQ(run->stats.filesCreated, 2);
    EXPECT_EQ(run->stats.filesFailed, 0);
    EXPECT_EQ(run->stats.totalBytes, 2 * (script.toUtf8().size() + 1) + QByteArray("# Hello\n").size());
    EXPECT_EQ(run->stats.buildValidated, true);
    EXPECT_TRUE(run->stats.endTime);
    EXPECT_THAT(run->stats.createdFilePaths,
                ElementsAre(path(u"run.sh"_s), path(u"lib/more.sh"_s), path(u"README.md"_s)));
}

TEST_F(CodeGenerationServiceTest, ReportsAnUnavailableModel)
{
    struct Offline : ScriptedModel
    {
        using ScriptedModel::ScriptedModel;
        Task<std::optional<AIServiceError>> checkConnection(std::stop_token) override
        {
            co_return AIServiceError(AIServiceError::Kind::connection, u"offline"_s);
        }
    };
    // Borrows the answer of a normal scripted model, so only the connection check differs. The
    // delegate lets the run go on, and the one reply then serves all its prompts.
    run = std::make_shared<GenerationRun>(design, std::make_shared<Offline>(says({script})->answer), delegate);
    await(generateApp(run, {stack}));
    EXPECT_EQ(delegate->unusable.first().kind, UnusableResponse::Kind::unavailable);
    EXPECT_FALSE(delegate->log.contains(u"✓ AI service connected"_s));
    EXPECT_EQ(run->stats.filesCreated, 2) << "the user chose to continue";
}

TEST_F(CodeGenerationServiceTest, DoesNotOverwriteTheUsersFiles)
{
    writeFile(path(u"README.md"_s), "mine");
    writeFile(path(u"other.sh"_s), "if");
    // This makes run.sh exist before the service writes its own version. other.sh isn't in the
    // plan and must stay as it is, although a lone if looks like cut-off code.
    stack->scaffoldFiles = {u"run.sh"_s};
    generate({u"Say hello."_s, script, script, readme});
    EXPECT_EQ(readFile(path(u"README.md"_s)), "mine");
    EXPECT_EQ(readFile(path(u"README 2.md"_s)), "# Hello\n");
    EXPECT_EQ(readFile(path(u"other.sh"_s)), "if");
    EXPECT_FALSE(QFile::exists(path(u"run.sh.old"_s))) << "a run may overwrite its own scaffold";

    // This readme begins with the same heading as the new one, unlike the one above, so it's
    // replaced and kept as README.md.old instead of getting a numbered neighbour.
    writeFile(path(u"README.md"_s), "# Hello\n\nOf last week");
    writeFile(path(u"lib/more.sh"_s), "mine");
    generate({u"Say hello."_s, script, script, readme});
    EXPECT_EQ(readFile(path(u"README.md"_s)), "# Hello\n");
    EXPECT_EQ(readFile(path(u"README.md.old"_s)), "# Hello\n\nOf last week");
    EXPECT_EQ(readFile(path(u"lib/more.sh.old"_s)), "mine") << "compilers ignore files with this name";
}

TEST_F(CodeGenerationServiceTest, PreservesExistingFilesIfWritingFails)
{
    writeFile(path(u"run.sh"_s), "mine");
    {
        // The disk is full only within the inner block. The error has to reach the caller as a
        // FileError, and run.sh must still hold its old text, not half of a new one.
        const FullDisk disk;
        EXPECT_THROW(generate({u"Say hello."_s, script, script, readme}), FileError);
    }
    EXPECT_EQ(readFile(path(u"run.sh"_s)), "mine");
}

TEST_F(CodeGenerationServiceTest, AddsOnlyMissingLinesToIgnoreListsAndNothingToSettings)
{
    const auto web = part(u"Frontend"_s, Outcome::passed);
    web->files = {{u".env"_s}, {u".gitignore"_s}};
    web->sources[u".env"_s] = FixedText{u"port=80\nhost=a"_s};
    web->sources[u".gitignore"_s] = FixedText{u"# Secrets\n.env\ndist"_s};
    writeFile(path(u"frontend/.env"_s), "port=90");
    writeFile(path(u"frontend/.gitignore"_s), "mine\ndist");
    // In the first round dist is already there, the comment line is left out, and only .env is
    // appended. The second round shows that merging can be repeated, since nothing is missing by
    // then. The settings file doesn't even get the new line host=a.
    for (int order = 0; order < 2; ++order) {
        generate({u""_s}, {web});
        EXPECT_EQ(readFile(path(u"frontend/.env"_s)), "port=90");
        EXPECT_EQ(readFile(path(u"frontend/.gitignore"_s)), "mine\ndist\n.env\n");
        EXPECT_THAT(run->stats.createdFilePaths, ElementsAre(path(u"README.md"_s)))
            << "the wizard deletes the files in this list";
        EXPECT_TRUE(delegate->log.filter(u"Generated: .env"_s).isEmpty());
    }
}

TEST_F(CodeGenerationServiceTest, DoesNotTouchUnchangedFiles)
{
    const auto web = part(u"Frontend"_s, Outcome::passed);
    web->files << PlannedFile{u".env"_s} << PlannedFile{u"page.sh"_s};
    web->sources[u".env"_s] = FixedText{u"port=80"_s};
    web->sources[u"page.sh"_s] = FixedText{u"first"_s};
    generate({u""_s}, {web});
    const auto file = [&](const QString& name) { return std::filesystem::path(path(name).toStdString()); };
    // A fixed time that a later write won't produce, so the test needn't wait for the clock to
    // move on between the runs.
    const std::filesystem::file_time_type before{};
    const QStringList files = {u"frontend/run.sh"_s, u"frontend/.env"_s, u"frontend/page.sh"_s, u"README.md"_s};
    for (const QString& name : files)
        last_write_time(file(name), before);
    web->sources[u"page.sh"_s] = FixedText{u"second"_s};
    generate({u""_s}, {web});
    // The old time must survive for three files and change for page.sh, the one whose text
    // differs. last_write_time is found through its path argument.
    for (const QString& name : files)
        EXPECT_EQ(last_write_time(file(name)) == before, name != u"frontend/page.sh") << name.toStdString();
}

TEST_F(CodeGenerationServiceTest, UsesApprovedEntitiesAsRequirements)
{
    // With approved entities there's no analysis, so the first prompt is already the one for
    // run.sh. The email field takes the defaults and becomes a required string. The other has
    // false as its last value and so isn't marked as required, and its date kind is written as
    // string here too.
    order({{u"Guest"_s, u"Guests"_s, {{u"email"_s}, {u"since"_s, {FieldType::Kind::date}, false}}}});
    generate({script});
    EXPECT_EQ(
        model->prompts.first(),
        u"run.sh|USER REQUEST:\nGreet\n\nAPPROVED DATA MODELS:\n- Guest:\n  - email: string (required)\n"
        u"  - since: string\n\nGenerate code using EXACTLY these models and screens. Do not add or remove any."_s);
}

TEST_F(CodeGenerationServiceTest, UsesTheUsersDescriptionIfAnalysisFails)
{
    // The failed analysis uses up the first reply. The requirements are then the bare
    // problemSolving text, without the headings that go with a specification.
    generate({AIServiceError(AIServiceError::Kind::promptTooLarge, u"too long"_s), script});
    EXPECT_EQ(model->prompts[1], u"run.sh|Greet"_s);
}

TEST_F(CodeGenerationServiceTest, ContinuesAfterAFailedFile)
{
    const QString refusal = u"I'm sorry, but I can't help with that request."_s;
    // Three refusals use up the attempts for run.sh. The next reply goes to lib/more.sh, so one
    // failed file doesn't end the run.
    generate({u"Say hello."_s, refusal, refusal, refusal, script, readme});
    EXPECT_EQ(run->stats.filesCreated, 1);
    EXPECT_EQ(run->stats.filesFailed, 1);
    EXPECT_FALSE(QFile::exists(path(u"run.sh"_s)));
    EXPECT_TRUE(QFile::exists(path(u"lib/more.sh"_s)));
    EXPECT_TRUE(QFile::exists(path(u"README.md"_s)));

    // An error at the readme isn't a failed file, since its fallback text takes over. Even a lost
    // connection, which ends the run when it strikes a script without a fallback, is survived
    // here.
    for (const AIServiceError::Kind kind : {AIServiceError::Kind::other, AIServiceError::Kind::connection}) {
        generate({u"Say hello."_s, script, script, AIServiceError(kind, u"no words"_s)});
        EXPECT_EQ(run->stats.filesCreated, 2);
        EXPECT_EQ(run->stats.filesFailed, 0);
        // The path comes from the statistics because a readme from the round before may lead to
        // another name.
        EXPECT_EQ(readFile(run->stats.createdFilePaths.last()), "# Standard\n");
    }
}

TEST_F(CodeGenerationServiceTest, SkipsValidationWithoutTools)
{
    stack->tools.missingForValidation = u"Install bash."_s;
    generate({u"Say hello."_s, script});
    EXPECT_EQ(run->stats.filesCreated, 2);
    // Unset means that nothing was checked, which differs from false, the result of a failed
    // check.
    EXPECT_EQ(run->stats.buildValidated, std::nullopt);
    EXPECT_EQ(run->stats.warningMessage, u"Install bash."_s);
    EXPECT_EQ(stack->checks, 0);
}

TEST_F(CodeGenerationServiceTest, GeneratesTheBackendBeforeTheFrontend)
{
    const auto frontend = part(u"Frontend"_s, Outcome::passed);
    frontend->files << PlannedFile{u"README.md"_s};
    generate({u""_s}, {part(u"Backend"_s, Outcome::passed), frontend});
    // The first part's readme goes to the project folder before the frontend starts, while the one
    // that the frontend plans itself stays in its subfolder.
    EXPECT_THAT(run->stats.createdFilePaths, ElementsAre(path(u"backend/run.sh"_s), path(u"README.md"_s),
                                                         path(u"frontend/run.sh"_s), path(u"frontend/README.md"_s)));
    EXPECT_EQ(readFile(path(u"README.md"_s)), "Backend\n");
    EXPECT_THAT(delegate->log, Contains(u"  Backend: 2 files, Frontend: 2 files"_s));
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST_F(CodeGenerationServiceTest, ReportsTheWorstValidationResult)
{
    // The failed backend has to be the first case. It stops the run before the frontend, which
    // shows in the absent folder, and later cases create that folder in the same place. An
    // unchecked part outranks a passed one, so the result is then unset.
    const struct
    {
        Outcome backend;
        Outcome frontend;
        std::optional<bool> validated;
    } cases[] = {
        {Outcome::failed, Outcome::passed, false},
        {Outcome::passed, Outcome::passed, true},
        {Outcome::passed, Outcome::failed, false},
        {Outcome::notChecked, Outcome::passed, std::nullopt},
        {Outcome::passed, Outcome::notChecked, std::nullopt},
    };
    for (const auto& [backend, frontend, validated] : cases) {
        generate({u""_s}, {part(u"Backend"_s, backend), part(u"Frontend"_s, frontend)});
        EXPECT_EQ(run->stats.buildValidated, validated);
        EXPECT_EQ(QFile::exists(path(u"frontend"_s)), backend != Outcome::failed);
    }
}

TEST_F(CodeGenerationServiceTest, WritesPlaceholdersForFailedFiles)
{
    const auto web = part(u"Frontend"_s, Outcome::passed);
    web->sources[u"run.sh"_s] = Ladder{{u"full"_s, u"simple"_s}, u"# later"_s};
    // The lost connection repeats the full prompt, then the reply No. uses up both full and
    // simple, and the placeholder is written. Unlike the readme's fallback, it counts as a failed
    // file.
    generate({AIServiceError(AIServiceError::Kind::connection, u"gone"_s), u"No."_s}, {web});
    EXPECT_EQ(readFile(path(u"frontend/run.sh"_s)), "# later\n");
    EXPECT_EQ(run->stats.filesFailed, 1);
    EXPECT_THAT(model->prompts, ElementsAre(u"full"_s, u"full"_s, u"simple"_s));
    EXPECT_TRUE(delegate->unusable.isEmpty());
}

TEST_F(CodeGenerationServiceTest, DistinguishesCancellationFromFailure)
{
    // Returns the kind of error and checks that the end of the failed run was recorded. If nothing
    // is thrown, the value returned is one that no case expects. The auto parameter can't deduce a
    // braced list, so callers name the type Answers.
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
    EXPECT_EQ(errorOf(Answers{u"Say hello."_s, lost}), Kind::connectionFailed) << "the connection fails again";
    // One prompt for the analysis and two for run.sh, as a connection error has the same prompt
    // sent once more.
    EXPECT_EQ(model->prompts.size(), 3);
    // A cancelled analysis ends the run, whereas a prompt that's too large makes it go on with the
    // user's description.
    EXPECT_EQ(errorOf(Answers{AIServiceError(AIServiceError::Kind::cancelled, u"declined"_s)}), Kind::stopped);

    stack->compiles = false;
    EXPECT_EQ(errorOf(Answers{u"Say hello."_s, script}), Kind::buildFailed);
    EXPECT_EQ(run->stats.buildValidated, false) << "the check had passed before the change";

    // compiles is still false, but missing tools are noticed first. The stop request then wins
    // over both, and it has to come last because a stop source can't be reset.
    stack->tools.missingForCreation = u"Install a generator."_s;
    EXPECT_EQ(errorOf(Answers{script}), Kind::missingPrerequisite);
    stop.request_stop();
    EXPECT_EQ(errorOf(Answers{script}), Kind::stopped);
}
