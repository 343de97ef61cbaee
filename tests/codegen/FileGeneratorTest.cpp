/*
 * Drives file and README generation with scripted models, so that retries, continuation of cut
 * replies, waiting and cancellation can be checked without a real service. A test lists the
 * model's answers in order, awaits the generation, then compares the text with what the model
 * recorded in `prompts` and what the delegate recorded in `log` and `unusable`. The model's
 * answers can be texts or service errors, and a ✂ at the end of a text marks a reply that was cut
 * off. The delegate belongs to the fixture, so its records add up over the generations of one test
 * unless it is replaced.
 */
#include "codegen/files/FileGenerator.h"

#include "codegen/CodeGenerationError.h"
#include "codegen/files/Readme.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using Failure = AIServiceError::Kind;
using Kind = CodeGenerationError::Kind;
using Action = FailedFilesAction::Kind;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
const QString path = u"run.sh"_s;
const QString script = u"#!/bin/bash\nmain() {\n  echo hello\n}\nmain"_s;
const QString refusal = u"I'm sorry, but I can't help with that request."_s;
// Starts like a script but is prose, so a check for the shebang alone would accept it as a file.
const QString explanation = u"#!/bin/bash scripts need a shell (see above)"_s;

struct FileGeneratorTest : testing::Test
{
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<ProjectPart> part = std::make_shared<ProjectPart>(std::make_shared<ScriptedStack>());

    // Reads `delegate` at the time of the call, so a test that needs a different delegate or
    // action has to set it first. Both waiting limits are zero and the retry delay is 1 ms, which
    // lets failures surface at once; tests about waiting overwrite `timeouts`.
    std::shared_ptr<GenerationRun> runWith(std::shared_ptr<AIService> model)
    {
        const auto run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>(), std::move(model), delegate);
        run->timeouts = {.retryDelay = 1ms, .whileUnreachable = 0ms, .whileBusy = 0ms};
        return run;
    }

    Task<QString> generate(std::shared_ptr<AIService> model)
    {
        co_return (co_await generateSingleFile(runWith(std::move(model)), part, {path})).text;
    }

    // Only CodeGenerationError is caught here. An AIServiceError that escapes the generator
    // therefore fails the test instead of passing for a kind. The value returned after ADD_FAILURE
    // merely satisfies the signature.
    Kind errorOf(std::shared_ptr<AIService> model)
    {
        try {
            await(generate(std::move(model)));
        } catch (const CodeGenerationError& error) {
            return error.kind;
        }
        ADD_FAILURE() << "no error";
        return {};
    }
};
} // namespace

TEST_F(FileGeneratorTest, SimplifiesPromptsAfterFailures)
{
    // Each failure moves on to a smaller prompt, whether the reply was unusable or the service
    // refused the prompt's size: the refusal ends "full", the size error ends "reduced", and
    // "minimal" gets the script.
    const auto first = says({refusal, AIServiceError(Failure::promptTooLarge, u"too long"_s), script});
    EXPECT_EQ(await(generate(first)), script);
    EXPECT_THAT(first->prompts, ElementsAre(u"full"_s, u"reduced"_s, u"minimal"_s));
    EXPECT_THAT(delegate->log, ElementsAre(u"⚠ Attempt 1/3: AI returned invalid response, retrying..."_s,
                                           u"Using reduced prompt (no model context)..."_s,
                                           u"⚠ Attempt 2/3: Context window exceeded, trying simpler prompt..."_s,
                                           u"Using minimal prompt..."_s));
}

TEST_F(FileGeneratorTest, ContinuesTruncatedFiles)
{
    // Cut in the middle of `echo hello`. The broken last line has to be dropped before the
    // continuation is joined, or the file would contain both `echo hel` and the complete line.
    const QString start = u"```bash\n#!/bin/bash\nmain() {\n  echo hel✂"_s;
    const std::deque<std::variant<QString, AIServiceError>> replies[] = {
        {start, u"  echo hello\n}\nmain"_s},
        {start, u"  echo hello\n  slee✂"_s, u"  sleep 1\n}\nmain"_s},
        {script.chopped(3) + u'✂', u"main"_s},         // only the model knows that it isn't complete
        {start, script},                               // starts the file again
        {start, u"main() {\n  echo hello\n}\nmain"_s}, // repeats the last line
        {start, refusal, script},                      // has to be asked for the file again
    };
    for (const auto& answers : replies) {
        const auto cut = says(answers);
        // Only the second case, which is cut twice, adds a `sleep 1` line. Removing it lets every
        // case be compared with the same script.
        EXPECT_EQ(await(generate(cut)).remove(u"\n  sleep 1"_s), script);
        // Every scripted answer must be used, with no request beyond them.
        EXPECT_EQ(cut->prompts.size(), answers.size());
        EXPECT_THAT(cut->prompts[1].toStdString(),
                    HasSubstr("Framework: Bash Script\n\nCODE ENDS WITH (last 40 lines):\n#!/bin/bash\nmain() {\n"));
        EXPECT_THAT(cut->prompts[1].toStdString(), Not(HasSubstr("hel\n")))
            << "the model should rewrite the truncated line";
    }

    // The closing fence comes before the cut, so the code itself is complete and no continuation
    // may be requested.
    const auto talkative = says({u"```bash\n"_s + script + u"\n```\nThis script gre✂"_s});
    EXPECT_EQ(await(generate(talkative)), script);
    EXPECT_EQ(talkative->prompts.size(), 1) << "only the explanation was truncated";
}

TEST_F(FileGeneratorTest, RejectsFilesThatNeverEnd)
{
    // The continuation is cut off as well. The generator has to give up with an error rather than
    // return a script without its end.
    EXPECT_EQ(errorOf(says({u"#!/bin/bash\necho one\necho two✂"_s, u"echo three\necho four✂"_s})),
              Kind::invalidResponse);
}

TEST_F(FileGeneratorTest, AcceptsFilesThatOnlyLookTruncated)
{
    // A plain count of braces finds two opening ones, including the escaped one that grep searches
    // for, but only one closing. The file thus looks unfinished although nothing is missing.
    const QString whole = u"#!/bin/bash\nmain() {\n  grep \\{ notes\n}\nmain"_s;
    // None of these may change the file: a stray command, a cut one, a refusal, the same file
    // again, a shorter file, and closing lines that would only balance the braces.
    for (const QString& continuation :
         {u"exit 0"_s, u"exit✂"_s, refusal, whole, u"#!/bin/bash\necho a shorter one"_s, u"}"_s, u"}\n\nmain \"$@\""_s})
        EXPECT_EQ(await(generate(says({whole, continuation}))), whole) << continuation.toStdString();
    // The first reply ends in `ma`, so `main` is a real continuation. The result still has its
    // extra brace, and the `exit 0` offered next must not be appended.
    EXPECT_EQ(await(generate(says({whole.chopped(2) + u'✂', u"main"_s, u"exit 0"_s}))), whole)
        << "the file really was truncated";
    const auto patient = says({whole, u"# The script is already complete."_s});
    EXPECT_EQ(await(generate(patient)), whole);
    EXPECT_EQ(patient->prompts.size(), 2) << "the model said that nothing was missing";

    // Chopping seven characters removes the last brace and the call of main. There is no ✂ here,
    // so the unclosed brace is the only sign that something is missing.
    EXPECT_EQ(await(generate(says({script.chopped(7), u"}\nmain"_s}))), script) << "this file really was truncated";
}

TEST_F(FileGeneratorTest, AsksTheUserAfterRepeatedFailures)
{
    // With `whileBusy` and `whileUnreachable` at zero, these errors use up attempts instead of
    // starting a wait.
    const AIServiceError busy(Failure::rateLimit, u"busy"_s);
    const AIServiceError offline(Failure::connection, u"offline"_s);
    const QString question = u"Which folder are the photos in?"_s;
    const struct
    {
        std::deque<std::variant<QString, AIServiceError>> answers;
        Action action;
        Kind kind;
        UnusableResponse shown;
        // Can exceed the number of answers: the single `busy` is followed by three requests.
        // `offline` alone ends after two, since a lost connection isn't tried as often.
        int requests;
    } cases[] = {
        {{explanation, busy}, Action::keepAsIs, Kind::invalidResponse, {UnusableResponse::Kind::reply, explanation}, 3},
        {{question}, Action::keepAsIs, Kind::invalidResponse, {UnusableResponse::Kind::reply, question}, 3},
        {{busy}, Action::cancel, Kind::stopped, {UnusableResponse::Kind::error, u"busy"_s}, 3},
        {{explanation, offline},
         Action::keepAsIs,
         Kind::connectionFailed,
         {UnusableResponse::Kind::lostConnection, u"Connection error: offline"_s},
         3},
        {{offline},
         Action::cancel,
         Kind::stopped,
         {UnusableResponse::Kind::lostConnection, u"Connection error: offline"_s},
         2},
    };
    for (const auto& [answers, action, kind, shown, requests] : cases) {
        // A new delegate for each case keeps the count of unusable responses at one. It must be in
        // place before `errorOf` builds the run.
        delegate = std::make_shared<ScriptedDelegate>();
        delegate->action.kind = action;
        const auto failing = says(answers);
        EXPECT_EQ(errorOf(failing), kind);
        // ASSERT, because `first()` below needs an element.
        ASSERT_EQ(delegate->unusable.size(), 1);
        EXPECT_EQ(delegate->unusable.first().text, shown.text);
        EXPECT_EQ(delegate->unusable.first().kind, shown.kind);
        EXPECT_EQ(failing->prompts.size(), requests);
    }
}

TEST_F(FileGeneratorTest, RetriesWithTheModelTheUserSelects)
{
    // The selected model may fail as well and still gets another attempt: it refuses once, then
    // delivers the script.
    delegate->action = {Action::switchModel, says({refusal, script})};
    EXPECT_EQ(await(generate(says({refusal}))), script);
    EXPECT_EQ(delegate->log.last(), u"Switching to different model and retrying..."_s);

    delegate->action.service = says({refusal});
    EXPECT_EQ(errorOf(says({refusal})), Kind::invalidResponse);
    // The count covers both generations, one question each. When the selected model keeps
    // refusing, the result is an error and not another question.
    EXPECT_EQ(delegate->unusable.size(), 2);

    delegate->action.service = says({AIServiceError(Failure::connection, u"offline"_s), script});
    EXPECT_EQ(await(generate(says({refusal}))), script) << "should ask once more";
}

TEST_F(FileGeneratorTest, WaitsForUnavailableModels)
{
    const AIServiceError busy(Failure::rateLimit, u"busy"_s);
    const AIServiceError busyForAnHour(Failure::rateLimit, u"busy"_s, 1h);
    const AIServiceError offline(Failure::connection, u"offline"_s);
    const struct
    {
        std::deque<std::variant<QString, AIServiceError>> answers;
        // Checks that fail before the model is reachable again. They don't count as requests: the
        // first case has three of them but sends only two prompts.
        int silentChecks;
        qsizetype requests;
        ModelTimeouts timeouts;
        bool isModelUnreachable = false;
    } cases[] = {
        {{offline, script}, 3, 2, {1ms, 1h, 0ms}},       {{busy, busy, busy, script}, 0, 4, {1ms, 0ms, 1h}},
        {{offline, busy, script}, 1, 3, {1ms, 1h, 1h}},  {{offline}, 100, 1, {1ms, 10ms, 0ms}, true},
        {{busyForAnHour}, 0, 1, {1ms, 0ms, 1min}, true},
    };
    for (const auto& [answers, silentChecks, requests, timeouts, isModelUnreachable] : cases) {
        const auto model = says(answers);
        model->failingChecks = silentChecks;
        const auto run = runWith(model);
        run->timeouts = timeouts;
        try {
            await(askModel(run, model, u"Write."_s));
            EXPECT_FALSE(isModelUnreachable);
        } catch (const AIServiceError&) {
            EXPECT_TRUE(isModelUnreachable);
        }
        EXPECT_EQ(model->prompts.size(), requests);
        EXPECT_EQ(run->isModelUnreachable, isModelUnreachable) << "the next file shouldn't wait as long again";
    }
}

TEST_F(FileGeneratorTest, StopsWaitingImmediatelyWhenCanceled)
{
    for (const Failure kind : {Failure::rateLimit, Failure::connection}) {
        const auto model = says({AIServiceError(kind, u"later"_s)});
        model->failingChecks = 100;
        std::stop_source stop;
        const auto run = runWith(model);
        run->stop = stop.get_token();
        // The delays are so long that the test can only finish if the stop request interrupts the
        // wait. The failing checks do the same for the lost connection, which would otherwise be
        // over at the first check.
        run->timeouts = {1h, 2h, 2h};
        Task<AIReply> reply = askModel(run, model, u"Write."_s);
        EXPECT_FALSE(reply.isReady());
        stop.request_stop();
        // Cancellation has to surface as CodeGenerationError, not as the service error that
        // started the wait.
        EXPECT_THROW(await(std::move(reply)), CodeGenerationError);
    }
}

TEST_F(FileGeneratorTest, StopsWhenARequestIsCanceled)
{
    // Unlike other service errors, this one isn't retried: one prompt, then `stopped`.
    const auto cancelled = says({AIServiceError(Failure::cancelled, u"not sent"_s)});
    EXPECT_EQ(errorOf(cancelled), Kind::stopped);
    EXPECT_EQ(cancelled->prompts.size(), 1);
}

TEST_F(FileGeneratorTest, ExtractsTheReadmeFromReplies)
{
    const auto readmeFrom = [&](const QString& reply) { return await(generateReadme(runWith(says({reply})), part)); };
    // Ends with a code block of its own. In the reply that opens a `md` fence without closing it,
    // the last fence therefore belongs to the README and must stay.
    const QString readme = u"# Hello\n\n```bash\n./run.sh\n```"_s;
    for (const QString& reply : {u"<think>Short, then.</think>\n%1\n"_s, u"```markdown\n%1\n```"_s, u"```md\n%1"_s,
                                 u"Here it is:\n```\n%1\n```\nEnjoy!"_s,
                                 u"Sure! Here is the README:\n\n%1\n\nLet me know if you need anything else!"_s})
        EXPECT_EQ(readmeFrom(reply.arg(readme)).text, readme) << reply.toStdString();
    // A leading code block and an underlined heading are part of the README here, so nothing may
    // be stripped.
    for (const QString& reply : {u"```\nLOGO\n```\n"_s + readme, u"Hello\n=====\nGreets."_s})
        EXPECT_EQ(readmeFrom(reply).text, reply);
    // Without a usable README, the standard text takes its place. The last reply is a trap: `#
    // List` looks like a heading but is a comment in a shell block.
    for (const QString& reply : {u"<think>Hm."_s, refusal, script, u"No, but try:\n```bash\n# List\nls\n```"_s})
        EXPECT_EQ(readmeFrom(reply).text, u"# Standard"_s) << reply.toStdString();
}
