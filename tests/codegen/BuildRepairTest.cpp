/*
 * Runs validateAndFix on a part with one small shell script and checks which repairs are accepted,
 * how often the project is checked and what ends up on disk. The fixture writes the broken script,
 * and validate() sets the model and waits. The stack takes check results from its results queue,
 * and without any it examines the script itself. Answers from the scripted model then lead to a
 * changed file and another check, or to a rejection. The outcome is read from the run's stats, the
 * delegate and the file.
 */
#include "codegen/repair/BuildRepair.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/repair/BuildRepairLoop.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Outcome = BuildResult::Outcome;
using Action = FailedFilesAction::Kind;
using testing::Contains;
using testing::HasSubstr;

namespace {
const QString good = u"#!/bin/bash\nmain() {\n  if true; then echo hello; fi\n}\nmain"_s;
const QString bad = u"#!/bin/bash\nmain() {\n  if true; then echo hello\n}\nmain"_s;
const QString refusal = u"I'm sorry, but I can't help with that request."_s;

// Makes a failed result with the given number of equal errors. If no file is named, the errors
// count for run.sh as long as it's the only planned file.
BuildResult failure(int errors, const QString& file = {})
{
    return {Outcome::failed, QList<BuildError>(errors, {file, u"wrong"_s})};
}

/// A run that has written a script with an error.
struct BuildRepairTest : testing::Test
{
    QTemporaryDir folder;
    std::stop_source stop;
    std::shared_ptr<ScriptedStack> stack = std::make_shared<ScriptedStack>();
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<GenerationRun> run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>());
    std::shared_ptr<ProjectPart> part =
        std::make_shared<ProjectPart>(ProjectPart{.stack = stack, .folder = folder.path(), .plan = stack->files});

    BuildRepairTest()
    {
        run->delegate = delegate;
        run->stop = stop.get_token();
        write(bad);
    }

    QString script() const { return folder.filePath(u"run.sh"_s); }
    QString text() const { return QString::fromUtf8(readFile(script()).trimmed()); }
    // Keeps the file and the run's record of it equal. A file that differs from its record is
    // taken for the user's edit and isn't repaired.
    void write(const QString& text) const
    {
        writeFile(script(), text.toUtf8());
        part->texts[u"run.sh"_s] = text;
    }
    void validate(std::shared_ptr<AIService> model)
    {
        run->service = std::move(model);
        await(validateAndFix(run, part));
    }
};
} // namespace

TEST_F(BuildRepairTest, RepairsFilesThatFailValidation)
{
    // The answer is wrapped in a code fence, which must not end up in the script.
    const auto model = says({u"```bash\n"_s + good + u"\n```"_s});
    validate(model);
    EXPECT_EQ(text(), good);
    EXPECT_EQ(run->stats.buildValidated, true);
    EXPECT_EQ(run->stats.errorsFixed, 1);
    ASSERT_EQ(model->prompts.size(), 1);
    EXPECT_THAT(model->prompts.first().toStdString(), HasSubstr("run.sh: line 4: syntax error"));
    EXPECT_THAT(model->prompts.first().toStdString(), HasSubstr("```\n" + bad.toStdString() + "\n```"));
}

TEST_F(BuildRepairTest, LeavesTheFileUnchangedIfRepairsFail)
{
    // A refusal, the unchanged script, a valid script without main and an empty answer are all
    // rejected. The model is prompted five times, but the project is checked only once because
    // there's nothing new to check.
    for (const QString& answer : {refusal, bad, u"#!/bin/bash\necho \"only a part of it\""_s, u""_s}) {
        // The stack is shared by the rounds, so the count has to start again.
        stack->checks = 0;
        const auto model = says({answer});
        validate(model);
        EXPECT_EQ(text(), bad) << answer.toStdString();
        EXPECT_EQ(run->stats.errorsFixed, 0);
        EXPECT_EQ(run->stats.buildValidated, false);
        EXPECT_EQ(stack->checks, 1) << "no file has changed";
        EXPECT_EQ(model->prompts.size(), 5);
        ASSERT_EQ(delegate->failing.size(), 1);
        EXPECT_EQ(delegate->failing.first().filePath, u"run.sh"_s);
    }
}

TEST_F(BuildRepairTest, RejectsIncompleteRepairs)
{
    // Twenty extra lines make the file 25 lines long. The first answer, good, is a valid script of
    // 5 lines, but accepting it would lose the others. It's rejected, and the next prompt asks for
    // the complete file.
    QString body = u"#!/bin/bash\nmain() {\n"_s;
    for (int line = 1; line <= 20; ++line)
        body += u"  echo \"line %1\"\n"_s.arg(line);
    write(body + u"  if true; then echo hello\n}\nmain"_s);
    const QString whole = body + u"  if true; then echo hello; fi\n}\nmain"_s;
    const auto model = says({good, whole});
    validate(model);
    EXPECT_EQ(text(), whole);
    EXPECT_EQ(run->stats.errorsFixed, 1);
    EXPECT_THAT(model->prompts[1].toStdString(),
                testing::EndsWith("Return the complete file, including the parts that don't change."));
    EXPECT_EQ(model->prompts.size(), 2);

    write(body + u"  if true; then echo hello\n}\nmain"_s);
    // The answer holds two code blocks. The complete one must be chosen, although the fragment
    // comes first.
    validate(says(
        {u"Only this changed:\n```bash\n"_s + good + u"\n```\nThe whole file:\n```bash\n"_s + whole + u"\n```"_s}));
    EXPECT_EQ(text(), whole);

    // Being much shorter isn't enough for a rejection. The file has 51 lines, two copies and a
    // stray fi, and the 25-line answer loses nothing that was there only once.
    write(whole + u'\n' + whole + u"\nfi"_s);
    validate(says({whole}));
    EXPECT_EQ(text(), whole) << "the model had written the script twice";
}

TEST_F(BuildRepairTest, ContinuesTruncatedRepairs)
{
    // Removes the last 7 characters, a line break, the brace, another line break and main. The
    // second answer starts with the brace, so joining the parts has to restore the line break
    // between them.
    const auto model = says({good.chopped(7), u"}\nmain"_s});
    validate(model);
    EXPECT_EQ(text(), good);
    ASSERT_EQ(model->prompts.size(), 2);
    // The request to continue repeats the first prompt, so the model still has the errors and the
    // file.
    EXPECT_THAT(model->prompts[1].toStdString(), HasSubstr(model->prompts[0].toStdString()));
}

TEST_F(BuildRepairTest, SwitchesModelsOrCancelsOnRequest)
{
    // The delegate is asked after the first model has failed, and the repair starts again with the
    // model it returns.
    delegate->action = {Action::switchModel, says({good})};
    validate(says({refusal}));
    EXPECT_EQ(text(), good);
    EXPECT_EQ(run->stats.buildValidated, true);

    write(bad);
    delegate->action = {Action::cancel};
    try {
        validate(says({refusal}));
        ADD_FAILURE() << "the run continued";
    } catch (const CodeGenerationError& error) {
        EXPECT_EQ(error.kind, CodeGenerationError::Kind::stopped);
    }
}

TEST_F(BuildRepairTest, DistinguishesSkippedFromFailedChecks)
{
    // A check that couldn't run is neither a success nor a failure, so buildValidated stays unset,
    // its output becomes a warning and the model isn't used.
    stack->results = {{.outcome = Outcome::notChecked, .output = u"bash is missing"_s}};
    validate(says({good}));
    EXPECT_EQ(run->stats.buildValidated, std::nullopt);
    EXPECT_EQ(run->stats.warningMessage, u"bash is missing"_s);
    EXPECT_THAT(delegate->log, Contains(u"⚠ bash is missing"_s));
    EXPECT_EQ(text(), bad);
}

TEST_F(BuildRepairTest, ReportsErrorsWithoutAFile)
{
    // With a second planned file, an error that names no file can't be assigned to run.sh any
    // more. There's nothing to repair, so the model isn't prompted and no failing file is offered
    // to the delegate.
    part->plan << PlannedFile{u"other.sh"_s};
    const auto model = says({good});
    validate(model);
    EXPECT_EQ(run->stats.buildValidated, false);
    EXPECT_TRUE(model->prompts.isEmpty());
    EXPECT_EQ(stack->checks, 1);
    EXPECT_TRUE(delegate->failing.isEmpty()) << "another model couldn't fix this either";
    EXPECT_THAT(delegate->log.join(u'\n').toStdString(),
                testing::EndsWith("that aren't in any file of this run:\n  • " +
                                  part->lastCheck->errors.first().line.toStdString()));
    // Checking the same folder again must return the same lines and not add to them.
    const QStringList errors = part->lastCheck->errorLines();
    for (int repeated = 0; repeated < 2; ++repeated)
        EXPECT_EQ(await(checkProject(run, part)).errorLines(), errors) << "result.json lists them, too";
}

TEST_F(BuildRepairTest, StopsWhenRepairsMakeItWorse)
{
    // The checks follow the script as it changes: bad has 3 errors, better 2, then good 4, bad 4
    // and good 5. Nothing after better improves on 2, so the repairs end and better is restored.
    // That counts as 3 - 2 = 1 fixed error.
    stack->results = {failure(3), failure(2), failure(4), failure(4), failure(5)};
    const QString better = good + u"\nmain"_s;
    validate(says({better, good, bad, good}));
    EXPECT_EQ(stack->checks, 5);
    EXPECT_EQ(run->stats.buildValidated, false);
    EXPECT_EQ(delegate->failing.first().errors.size(), 2);
    EXPECT_EQ(text(), better) << "the version with the fewest errors";
    EXPECT_EQ(run->stats.errorsFixed, 1);
}

TEST_F(BuildRepairTest, RanksSyntaxErrorsAsWorst)
{
    // Messages in the styles of Go, Java, TypeScript and Python tools have to be recognized as
    // syntax errors.
    for (const QString& error :
         {u"./main.go:3:1: syntax error: unexpected }, expected expression"_s, u"A.java:[1,31] ';' expected"_s,
          u"A.java:1: error: reached end of file while parsing"_s, u"a.tsx(9,5): error TS1005: ',' expected."_s,
          u"a.tsx(7,6): error TS17008: JSX element 'View' has no corresponding closing tag."_s,
          u"File \"a.py\", line 3: IndentationError: unexpected indent"_s}) {
        const BuildResult unreadable{Outcome::failed, {{u"run.sh"_s, error}}};
        const QString repaired = good + u"\nmain"_s;
        write(bad);
        // A single syntax error ranks below three ordinary ones, because a file that can't be
        // parsed may hide further errors. The first repair is therefore kept with 3 errors,
        // although the original had only 1.
        stack->results = {unreadable, failure(3), failure(4)};
        validate(says({repaired, good}));
        EXPECT_EQ(text(), repaired) << error.toStdString();
        EXPECT_EQ(delegate->failing.first().errors.size(), 3);
    }
}

TEST_F(BuildRepairTest, ValidatesTheLastRepair)
{
    // Five checks fail with one error each, and a tie doesn't end the repairs early. The answers
    // alternate so that each changes the file. The sixth check has no scripted result left and
    // examines the last repair itself.
    stack->results = std::deque(5, failure(1));
    validate(says({good + u"\nmain"_s, good, good + u"\nmain"_s, good, good + u"\nmain"_s}));
    EXPECT_EQ(stack->checks, 6);
    EXPECT_EQ(run->stats.buildValidated, true);
}

TEST_F(BuildRepairTest, LimitsReportedErrorsPerFile)
{
    // Both the prompt and the log stop at 50 of the 20,000 errors.
    stack->results = std::deque(5, failure(20'000));
    const auto model = says({refusal});
    validate(model);
    EXPECT_EQ(model->prompts.first().count(u"wrong"), 50);
    EXPECT_EQ(delegate->log.filter(u"• run.sh"_s).size(), 50);
}

TEST_F(BuildRepairTest, RepairsOnlyGeneratedFiles)
{
    // Repairs by rule instead of by prompt: files with the model role get only a note, and others
    // get their text with a suffix.
    struct WithRules : ScriptedStack
    {
        Repair repair(const PlannedFile& file, const QStringList&, const ProjectPart& part) const override
        {
            if (file.role == FileRole::model)
                return {.note = u"Skipping the model"_s};
            return {FixedText{part.text(file.path) + u" fixed"_s}};
        }
    };
    // The part and the fixture must share the new stack, or the results queued below wouldn't
    // reach the check.
    part->stack = stack = std::make_shared<WithRules>();
    part->plan = {{u"run.sh"_s, FileRole::model}};
    part->scaffoldFiles = {u"made"_s};
    writeFile(part->fullPath(u"made"_s), "made");
    writeFile(part->fullPath(u"foreign"_s), "foreign");
    // The three errors take different paths. run.sh is skipped by the rule, foreign is neither
    // planned nor scaffolded and stays untouched, and made belongs to the scaffold and is
    // repaired. Only that one counts as fixed.
    stack->results = {{Outcome::failed, {{u"run.sh"_s, u"a"_s}, {u"foreign"_s, u"b"_s}, {u"made"_s, u"c"_s}}}, {}};
    const auto model = says({good});
    validate(model);
    EXPECT_EQ(text(), bad);
    EXPECT_THAT(delegate->log, Contains(u"Skipping the model"_s));
    EXPECT_EQ(readFile(part->fullPath(u"foreign"_s)), "foreign");
    EXPECT_EQ(readFile(part->fullPath(u"made"_s)), "made fixed\n");
    EXPECT_EQ(run->stats.errorsFixed, 1);
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST_F(BuildRepairTest, LeavesFilesThatWereEditedDuringTheRun)
{
    // Writes the file without updating the run's record. The text is also a syntax error, so the
    // check fails and it's the edit alone that prevents a repair.
    writeFile(script(), "if mine");
    const auto model = says({good});
    validate(model);
    EXPECT_EQ(text(), u"if mine");
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST_F(BuildRepairTest, ReplacesEditsThatDependedOnReplacedOnes)
{
    const QString used = u"used.sh"_s, user = u"user.sh"_s, other = u"other.sh"_s;
    for (const QString& path : {used, user, other}) {
        part->plan << PlannedFile{path};
        part->texts[path] = u"new"_s;
        run->earlierFileHashes[part->fullPath(path)] = "hash";
        writeFile(part->fullPath(path), path == used ? "new\n" : "edited");
    }
    // The run has new texts for these two files but left the edited ones on disk. used.sh already
    // has its new text.
    part->keptFiles = {user, other};
    const QList<BuildResult> results = {{Outcome::failed, {{user, u"unknown function"_s}}}, {}, {}};
    stack->results = {results.begin(), results.end()};
    validate(says({refusal}));
    EXPECT_EQ(readFile(part->fullPath(user)), "edited") << "no other edits were replaced";

    // Now an edited used.sh has been moved aside, so the edits in user.sh may rely on something
    // that's gone. The failing user.sh gets its new text and the edits move to user.sh.old.
    // other.sh has no errors and keeps its edits.
    run->renamedFiles[part->fullPath(used)] = part->fullPath(u"used.sh.old"_s);
    stack->results = {results.begin(), results.end()};
    validate(says({refusal}));
    EXPECT_EQ(readFile(part->fullPath(user)), "new\n");
    EXPECT_EQ(readFile(part->fullPath(u"user.sh.old"_s)), "edited");
    EXPECT_EQ(readFile(part->fullPath(other)), "edited");
    EXPECT_EQ(run->stats.buildValidated, true);
    // One failed and one successful check use two of the three results.
    EXPECT_EQ(stack->results.size(), 1) << "the successful check wasn't repeated";
}

TEST_F(BuildRepairTest, RegeneratesAMissingSchema)
{
    const QString schema = u"db/schema.sql"_s;
    part->plan << PlannedFile{schema, FileRole::schema};
    run->stats.filesFailed = 1;
    run->stats.failedFiles = {schema};
    // The checks themselves succeed, so the prompts come from the schema listed as failed. The
    // refused full prompt is followed by a reduced one, and its answer clears the failure from the
    // stats.
    stack->results = {{}, {}, {}};
    const auto model = says({refusal, good});
    validate(model);
    EXPECT_THAT(model->prompts, testing::ElementsAre(u"full"_s, u"reduced"_s));
    EXPECT_TRUE(QFile::exists(part->fullPath(schema)));
    EXPECT_EQ(run->stats.filesFailed, 0);
    EXPECT_EQ(run->stats.buildValidated, true);
}

TEST_F(BuildRepairTest, StopsWhenCanceled)
{
    // The run holds a token of this source, so it sees the request before any repair and throws
    // without touching the script.
    stop.request_stop();
    EXPECT_THROW(validate(says({good})), CodeGenerationError);
    EXPECT_EQ(text(), bad);
}
