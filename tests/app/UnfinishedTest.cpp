/*
 * Checks that text the user hasn't finished or sent survives quitting and restarting. Drafts and
 * records go into the shared UnfinishedTexts, Unfinished::mayQuit() asks before something unsaved
 * is lost, and Unfinished::tell() reports or restores it at the next start. The tests share these
 * objects, so what one leaves behind can reach the next.
 */
#include "app/Unfinished.h"

#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardMonitor.h"
#include "config/Settings.h"
#include "storage/UnfinishedTexts.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "ui/controls/PasteableTextView.h"
#include "wizard/CodeGenerationController.h"

using namespace Qt::StringLiterals;
using Kind = UnfinishedText::Kind;

class UnfinishedTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        secrets = install<SecretStore, ScriptedSecretStore>();
        install<Pasteboard, ScriptedPasteboard>();
        install<Workspace, ScriptedWorkspace>();
    }

    static inline ScriptedSecretStore* secrets;
};

// This test comes first: once the store has its key, locking the keyring changes nothing.
TEST_F(UnfinishedTest, AsksBeforeQuittingWithUnsavedText)
{
    secrets->isLocked = true;
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    EXPECT_TRUE(await(Unfinished::mayQuit())) << "there's nothing to lose";
    texts.setDraft(UnfinishedTexts::Panel::request, u"half a request"_s);
    // The order matters: after "Cancel" and "Quit Anyway" the draft is still unsaved, so the next
    // round is asked again. "Try Again" comes last, because it saves the draft and ends the
    // questions.
    for (const auto& [button, mayQuit] :
         {std::pair(u"Cancel"_s, false), {u"Quit Anyway"_s, true}, {u"Try Again"_s, true}}) {
        Task<bool> answer = Unfinished::mayQuit();
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_TRUE(shownText().contains(u"half a request"_s));
        press(button);
        EXPECT_EQ(await(std::move(answer)), mayQuit) << button.toStdString();
    }
    // No button is pressed, so this would hang if an alert still appeared.
    EXPECT_TRUE(await(Unfinished::mayQuit())) << "the user has unlocked the keyring";
    // Removes the draft from the shared object before other tests use it.
    texts.setDraft(UnfinishedTexts::Panel::request, {});
}

TEST_F(UnfinishedTest, ReportsUnfinishedWorkAfterRestarting)
{
    ClipboardMonitor::shared().followSettings();
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    // Over 300 characters long, to see that the alert shows the request in full.
    const QString request = u"Greet Anna "_s + QString(300, u'x');

    // With the clipboard history on, unsent text goes there and one alert is enough. With it off,
    // a second alert has to show the text, or it would be lost.
    for (const bool hasHistory : {true, false}) {
        Settings::shared().clipboardHistoryEnabled.set(hasHistory);
        // Leaves only this round's texts in the history for the comparison at the end.
        ClipboardHistoryStore::shared().removeAll();
        texts.save({.kind = Kind::request, .text = request});
        texts.save({.kind = Kind::action, .text = u"Email Send: ann@example.com"_s});
        texts.save({.kind = Kind::unsent, .text = u"half a question"_s});
        const Task<> report = Unfinished::tell();
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_TRUE(shownText().contains(request));
        EXPECT_TRUE(shownText().contains(u"ann@example.com"_s));
        press(u"OK"_s);
        if (!hasHistory) {
            ASSERT_TRUE(waitUntil(shownAlert));
            EXPECT_TRUE(shownText().contains(u"half a question"_s));
            press(u"OK"_s);
        }
        EXPECT_TRUE(waitUntil([&] { return report.isReady(); }));
        // Whatever has been reported is removed, so the next start doesn't report it again.
        EXPECT_TRUE(texts.records().isEmpty());
        QStringList savedTexts;
        for (const ClipboardItem& item : ClipboardHistoryStore::shared().records())
            savedTexts.prepend(item.content);
        EXPECT_EQ(savedTexts, hasHistory ? QStringList{u"half a question"_s} : QStringList());
    }
}

TEST_F(UnfinishedTest, SavesUnsentTextFromAnyWindow)
{
    PasteableTextView letter;
    letter.show();
    // Text set by the program doesn't count as the user's work until something is inserted.
    letter.setPlainText(u"Dear Ann, "_s);
    Unfinished::saveUnsentTexts();
    EXPECT_TRUE(UnfinishedTexts::shared().records().isEmpty()) << "the user hasn't typed anything";
    // Setting the text leaves the cursor at the start, so the insertion below would otherwise come
    // before "Dear Ann".
    letter.moveCursor(QTextCursor::End);
    letter.insertPlainText(u"thank you"_s);
    Unfinished::saveUnsentTexts();
    // Saving again must not add a second copy of the same text.
    Unfinished::saveUnsentTexts();
    const QList<UnfinishedText> saved = UnfinishedTexts::shared().records();
    ASSERT_EQ(saved.size(), 1);
    EXPECT_EQ(saved.first().text, u"Dear Ann, thank you"_s);
}

TEST_F(UnfinishedTest, RestoresTheWizardDescriptionAfterARestart)
{
    CodeGenerationController& wizard = CodeGenerationController::shared();
    const QString description = u"Rename my scans"_s;
    wizard.resume(description);
    Unfinished::saveUnsentTexts();
    wizard.resume({}); // the next start begins without it
    // Brings the saved draft back into the wizard, which was emptied just before.
    await(Unfinished::tell());
    EXPECT_EQ(wizard.unfinishedDescriptions(), QStringList{description});
    wizard.resume({});
    // Saving an empty wizard has to clear the stored draft too, or the old description would
    // return at each start.
    Unfinished::saveUnsentTexts();
    EXPECT_EQ(UnfinishedTexts::shared().draft(UnfinishedTexts::Panel::wizard), QString());
}
