/*
 * Checks how loose files and duplicates become an organizer plan, from the prompt text through
 * reply parsing to batches, review and failures. PlanRequest is called directly for the text and
 * parsing cases; the other tests go through plan(), which adds files to the entries and runs a new
 * planner on them. The scripted model works out its reply when asked and keeps the prompts, so
 * answers, choices and subfolders must be set before plan() is called.
 */
#include "organizer/DirectoryOrganizerAIPlanner.h"
#include "ai/judgment/JudgmentError.h"
#include "ai/secrets/SecretScanningError.h"
#include "config/Settings.h"
#include "organizer/PlanRequest.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
DirectoryFileEntry file(const QString& path)
{
    return {.url = u"/mess/"_s + path, .relativePath = path};
}

QString moveReply(const QString& source, const QString& destination)
{
    return uR"([{"op":"move","source":"%1","destination":"%2","reason":"why"}])"_s.arg(source, destination);
}

QString renameReply(const QString& newName)
{
    return uR"([{"op":"rename","source":"a.txt","newName":"%1","reason":"why"}])"_s.arg(newName);
}

QStringList destinations(const QList<OrganizerOperation>& operations)
{
    QStringList paths;
    for (const OrganizerOperation& operation : operations)
        paths << operation.destination;
    return paths;
}
} // namespace

class DirectoryOrganizerAIPlannerTest : public testing::Test
{
protected:
    /// Plans for the loose files "0", "1", and so on.
    std::optional<OrganizerPlan> plan(int files)
    {
        // New files go behind whatever entries already holds, so plan(0) plans the existing ones
        // again, including those from an earlier call.
        for (int number = 0; number < files; ++number)
            entries << file(QString::number(number));
        DirectoryOrganizerAIPlanner planner(
            model, [this](const QString& status) { statuses << status; },
            [this](JudgmentResult) { return nextChoice(); });
        return await(planner.planOperations(entries, groups, root, subfolders));
    }

    Task<JudgmentReviewChoice> nextChoice()
    {
        EXPECT_FALSE(choices.isEmpty()) << "asked too many times";
        co_return choices.isEmpty() ? JudgmentReviewChoice{JudgmentReviewChoice::reject} : choices.takeFirst();
    }

    QString root = u"/mess"_s;
    QStringList subfolders;
    std::shared_ptr<ScriptedModel> model = std::make_shared<ScriptedModel>([] { return AIReply{u"[]"_s}; });
    QList<DirectoryFileEntry> entries;
    QList<DuplicateGroup> groups;
    QList<JudgmentReviewChoice> choices;
    QStringList statuses;
};

TEST_F(DirectoryOrganizerAIPlannerTest, PromptListsFoldersAndFilesFirst)
{
    // Sizes are cut down, not rounded: 1048575 bytes are one short of 1024KB and print as 1023KB,
    // and 2 GiB prints as 2048MB. The preview contains something like a placeholder, which must
    // come out unchanged.
    const QString prompt =
        PlanRequest::prompt({{.relativePath = u"Makefile"_s, .sizeBytes = 1023},
                             {.relativePath = u"a.txt"_s,
                              .sizeBytes = 1048575,
                              .fileExtension = u"txt"_s,
                              .contentPreview = u"<%root%> \"x\""_s},
                             {.relativePath = u"b.iso"_s, .sizeBytes = 2LL << 30, .fileExtension = u"iso"_s}},
                            u"/home/mess"_s, {u"Photos"_s, u"docs"_s});
    const qsizetype rules = prompt.indexOf(u"\n\nThese are ONLY files");
    EXPECT_EQ(prompt.left(rules).toStdString(),
              "You are an expert file organization assistant organizing loose files in the root of a directory.\n\n"
              "Root directory: mess\nExisting subfolders (reuse these when appropriate):\n  Photos/\n  docs/\n\n"
              "Root-level files to organize:\n  Makefile (1023B, no ext)\n  a.txt (1023KB, txt)\n"
              "    content: \"<%root%> \"x\"\"\n  b.iso (2048MB, iso)");
    EXPECT_TRUE(
        PlanRequest::prompt({}, u"/mess"_s, {}).contains(u"mess\nThere are no existing subfolders.\n\nRoot-level"));
}

TEST_F(DirectoryOrganizerAIPlannerTest, PromptExplainsTheExpectedReply)
{
    const QString prompt = PlanRequest::prompt({}, u"/mess"_s, {});
    // Cuts the sample operation out of the prompt and parses it, so the format asked of the model
    // can't drift from the one the parser accepts.
    const QString example = prompt.sliced(prompt.indexOf(uR"({"op")")).section(u'\n', 0, 0);
    const auto operations = PlanRequest::parseOperations(u'[' + example + u']', {file(u"filename.txt"_s)}, u"/mess"_s);
    EXPECT_EQ(destinations(operations.value_or(QList<OrganizerOperation>())),
              QStringList{u"/mess/folder/filename.txt"_s});
    for (const QString& rule : {u"Files already inside subfolders are NOT listed and must NOT be touched."_s,
                                u"Move EVERY listed file into the most appropriate subfolder"_s,
                                u"Move them all into ONE folder named after the project"_s, u"and keep their names."_s,
                                u"- destination is exactly one level deep"_s, u"- Return ONLY the JSON array"_s})
        EXPECT_TRUE(prompt.simplified().contains(rule)) << rule.toStdString();
}

TEST_F(DirectoryOrganizerAIPlannerTest, RejectsInvalidAndUnsafeOperations)
{
    const QString a = u"a.txt"_s;
    const QString good = moveReply(a, u"docs/b.txt"_s);
    // A plain {} expects nullopt, a reply without a usable plan, while "[]" is a valid plan
    // without changes. A refused path drops just its own operation if another remains: ../x.txt
    // followed by docs/b.txt leaves docs/b.txt. A malformed element such as {"n":1} discards the
    // whole reply, even beside a good operation. A leading slash counts from the root, so
    // /etc/passwd becomes /mess/etc/passwd.
    const std::pair<QString, std::optional<QStringList>> cases[] = {
        {u"Here:\n```json\n%1\n```"_s.arg(good), {{u"/mess/docs/b.txt"_s}}},
        {good.chopped(1) + u",\n]"_s, {{u"/mess/docs/b.txt"_s}}},
        {moveReply(a, u"docs/"_s), {{u"/mess/docs/a.txt"_s}}},
        {moveReply(a, u"/etc/passwd"_s), {{u"/mess/etc/passwd"_s}}},
        {renameReply(u"b.txt"_s), {{u"/mess/b.txt"_s}}},
        {moveReply(a, u"../x.txt"_s).chopped(1) + u',' + good.sliced(1), {{u"/mess/docs/b.txt"_s}}},
        {renameReply(a), {{u"/mess/a.txt"_s}}},
        {u"[]"_s, QStringList()},
        {moveReply(a, u"~/b.txt"_s), {}},
        {moveReply(a, u".docs/b.txt"_s), {}},
        {renameReply(u".a.txt"_s), {}},
        {moveReply(a, u".."_s), {}},
        {moveReply(a, u"./x"_s), {}},
        {moveReply(a, u"a/b/c"_s), {}},
        {moveReply(a, {}), {}},
        {moveReply(u"other.txt"_s, u"docs"_s), {}},
        {renameReply(u"../../x"_s), {}},
        {renameReply(uR"(x\u0000y)"_s), {}},
        {uR"([{"op":"trash","source":"a.txt","reason":"why"}])"_s, {}},
        {uR"([{"op":"move","source":"a.txt","destination":"docs"}])"_s, {}},
        {good.chopped(1) + uR"(,{"n":1}])"_s, {}},
        {good.chopped(5), {}},
        {u"] I would rather not ["_s, {}},
    };
    for (const auto& [reply, expected] : cases) {
        const auto operations = PlanRequest::parseOperations(reply, {file(a)}, u"/mess"_s);
        EXPECT_EQ(operations ? std::optional(destinations(*operations)) : std::nullopt, expected)
            << reply.toStdString();
    }
}

TEST_F(DirectoryOrganizerAIPlannerTest, MatchesMacFilenamesWithAccents)
{
    // The file's name has e plus a combining accent, while the reply uses the single character é.
    // They have to match, and the operation must keep the file's own spelling, because Linux
    // compares names byte by byte.
    const QString decomposed = u"Cafe\u0301.txt"_s;
    const auto operations =
        PlanRequest::parseOperations(moveReply(u"Caf\u00E9.txt"_s, u"menus"_s), {file(decomposed)}, u"/mess"_s);
    ASSERT_TRUE(operations);
    EXPECT_EQ(operations->first(),
              OrganizerOperation::move(u"/mess/"_s + decomposed, u"/mess/menus/"_s + decomposed, u"why"_s));
}

TEST_F(DirectoryOrganizerAIPlannerTest, HandlesDuplicatesWithoutTheModel)
{
    entries = {
        file(u"photos/unseen"_s), file(u"unseen copy"_s), {.relativePath = u"unseen.png"_s, .isScreenshot = true}};
    groups = {{entries[0], {entries[1]}}};
    model->answer = [] { return AIReply{moveReply(u"0"_s, u"docs"_s)}; };
    const OrganizerPlan planned = plan(50).value();
    EXPECT_EQ(planned.unplannedFiles, 49);
    OrganizerOperation trash = OrganizerOperation::trash(u"/mess/unseen copy"_s, u"/mess/photos/unseen"_s,
                                                         u"Duplicate of mess/photos/unseen"_s);
    trash.isCheckedByDefault = false; // both are equally old, so this one may be the original
    EXPECT_EQ(planned.operations, (QList{trash, OrganizerOperation::move(u"/mess/0"_s, u"/mess/docs/0"_s, u"why"_s)}));
    EXPECT_EQ(statuses, QStringList{u"Analyzing with AI..."_s});
    EXPECT_FALSE(model->prompts.first().contains(u"unseen"));
}

TEST_F(DirectoryOrganizerAIPlannerTest, NeverMovesFilesIntoSkippedFolders)
{
    const QTemporaryDir mess;
    root = mess.path();
    // The folder exists on disk but is missing from subfolders, as one skipped by the scan would
    // be. The planner has to notice this and drop the move, which leaves the file unplanned.
    ASSERT_TRUE(QDir(root).mkdir(u"code"_s));
    model->answer = [] { return AIReply{moveReply(u"0"_s, u"code"_s)}; };
    const OrganizerPlan planned = plan(1).value();
    EXPECT_TRUE(planned.operations.isEmpty());
    EXPECT_EQ(planned.unplannedFiles, 1);
}

TEST_F(DirectoryOrganizerAIPlannerTest, MatchesFolderNamesRegardlessOfCase)
{
    subfolders = {u"Documents"_s};
    // Joins three arrays into one by cutting the inner brackets. The first move takes the spelling
    // of the existing Documents; Code is new, so its first spelling also applies to the later
    // code.
    model->answer = [] {
        return AIReply{moveReply(u"0"_s, u"documents"_s).chopped(1) + u',' +
                       moveReply(u"1"_s, u"Code"_s).sliced(1).chopped(1) + u',' +
                       moveReply(u"2"_s, u"code"_s).sliced(1)};
    };
    EXPECT_EQ(destinations(plan(3).value().operations),
              (QStringList{u"/mess/Documents/0"_s, u"/mess/Code/1"_s, u"/mess/Code/2"_s}));
}

TEST_F(DirectoryOrganizerAIPlannerTest, ContinuesAfterAFailedBatch)
{
    // The 151 files make batches of 50, 50, 50 and 1. The first reply has no plan and the second
    // call throws, yet the run goes on. File 100 belongs to the third batch, so the same reply is
    // unusable in the fourth, which lists just file 150. One file is placed and 150 are left.
    model->answer = [this]() -> AIReply {
        if (model->prompts.size() == 2)
            throw AIServiceError(AIServiceError::Kind::rateLimit, u"Too many requests"_s);
        return {model->prompts.size() == 1 ? u"Nice files!"_s : moveReply(u"100"_s, u"software"_s)};
    };
    const OrganizerPlan planned = plan(151).value();
    EXPECT_EQ(destinations(planned.operations), QStringList{u"/mess/software/100"_s});
    EXPECT_EQ(planned.unplannedFiles, 150);
    EXPECT_EQ(planned.failure, u"The model didn't return a usable plan. Try again, or choose another model."_s);
    EXPECT_EQ(statuses.last(), u"Analyzing with AI (batch 4 of 4)..."_s);
    // A folder planned in one batch is offered as existing in the next: software comes up in the
    // reply to batch 3 and is listed in the prompt of batch 4.
    EXPECT_FALSE(model->prompts[2].contains(u"  software/\n"));
    EXPECT_TRUE(model->prompts[3].contains(u"  software/\n"));
}

TEST_F(DirectoryOrganizerAIPlannerTest, FollowsTheUsersReviewDecision)
{
    model->answer = [this]() -> AIReply {
        const QString source = model->prompts.last().contains(u"  50 (") ? u"50"_s : u"0"_s;
        throw JudgmentError::rejected({.primaryOutput = moveReply(source, u"judged"_s)}, {});
    };
    // The first batch uses up both choices: retry sends its prompt again, then the edited reply is
    // taken. That acceptance carries over, so the second batch's rejected reply is used without a
    // question, giving three prompts.
    choices = {{JudgmentReviewChoice::retry}, {JudgmentReviewChoice::acceptEdited, moveReply(u"0"_s, u"edited"_s)}};
    EXPECT_EQ(destinations(plan(51).value().operations), (QStringList{u"/mess/edited/0"_s, u"/mess/judged/50"_s}));
    EXPECT_EQ(model->prompts.size(), 3);

    choices = {{JudgmentReviewChoice::reject}};
    // A new planner doesn't inherit the earlier acceptance. Rejecting gives up the entire plan at
    // the first of two batches, hence one more prompt.
    EXPECT_FALSE(plan(0));
    EXPECT_EQ(model->prompts.size(), 4);
}

TEST_F(DirectoryOrganizerAIPlannerTest, HidesSecretContentFromCloudProviders)
{
    install<SecretStore, ScriptedSecretStore>();
    const QString key = u"QmZrTxWbKdVnLsQmZrTxWbKdVnLsQmZr"_s;
    await(Settings::shared().setApiKey(key, AIProvider::mistral));
    entries = {
        {.url = u"/mess/a.csv"_s, .relativePath = u"a.csv"_s, .contentPreview = u"anna"_s, .containsSecret = true},
        {.url = u"/mess/b.txt"_s, .relativePath = u"b.txt"_s, .contentPreview = u"my key "_s + key},
        {.url = u"/mess/c.txt"_s, .relativePath = u"c.txt"_s, .contentPreview = u"a recipe"_s}};
    plan(0);
    EXPECT_TRUE(model->prompts.first().contains(u"  a.csv (0B, no ext)\n    content: \"anna\""));

    // The default model was sent the flagged preview, but for this provider it is left out. b.txt
    // has no flag; its preview contains the API key saved above and is withheld too. Both files
    // stay listed by name, so they can still be sorted.
    model = std::make_shared<ScriptedModel>([] { return AIReply{u"[]"_s}; }, AIProvider::groq);
    plan(0);
    EXPECT_TRUE(model->prompts.first().contains(
        u"  a.csv (0B, no ext)\n  b.txt (0B, no ext)\n  c.txt (0B, no ext)\n    content: \"a recipe\""))
        << model->prompts.first().toStdString();
}

TEST_F(DirectoryOrganizerAIPlannerTest, StopsWhenSendingSecretsIsDeclined)
{
    // Unlike a rate limit, this error ends the run at once: 51 files would need two prompts, and
    // one is sent.
    model->answer = []() -> AIReply { throw SecretScanningError(); };
    EXPECT_FALSE(plan(51));
    EXPECT_EQ(model->prompts.size(), 1);
}
