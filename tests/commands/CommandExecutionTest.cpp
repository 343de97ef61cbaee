/*
 * Checks the way from dictated words to the effect of a custom command. matchCustomCommand picks a
 * command from the words, the selection and the target application; processCustomCommand fills its
 * template, asks the model and pastes, copies or shows the answer. Most tests go through
 * PasteManager, whose route leads to the store of the test, while a scripted server and pasteboard
 * stand in for the outside world. A failure must leave both the clipboard and the selected text as
 * they were.
 */
#include "commands/CommandExecution.h"

#include "ai/ReplyText.h"
#include "base/Json.h"
#include "commands/Commands.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "support/PanelFixture.h"
#include "support/ShownExplanation.h"

#include <QScopedValueRollback>
#include <QWidget>

using namespace Qt::StringLiterals;

class CommandExecutionTest : public PanelFixture, protected Commands
{
protected:
    void SetUp() override
    {
        PanelFixture::SetUp();
        // PasteManager is shared by all tests, but the store is new for each, so the route has to
        // be set again.
        PasteManager::shared().setRoutes({CommandExecution::route(*store)});
        // A known content lets the tests notice an unwanted change of the clipboard.
        pasteboard->clipboard = ScriptedPasteboard::ofText(u"copied before"_s);
        store->addCommand({.name = u"Mine"_s,
                           .triggerPhrases = {u"do it"_s},
                           .promptTemplate = u"{{selected_text}}|{{dictated_text}}|{{app_name}}|{{other}}"_s});
        // The window may still be open from an earlier test, and would then pass for a new one.
        if (shownExplanation())
            shownExplanation()->close();
    }

    // Changes the command from SetUp. at() gives a copy, so the change only counts after
    // updateCommand.
    void setAction(CommandActionType action)
    {
        CustomVoiceCommand command = at(0);
        command.actionType = action;
        store->updateCommand(command);
    }

    // Says the trigger phrase in Notes, by way of the route. An empty selection means that nothing
    // is selected.
    static Task<> say(const QString& selection, std::stop_token stop = {})
    {
        return PasteManager::shared().processAndPasteText(
            {.text = u"Do it"_s, .target = Application{.name = u"Notes"_s}, .selection = selection}, stop);
    }
};

TEST_F(CommandExecutionTest, SelectsTheFirstMatchingCommand)
{
    // None of these phrases contains a word. They mustn't match everything, nor the lone dash in
    // "An ordinary - sentence to fix."
    store->addCommand({.name = u"blank"_s, .triggerPhrases = {u""_s, u" "_s, u"-"_s}});
    store->addCommand({.name = u"off"_s, .triggerPhrases = {u"fix"_s}, .isEnabled = false});
    store->addCommand({.name = u"mail"_s, .triggerPhrases = {u"fix"_s}, .targetApps = QStringList{u"MAIL"_s}});
    store->addCommand({.name = u"upper"_s, .triggerPhrases = {u"x y"_s, u"Fix it"_s}, .targetApps = QStringList()});
    store->addCommand({.name = u"lower"_s, .triggerPhrases = {u"fix it now"_s, u"kürzer"_s}});
    // In Notes, "Please fix, it now." skips the disabled command and the one for MAIL, and takes
    // "upper" before "lower" with its longer phrase: the order in the store decides. In Mail the
    // earlier "mail" wins, regardless of case. An empty list of applications means no limit. The
    // last two sentences contain "fix it", but go on like ordinary text.
    const struct
    {
        QString said, application, command;
    } cases[] = {
        {u"Please fix, it now."_s, u"Notes"_s, u"upper"_s},
        {u"Please fix it now."_s, u"Mail"_s, u"mail"_s},
        {u"KÜRZER"_s, u"Notes"_s, u"lower"_s},
        {u"An ordinary - sentence to fix."_s, u"Notes"_s, {}},
        {u"We will fix it tomorrow."_s, u"Notes"_s, {}},
        {u"Please fix it before the guests arrive."_s, u"Notes"_s, {}},
    };
    for (const auto& [said, application, command] : cases) {
        const auto found = CommandExecution::matchCustomCommand(
            store->enabledCommands(), {.text = said, .target = Application{.name = application}});
        EXPECT_EQ(found ? found->name : QString(), command) << said.toStdString();
    }
}

TEST_F(CommandExecutionTest, ReplacesSelectedTextWithDictatedSentences)
{
    // With a selection, this could be a command or a replacement for the selected text, so the
    // model is asked. Its keyword QUORIN_TEXT says that the words are meant as text.
    const Transcript sentence{.text = u"We will do it in March."_s, .selection = u"Old."_s};
    for (const auto action :
         {CommandActionType::paste, CommandActionType::showInChat, CommandActionType::copyToClipboard}) {
        setAction(action);
        CustomVoiceCommand command = at(0);
        command.promptTemplate = u"Shorten: {{selected_text}}"_s;
        store->updateCommand(command);
        model.answer("/api/generate", reply("QUORIN_TEXT We will do it in March."));
        await(PasteManager::shared().processAndPasteText(sentence, {}));
        EXPECT_TRUE(model.requests().back().body.contains("QUORIN_TEXT"));
    }
    // The sentence is pasted without the keyword, whichever action the command has.
    EXPECT_EQ(pasteboard->pasted, QStringList(3, sentence.text));
    EXPECT_FALSE(shownExplanation());

    setAction(CommandActionType::showInChat);
    // Here the keyword is followed by something other than the dictated sentence, so the answer is
    // shown and not pasted.
    model.answer("/api/generate", reply("QUORIN_TEXT The old one, shorter."));
    await(PasteManager::shared().processAndPasteText(sentence, {}));
    EXPECT_TRUE(shownExplanation()) << "a misused keyword mustn't replace the selected text";
    EXPECT_EQ(pasteboard->pasted.size(), 3);
}

TEST_F(CommandExecutionTest, IgnoresCommandPhrasesInMessages)
{
    const auto matches = [this](const QString& said, const QString& selection) {
        return CommandExecution::matchCustomCommand(
                   store->enabledCommands(),
                   {.text = said, .target = Application{.kind = ApplicationKind::mail}, .selection = selection})
            .has_value();
    };
    // All three contain "do it". In a mail, words such as "later today" make it part of a message,
    // even with a selection, whereas "Can you" and "please" leave it a command.
    EXPECT_FALSE(matches(u"I will do it later today."_s, u"old"_s));
    EXPECT_FALSE(matches(u"Can you do it today?"_s, {}));
    EXPECT_TRUE(matches(u"Can you do it, please?"_s, u"old"_s));
}

TEST_F(CommandExecutionTest, LeavesEmailRequestsToTheChat)
{
    store->addCommand({.name = u"any"_s, .triggerPhrases = {u"list"_s}, .requiresSelectedText = false});
    store->addCommand({.name = u"polish"_s, .triggerPhrases = {u"polish my email"_s}});
    store->addCommand({.name = u"summary"_s, .triggerPhrases = {u"summarize"_s, u"give me a summary"_s}});
    // The third column is the expected command with automation, the fourth the one without.
    // "Summarize my emails." has no text to work on, so the chat takes it if it can reach the
    // mails. "Summarize this email." means a text at hand, and "polish my email" is itself a
    // trigger phrase, so both stay commands.
    const struct
    {
        QString said, selection, command, unautomated;
        bool isForChat;
    } cases[] = {
        {u"Summarize my emails."_s, {}, {}, u"summary"_s, true},
        {u"Give me a summary of my last two e mails."_s, {}, {}, {}, true},
        {u"Summarize my calendar."_s, u"Monday: dentist"_s, u"summary"_s, u"summary"_s, false},
        {u"Summarize this email."_s, {}, u"summary"_s, u"summary"_s, false},
        {u"Polish my email."_s, {}, u"polish"_s, u"polish"_s, false},
        {u"List my appointments."_s, {}, u"any"_s, u"any"_s, false},
    };
    for (const bool isAutomated : {true, false}) {
        Settings::shared().automationEnabled.set(isAutomated);
        for (const auto& [said, selection, command, unautomated, isForChat] : cases) {
            const Transcript transcript{.text = said, .selection = selection};
            const auto found = CommandExecution::matchCustomCommand(store->enabledCommands(), transcript);
            EXPECT_EQ(found ? found->name : QString(), isAutomated ? command : unautomated) << said.toStdString();
            EXPECT_EQ(CommandExecution::isForChat(store->enabledCommands(), transcript), isAutomated && isForChat)
                << said.toStdString();
        }
    }
    // The target is now a window of the program itself, where the words belong to the
    // conversation.
    const QWidget chat;
    EXPECT_FALSE(CommandExecution::matchCustomCommand(
        store->enabledCommands(),
        {.text = u"Summarize that."_s, .target = Application{.window = quint32(chat.winId())}}))
        << "it's about the last answer";
}

TEST_F(CommandExecutionTest, FillsTemplatesAndPastesAnswers)
{
    model.answer("/api/generate", reply("<think>Hm.</think>Here is the corrected text:\\n\\nNew."));
    // The selected text looks like a placeholder, but must reach the model unchanged: inserted
    // text isn't filled in again. Unknown placeholders such as {{other}} stay too.
    await(say(u"{{dictated_text}}\n"_s));
    EXPECT_EQ(Json::parseObject(model.requests().back().body)[u"prompt"].toString(),
              u"{{dictated_text}}\n|Do it|Notes|{{other}}\n\n"_s + askForTextOnly.toString());
    // The thoughts and the introduction are removed, and the line break at the end of the
    // selection is restored.
    EXPECT_EQ(pasteboard->pasted, QStringList{u"New.\n"_s});
}

TEST_F(CommandExecutionTest, IncludesAdditionalInstructions)
{
    model.answer("/api/generate", reply("New."));
    CustomVoiceCommand command = at(0);
    command.promptTemplate = u"Shorten: {{selected_text}}"_s;
    // The template has no place for the dictated words. The bare phrase adds nothing to it, but
    // with a further wish the words have to go along.
    for (const auto& [said, goesAlong] : {std::pair("Do it.", false), std::pair("Do it, and add the date.", true)}) {
        await(
            CommandExecution::processCustomCommand(command, {.text = QLatin1String(said), .selection = u"old"_s}, {}));
        EXPECT_EQ(model.requests().back().body.contains("Do it"), goesAlong) << said;
    }
}

TEST_F(CommandExecutionTest, AddsSelectedTextWithoutAPlaceholder)
{
    model.answer("/api/generate", reply("New."));
    // A command that needs a selection gets it appended after an empty line. One that doesn't need
    // it mustn't send it unasked.
    for (const bool isNeeded : {true, false}) {
        const CustomVoiceCommand command{.promptTemplate = u"Reply to this message."_s,
                                         .requiresSelectedText = isNeeded};
        await(CommandExecution::processCustomCommand(command, {.selection = u"See you at 5?"_s}, {}));
        const QString prompt = Json::parseObject(model.requests().back().body)[u"prompt"].toString();
        EXPECT_EQ(prompt.startsWith(u"Reply to this message.\n\nSee you at 5?\n\n"_s), isNeeded);
        EXPECT_EQ(prompt.contains(u"See you"_s), isNeeded);
    }
}

TEST_F(CommandExecutionTest, CopiesOrShowsAnswers)
{
    model.answer("/api/generate", reply("<think>Hm.</think>New."));
    setAction(CommandActionType::showInChat);
    await(say(u"old"_s));
    ASSERT_TRUE(shownExplanation());
    EXPECT_EQ(shownExplanation()->windowTitle(), u"Mine"_s);
    EXPECT_TRUE(explanationTexts().contains(u"New."_s));
    // Showing an answer leaves the clipboard alone.
    EXPECT_EQ(await(pasteboard->text()), u"copied before"_s);

    setAction(CommandActionType::copyToClipboard);
    await(say(u"old"_s));
    EXPECT_EQ(await(pasteboard->text()), u"New."_s);
    EXPECT_EQ(pasteboard->pasted, QStringList());

    // An answer that looks like a refusal isn't copied at once. The earlier answer stays in the
    // clipboard until the user chooses to use the new one.
    model.answer("/api/generate", reply("I can't help with that request."));
    await(say(u"old"_s));
    EXPECT_EQ(await(pasteboard->text()), u"New."_s);
    ASSERT_TRUE(shownAlert());
    press(u"Use It"_s);
    EXPECT_TRUE(waitUntil([] { return await(pasteboard->text()) == u"I can't help with that request."; }));
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(CommandExecutionTest, ReportsFailuresWithoutChangingAnything)
{
    // An error from the server, a blank answer and one with nothing but thoughts all count as
    // failures.
    const std::pair<QByteArray, int> failures[] = {
        {R"({"error": "broken"})", 500}, {reply(" "), 200}, {reply("<think>Hm.</think>"), 200}};
    for (const auto& [body, status] : failures) {
        HttpServer failing;
        failing.answer("/api/generate", body, status);
        useModel(failing);
        for (const auto action :
             {CommandActionType::paste, CommandActionType::showInChat, CommandActionType::copyToClipboard}) {
            setAction(action);
            EXPECT_THROW(await(say(u"old"_s)), Error);
            EXPECT_EQ(await(pasteboard->text()), u"copied before"_s) << body.constData();
            EXPECT_FALSE(shownExplanation());
            ASSERT_TRUE(shownAlert());
            EXPECT_TRUE(shownButton(u"Write It as Text"_s));
            // Closes the alert, so that the next round can't mistake it for its own.
            press(u"OK"_s);
        }
    }
}

TEST_F(CommandExecutionTest, RejectsTruncatedAnswers)
{
    // "length" means that the model stopped at its limit. Half an answer mustn't replace the whole
    // text.
    model.answer("/api/generate", R"({"response": "The first half", "done": true, "done_reason": "length"})");
    for (const CommandActionType action : {CommandActionType::paste, CommandActionType::copyToClipboard}) {
        setAction(action);
        EXPECT_THROW(await(say(u"old"_s)), Error);
        ASSERT_TRUE(shownAlert());
        press(u"OK"_s);
    }
    EXPECT_EQ(pasteboard->pasted, QStringList());
}

TEST_F(CommandExecutionTest, ReportsAMissingSelectionOrPrompt)
{
    model.answer("/api/generate", reply("New."));
    // The alert is answered before the task is awaited; a task that waits for the answer would
    // otherwise never end.
    const auto isTold = [](Task<> saying) {
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_TRUE(shownButton(u"Write It as Text"_s));
        press(u"OK"_s);
        await(std::move(saying));
    };
    isTold(say({}));
    CustomVoiceCommand command = at(0);
    command.requiresSelectedText = false;
    store->updateCommand(command);
    // Without the need for a selection, the same words work, which gives the one pasted answer at
    // the end.
    await(say({}));
    command.promptTemplate.clear();
    store->updateCommand(command);
    // An empty template is reported even though there's a selection.
    isTold(say(u"old"_s));
    EXPECT_EQ(pasteboard->pasted, QStringList{u"New."_s});
}

TEST_F(CommandExecutionTest, ShowsDoneOnlyForSpokenCommands)
{
    const auto isDoneShown = [] {
        // Searches the widgets of the whole application, since the label in the overlay can't be
        // reached directly.
        const auto isDone = [](QWidget* widget) {
            const auto* label = qobject_cast<QLabel*>(widget);
            return label && label->text() == u"Done";
        };
        return std::ranges::any_of(QApplication::allWidgets(), isDone);
    };
    model.answer("/api/generate", reply("New."));
    RecordingOverlayController::shared().showOverlay();
    RecordingOverlayController::shared().showUnfinished(u"Do it"_s);
    // Called directly, as for a command that was clicked, this succeeds without touching the
    // overlay. Only the spoken one after it reports there.
    EXPECT_TRUE(await(CommandExecution::processCustomCommand(at(0), {.selection = u"clicked"_s}, {})));
    EXPECT_FALSE(isDoneShown());
    await(say(u"old"_s));
    EXPECT_TRUE(isDoneShown());
}

TEST_F(CommandExecutionTest, ReportsAnswersThatCannotBeCopied)
{
    model.answer("/api/generate", reply("New."));
    setAction(CommandActionType::copyToClipboard);
    // Unblocks the clipboard again even if an assertion ends the test early.
    const QScopedValueRollback held(pasteboard->isClipboardBlocked, true);
    await(say(u"old"_s));
    ASSERT_TRUE(shownAlert());
    // The alert contains the answer, so it isn't lost.
    EXPECT_TRUE(shownText().contains(u"New."_s));
    press(u"OK"_s);
}
