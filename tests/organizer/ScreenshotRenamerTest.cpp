/*
 * Takes real image files through the renamer, with scripted text recognition, secret storage and
 * model answers. One test follows a folder from the scan through the choice of screenshots to the
 * finished plan, and checks what becomes of good, rejected, failed and incomplete answers. The
 * other runs the same pictures against a cloud provider and a local one and compares how many
 * prompts each model received.
 */
#include "organizer/ScreenshotRenamer.h"
#include "ai/judgment/JudgmentError.h"
#include "organizer/DirectoryOrganizerScanner.h"
#include "support/Await.h"
#include "support/FolderTree.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedRecognition.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class ScreenshotRenamerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<TextRecognizer, ScriptedScreenshotReader>();
        install<SecretStore, ScriptedSecretStore>();
    }
};

TEST_F(ScreenshotRenamerTest, ProposesNamesForRemainingScreenshots)
{
    const QTemporaryDir folder;
    const auto path = [&](int number) { return folder.filePath(u"Screenshot_20240307_09410%1.PNG"_s.arg(number)); };
    const QString text = u"Enough words to tell what this is about"_s;
    for (const int number : {0, 1, 2, 3, 4})
        saveScreenshot(path(number), text);
    saveScreenshot(path(5), u"OK"_s);
    saveScreenshot(folder.filePath(u"chart.png"_s), text);
    makeOld(folder.path());

    int requestCount = 0;
    const auto model = std::make_shared<ScriptedModel>([&]() -> AIReply {
        // The rejection still carries the model's output, and the plan is expected to use it:
        // "Flagged Name" becomes flagged-name.PNG. The later requests bring a lost connection and
        // a think block that never closes, and neither may lead to a rename.
        if (++requestCount == 2)
            throw JudgmentError::rejected({.primaryOutput = u"Flagged Name"_s}, {});
        if (requestCount == 3)
            throw AIServiceError(AIServiceError::Kind::connection, u"Gone"_s);
        return {requestCount == 1 ? u"<think>Hm</think>Budget Review"_s : u"<think>Hm"_s};
    });
    // The first screenshot is already due for the trash, so this operation must stay at the front
    // of the new plan and the file must not get a rename as well.
    const OrganizerPlan before{.operations = {OrganizerOperation::trash(path(0), path(1), {})}};
    const QList<DirectoryFileEntry> screenshots =
        ScreenshotRenamer::screenshotsToName(await(DirectoryOrganizerScanner::scan(folder.path())).entries, before);
    const OrganizerPlan plan = await(ScreenshotRenamer::buildRenameOperations(screenshots, before, model));

    const QString reason = u"Descriptive name based on screenshot content"_s;
    EXPECT_EQ(plan.operations,
              (QList{before.operations[0], OrganizerOperation::rename(path(1), u"budget-review.PNG"_s, reason),
                     OrganizerOperation::rename(path(2), u"flagged-name.PNG"_s, reason)}));
    EXPECT_EQ(requestCount, 4);
    EXPECT_EQ(plan.unplannedFiles, 1);
}

TEST_F(ScreenshotRenamerTest, NeverSendsPasswordsToCloudProviders)
{
    const QTemporaryDir folder;
    // The first picture has a secret behind a German label for a password, the second has long
    // random-looking strings. The third has a number in it but is harmless, so one prompt is
    // expected for groq.
    const std::pair<QString, QString> pictures[] = {
        {u"a.png"_s, u"Router\nKennwort: "_s + u"tr0ub4dor\nNetz: Gäste"_s},
        {u"b.png"_s, u"The key for the server: 7Qm4ZrT9xWb2KdV 8nLs57Qm4ZrT9xWb2KdV8nLs5"_s}, // misread
        {u"c.png"_s, u"Budget for the spring, with 24 shelves"_s}};
    QList<DirectoryFileEntry> screenshots;
    for (const auto& [name, text] : pictures) {
        saveScreenshot(folder.filePath(name), text);
        screenshots << DirectoryFileEntry{.url = folder.filePath(name), .relativePath = name};
    }
    const auto countPrompts = [&](AIProvider provider) {
        // A new model for each call starts with an empty list of prompts, so the two counts don't
        // add up.
        const auto model = std::make_shared<ScriptedModel>([] { return AIReply{u"name"_s}; }, provider);
        await(ScreenshotRenamer::buildRenameOperations(screenshots, {}, model));
        return model->prompts.size();
    };
    EXPECT_EQ(countPrompts(AIProvider::groq), 1);
    EXPECT_EQ(countPrompts(AIProvider::ollama), 3);
}
