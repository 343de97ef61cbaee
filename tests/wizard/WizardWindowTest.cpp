/*
 * Walks the whole wizard as a user would, from the first step to the finished script, against a
 * local server that plays the model. The name of the chosen model decides how a run goes: "good"
 * succeeds, "sloppy" needs its errors fixed, "broken" can't be fixed and "chatty" gives an
 * unusable reply. Most tests start with goToLastPage() or generate(), answer the questions that
 * appear, and then check the page, the log, the settings and the files in the temporary folder.
 * Tests that need other replies set up their own HttpServer and call useModel() before opening the
 * window.
 */
#include "ai/AIServiceFactory.h"
#include "base/Files.h"
#include "base/ProcessAlive.h"
#include "generators/scripts/ScriptTools.h"
#include "support/ScriptWriter.h"
#include "wizard/LLMPickerView.h"
#include "wizard/WizardFixture.h"

#include <gmock/gmock.h>
#include <QComboBox>
#include <QFileDialog>
#include <QLineEdit>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class WizardWindowTest : public WizardFixture
{
protected:
    WizardWindowTest() { useModel(writer.server); }

    /// Continues to the last page, with this model chosen.
    void goToLastPage(const QString& model, const QString& path = {})
    {
        // Must be set before the window opens, so that the picker on the last page starts with
        // this model.
        settings.ollamaModel.set(model);
        open(u"Greet people"_s);
        shown<QLineEdit>()->setText(u"My Greeter-2"_s);
        click(u"Next"_s);
        click(u"Next"_s);
        shown<QLineEdit>()->setText(path.isEmpty() ? folder.path() : path);
        click(u"Next"_s);
        // The list of models arrives asynchronously, and the run should start with a settled
        // choice.
        ASSERT_TRUE(waitUntil([this] { return shown<LLMPickerView>()->isReady(); }));
    }
    void generate(const QString& model, const QString& path = {})
    {
        goToLastPage(model, path);
        click(u"Generate Script"_s);
    }

    /// Chooses a model in the model dialog.
    void pick(const QString& model) const
    {
        ASSERT_TRUE(shows(u"Choose a Model"_s));
        auto* picker = shownAlert()->findChild<LLMPickerView*>();
        ASSERT_TRUE(waitUntil([&] { return picker->isReady(); }));
        // The picker has several boxes, so the one that lists the model is used. The signal is
        // emitted by hand because Qt sends textActivated only for a user's choice, not when code
        // changes the box.
        for (auto* box : picker->findChildren<QComboBox*>()) {
            if (box->findText(model) >= 0)
                Q_EMIT box->textActivated(model);
        }
    }

    ScriptWriter writer;
};

TEST_F(WizardWindowTest, EnterContinuesOrFocusesMissingFields)
{
    open();
    auto* name = shown<QLineEdit>();
    auto* description = shown<QPlainTextEdit>();
    // Spaces and punctuation alone don't make a name, so Return leaves the focus here.
    name->setText(u" ?! "_s);
    tap(Qt::Key_Return);
    EXPECT_EQ(window->focusWidget(), name);
    EXPECT_TRUE(shows(u"Enter a name with at least one letter or digit."_s));
    // A single letter outside ASCII is enough, so Return moves on to the next missing field.
    name->setText(u"ä"_s);
    tap(Qt::Key_Return);
    ASSERT_EQ(window->focusWidget(), description);
    EXPECT_TRUE(shows(u"Describe what it should do."_s));

    // The first request fills the empty description; the second must not overwrite it.
    open(u"write a script that greets"_s);
    open(u"write another script"_s);
    EXPECT_EQ(description->toPlainText(), u"write a script that greets"_s);
    // Neither Return in the description nor Escape leaves the first step, so the name needs the
    // focus again before Return can continue.
    tap(Qt::Key_Return);
    tap(Qt::Key_Escape);
    EXPECT_TRUE(shows(u"Step 1 of 4"_s));

    name->setFocus();
    tap(Qt::Key_Return);
    // The summary below lists Linux first, whatever the order of the clicks.
    click(u"macOS"_s);
    click(u"Linux"_s);
    // The first Return leads to step 3; the second stays there because the folder is still empty.
    tap(Qt::Key_Return);
    tap(Qt::Key_Return);
    EXPECT_TRUE(shows(u"Step 3 of 4"_s));
    // Spaces around the path are dropped, "~" becomes the home folder and a trailing slash goes. A
    // relative path starts at the home folder and is simplified: "b/../c d" becomes "/c d" below
    // it.
    for (const auto& [typed, path] : {std::pair(" ~ ", ""), {"~/a/", "/a"}, {"b/../c d", "/c d"}}) {
        shown<QLineEdit>()->setText(QLatin1String(typed));
        tap(Qt::Key_Return);
        EXPECT_TRUE(shows(u"Script Name: ä\nLanguage: Bash\nTarget OS: Linux, macOS\nOutput: %1%2/ä.sh"_s.arg(
            QDir::homePath(), QLatin1String(path))));
        click(u"Back"_s);
    }
}

TEST_F(WizardWindowTest, PreselectsTheRequestedLanguageOnce)
{
    open(u"write a python script that greets"_s);
    shown<QLineEdit>()->setText(u"greet"_s);
    click(u"Next"_s);
    ASSERT_EQ(shown<QComboBox>()->currentText(), u"Python"_s);
    // The request only sets the initial language. Returning to this page must not replace the
    // user's own choice with Python again.
    shown<QComboBox>()->setCurrentText(u"Ruby"_s);
    click(u"Back"_s);
    click(u"Next"_s);
    EXPECT_EQ(shown<QComboBox>()->currentText(), u"Ruby"_s);
}

TEST_F(WizardWindowTest, TabReachesCancelLast)
{
    open(u"Greet people"_s);
    shown<QLineEdit>()->setText(u"greet"_s);
    for (int step = 1; step <= 4; ++step) {
        // Step 3 can't be left without a folder.
        if (step == 3)
            shown<QLineEdit>()->setText(folder.path());
        const QString next = step < 4 ? u"Next"_s : u"Generate Script"_s;
        // Only the last step has a picker to wait for; the check of the step keeps the others from
        // looking for one.
        ASSERT_TRUE(step < 4 || waitUntil([this] { return shown<LLMPickerView>()->isReady(); }));
        QStringList reached;
        // Thirty presses go round the page's widgets. Only buttons are noted, and the expected
        // ones must follow each other directly: "Next, Cancel" on step 1 and "Next, Back, Cancel"
        // on step 2.
        for (int i = 0; i < 30; ++i) {
            tap(Qt::Key_Tab);
            if (const auto* focused = qobject_cast<QAbstractButton*>(window->focusWidget()))
                reached << focused->text();
        }
        const QString buttons = next + (step > 1 ? u", Back, Cancel"_s : u", Cancel"_s);
        EXPECT_TRUE(reached.join(u", "_s).contains(buttons)) << step << qPrintable(reached.join(u", "_s));
        if (step < 4)
            click(next);
    }
}

TEST_F(WizardWindowTest, ShowsTheDisclaimerUntilDisabled)
{
    settings.file().setValue(u"Quorin_CodeGeneration_SuppressDisclaimer"_s, false);
    // The first round confirms without ticking the box, so the disclaimer must return in the
    // second. That round ticks it, and the third opening stays quiet.
    for (const bool declines : {false, true}) {
        open();
        ASSERT_TRUE(waitUntil(shownAlert));
        shownButton(u"Don't show this again"_s)->setChecked(declines);
        press(u"I Understand"_s);
        ASSERT_TRUE(waitUntil([this] { return !window->findChild<QDialog*>(); }));
        window->close();
    }
    open();
    // That nothing appears can only be seen by watching for a while.
    EXPECT_TRUE(staysSo([] { return !shownAlert(); }, CodeGenerationController::activationTimeout));
}

TEST_F(WizardWindowTest, UsesTheModelShownOnThePage)
{
    // The saved provider and the requested model both differ from what the page ends up showing,
    // Ollama with "good". The run must use the model shown and still leave the saved provider as
    // it was.
    settings.aiProvider.set(int(AIProvider::appleIntelligence));
    // None of these nested folders exists yet, so the run has to create them all.
    const QString path = folder.filePath(u"a_long_name_of_a_folder/"_s.repeated(8) + u"end"_s);
    goToLastPage(u"not installed"_s, path);
    click(u"Generate Script"_s);
    ASSERT_TRUE(shows(u"Your Script Is Ready"_s));
    EXPECT_THAT(log(), AllOf(testing::StartsWith("Quorin Code Generation Log\n==========================\n"
                                                 "App Name: My Greeter-2\nApp Type: Script\nFramework: Bash\n"
                                                 "LLM: Ollama (Local) (good)\nGenerated: "),
                             HasSubstr("] All files generated successfully\n")));
    EXPECT_THAT(writer.requestedModels, testing::Each(u"good"_s));
    EXPECT_EQ(settings.aiProvider(), int(AIProvider::appleIntelligence));
    // Return on the result page opens the output folder without any click.
    tap(Qt::Key_Return);
    EXPECT_EQ(desktop->opened.last(), QUrl::fromLocalFile(path));

    click(u"Save Log…"_s);
    shownAlert()->accept();
    ASSERT_TRUE(shows(u"Log Saved"_s));
    press(u"Show in Folder"_s);
    // The log's name drops the space of "My Greeter-2" and turns the hyphen into an underscore,
    // unlike the script, which is called my_greeter2.sh.
    const QString saved = QDir::home().filePath(u"MyGreeter_2_generation_log.txt"_s);
    EXPECT_EQ(readFile(saved).toStdString(), log());
    EXPECT_TRUE(waitUntil([&] { return desktop->opened.last() == QUrl::fromLocalFile(saved); }));
    QFile::remove(saved); // or the next save dialog would ask whether to replace it

    const QPointer first = window;
    // After a finished run, closing gives up the window, so the next request gets a new one with
    // an empty name.
    window->close();
    open(u"write a script that sorts my photos"_s);
    EXPECT_NE(window, first);
    EXPECT_EQ(shown<QLineEdit>()->text(), QString());
    EXPECT_EQ(shown<QPlainTextEdit>()->toPlainText(), u"write a script that sorts my photos"_s);
}

TEST_F(WizardWindowTest, ShowsTheResultBeforeQueuedRequests)
{
    const QStringList next{u"write a script that sorts my photos"_s, u"write a script that counts words"_s};
    generate(u"good"_s);
    // Requests that arrive during a run wait their turn, and the log names the one that comes
    // next.
    for (const QString& request : next)
        open(request);
    EXPECT_THAT(log(), HasSubstr("Next: “write a script that sorts my photos”"));
    // Closing during the run only hides the window. It must come back with the result and not with
    // a queued request.
    window->close();
    ASSERT_TRUE(shows(u"Your Script Is Ready"_s));
    EXPECT_TRUE(window->isVisible());

    window->close();
    // Queued requests come up in the order they were made, one for each opening, and Cancel makes
    // room for the next.
    for (const QString& request : next) {
        open();
        EXPECT_EQ(shown<QPlainTextEdit>()->toPlainText(), request);
        click(u"Cancel"_s);
    }
}

TEST_F(WizardWindowTest, OnlyCancelDiscardsARequest)
{
    for (const QString& request : {u"write a script that greets"_s, u"write a script that sorts my photos"_s}) {
        open(request);
        // Closing keeps the request, so opening without one brings it back.
        window->close();
        open();
        EXPECT_EQ(shown<QPlainTextEdit>()->toPlainText(), request);
        window->close();
    }
    // The newest request comes first. Each Cancel discards the one shown, until the description is
    // empty.
    for (const QString& order :
         {u"write a script that sorts my photos"_s, u"write a script that greets"_s, QString()}) {
        open();
        EXPECT_EQ(shown<QPlainTextEdit>()->toPlainText(), order);
        click(u"Cancel"_s);
    }
}

TEST_F(WizardWindowTest, SavesTheSelectedModelWhenStarting)
{
    goToLastPage(u"chatty"_s);
    for (auto* box : shown<LLMPickerView>()->findChildren<QComboBox*>()) {
        if (box->findText(u"good"_s) >= 0)
            Q_EMIT box->textActivated(u"good"_s);
    }
    EXPECT_TRUE(shows(u"The rest of Quorin will use it, too."_s));
    // Choosing a model on the page only announces the change; the setting is written when the run
    // starts.
    EXPECT_EQ(settings.ollamaModel(), u"chatty"_s);
    click(u"Generate Script"_s);
    EXPECT_TRUE(shows(u"Your Script Is Ready"_s));
    EXPECT_EQ(settings.ollamaModel(), u"good"_s);
}

TEST_F(WizardWindowTest, NeverSwitchesToACloudModel)
{
    HttpServer ollama;
    // The only installed model is a cloud one, so the picker keeps the missing "mistral" selected
    // instead of moving to it.
    ollama.answer("/api/tags", R"({"models": [{"name": "gpt-oss:120b-cloud"}]})");
    useModel(ollama);
    LLMPickerView picker({AIProvider::ollama, u"mistral"_s});
    picker.show();
    ASSERT_TRUE(waitUntil([&] { return picker.isReady(); }));
    EXPECT_EQ(picker.selected().ollamaModel, u"mistral"_s);
}

TEST_F(WizardWindowTest, NeverSwitchesToACloudProvider)
{
    // A stored key makes a cloud provider usable, yet the picker must replace the unavailable
    // remote computer with Ollama.
    await(settings.setApiKey(u"key"_s, AIProvider::anthropic));
    LLMPickerView picker({AIProvider::quorinRemote});
    picker.show();
    EXPECT_TRUE(waitUntil([&] { return picker.isReady(); }));
    EXPECT_EQ(picker.selected().provider, AIProvider::ollama);
    // The secret store is installed once for the whole suite, so the key would still be there in
    // later tests.
    await(settings.setApiKey({}, AIProvider::anthropic));
}

TEST_F(WizardWindowTest, AsksBeforeReplacingAMissingProvider)
{
    // The remote computer is available while the wizard is filled in and disappears just before
    // the start.
    AIServiceFactory::setRemoteComputer({.pairedModel = [] { return u"far"_s; }});
    settings.aiProvider.set(int(AIProvider::quorinRemote));
    goToLastPage(u"good"_s);
    AIServiceFactory::setRemoteComputer({});
    click(u"Generate Script"_s);
    // Retry meets the same missing provider and asks again; the second button opens the model
    // dialog.
    for (const QString& button : {u"Retry"_s, u"Try Another Model…"_s}) {
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_THAT(shownText().toStdString(), HasSubstr("Quorin Computer (Remote) isn't available"));
        press(button);
    }
    // Until the user has chosen, no other model may receive a request.
    EXPECT_EQ(writer.requestedModels, QStringList());
    pick(u"sloppy"_s);
    press(u"Use This Model"_s);
    ASSERT_TRUE(shows(u"Errors fixed"_s));
    EXPECT_THAT(log(),
                AllOf(HasSubstr("LLM: Ollama (Local) (sloppy)"), HasSubstr("Switched to model: Ollama (sloppy)")));
}

TEST_F(WizardWindowTest, ReopensToShowAnUnusableReply)
{
    generate(u"chatty"_s);
    // The run continues in the hidden window, and the question about the reply must bring it back.
    window->close();
    ASSERT_TRUE(shows(u"Last response:\n"_s + QLatin1String(ScriptWriter::chatter)));
    EXPECT_TRUE(window->isVisible());
    // The skipped file is the script itself, so the run counts as failed.
    press(u"Skip File"_s);
    EXPECT_TRUE(shows(u"Generation Failed"_s));
    EXPECT_TRUE(shows(u"Couldn't be generated: my_greeter2.sh"_s));
    EXPECT_THAT(log(), Not(HasSubstr("All files generated")));
}

TEST_F(WizardWindowTest, ContinuesWithTheNewlySelectedModel)
{
    generate(u"chatty"_s);
    ASSERT_TRUE(shows(u"Last response:"_s));
    press(u"Switch Model…"_s);
    pick(u"good"_s);
    // Forgets the requests to the first model, so the list checked below holds only those sent
    // after the switch.
    writer.requestedModels.clear();
    press(u"Use This Model"_s);
    ASSERT_TRUE(shows(u"Your Script Is Ready"_s));
    EXPECT_EQ(writer.requestedModels, QStringList({u"good"_s, u"good"_s}));
    EXPECT_EQ(settings.ollamaModel(), u"good"_s);
}

TEST_F(WizardWindowTest, CancelingAModelSwitchKeepsTheCurrentModel)
{
    generate(u"broken"_s);
    ASSERT_TRUE(shows(u"1 file(s) could not be fixed after multiple attempts:\n\n• my_greeter2.sh\n"_s));
    press(u"Switch Model…"_s);
    // A model picked in the dialog takes effect only with "Use This Model". After Cancel the old
    // one stays saved and the errors are reported.
    pick(u"good"_s);
    press(u"Cancel"_s);
    EXPECT_TRUE(shows(u"Errors remain in: my_greeter2.sh"_s));
    EXPECT_EQ(settings.ollamaModel(), u"broken"_s);
}

TEST_F(WizardWindowTest, OffersAnotherModelBeforeStarting)
{
    goToLastPage(u"good"_s);
    // The picker was ready with a working server; from here on nothing answers, so the run must
    // ask before it starts.
    settings.ollamaBaseURL.set(u"http://127.0.0.1:1"_s);
    click(u"Generate Script"_s);
    ASSERT_TRUE(shows(u"or try anyway?"_s));
    press(u"Cancel Generation"_s);
    ASSERT_TRUE(shows(u"Generation Failed"_s));
    // The failure page is enough after the user's own cancellation, without another message on
    // top.
    EXPECT_FALSE(shownAlert());

    click(u"Retry"_s);
    ASSERT_TRUE(shows(u"or try anyway?"_s));
    // The server is reachable again before the dialog opens, so that its picker can list "good".
    settings.ollamaBaseURL.set(writer.server.url());
    press(u"Switch Model…"_s);
    pick(u"good"_s);
    press(u"Use This Model"_s);
    EXPECT_TRUE(shows(u"Your Script Is Ready"_s));
}

TEST_F(WizardWindowTest, DeletesOnlyUnchangedFilesOnRetry)
{
    const QTemporaryDir other;
    // The second attempt goes to a folder with a README.md of its own, which must be kept; the new
    // one becomes "README 2.md".
    writeFile(other.filePath(u"README.md"_s), "another project");
    generate(u"broken"_s);
    ASSERT_TRUE(shows(u"could not be fixed"_s));
    // Changing a generated file while the question is open makes it the user's, so the next
    // attempt may not delete it.
    writeFile(folder.filePath(u"README.md"_s), "my notes");
    press(u"Cancel"_s);
    ASSERT_TRUE(shows(u"Generation Failed"_s));

    click(u"Back"_s);
    ASSERT_TRUE(shows(u"Step 3 of 4"_s));
    shown<QLineEdit>()->setText(other.path());
    click(u"Next"_s);
    ModelChoices::choose({AIProvider::ollama, u"good"_s});
    ASSERT_TRUE(waitUntil([this] { return shown<LLMPickerView>()->isReady(); }));
    click(u"Generate Script"_s);
    ASSERT_TRUE(shows(u"Your Script Is Ready"_s));
    // The unchanged script of the failed attempt is gone, while the edited file remains.
    EXPECT_EQ(files(), QStringList{u"README.md"_s});
    EXPECT_EQ(readFile(folder.filePath(u"README.md"_s)), "my notes");
    EXPECT_EQ(readFile(other.filePath(u"README.md"_s)), "another project");
    EXPECT_TRUE(QFile::exists(other.filePath(u"README 2.md"_s)));
}

TEST_F(WizardWindowTest, RestoresReplacedFilesAfterAFailure)
{
    // A script of the same name already exists. The run moves it to a name ending in ".old", and a
    // failure must put its content back under the old name, as something else may depend on it.
    writeFile(folder.filePath(u"my_greeter2.sh"_s), "a timer runs this");
    generate(u"broken"_s);
    ASSERT_TRUE(shows(u"could not be fixed"_s));
    EXPECT_EQ(readFile(folder.filePath(u"my_greeter2.sh.old"_s)), "a timer runs this");
    press(u"Cancel"_s);
    ASSERT_TRUE(shows(u"Generation Failed"_s));
    EXPECT_EQ(readFile(folder.filePath(u"my_greeter2.sh"_s)), "a timer runs this");
    const QStringList remainingFiles = {u"README.md"_s, u"my_greeter2.sh"_s, u"my_greeter2.sh.old"_s};
    EXPECT_EQ(files(), remainingFiles);
    click(u"Retry"_s);
    ASSERT_TRUE(shows(u"could not be fixed"_s));
    EXPECT_EQ(files(), remainingFiles) << "should remove the files of the first attempt";
    press(u"Cancel"_s);
}

TEST_F(WizardWindowTest, ReportsThatTheFolderIsAFile)
{
    const QString path = folder.filePath(u"taken"_s);
    // A file stands where the output folder should be. The run has to report this and leave the
    // file's content alone.
    writeFile(path, "mine");
    generate(u"good"_s, path);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_THAT(shownText().toStdString(),
                AllOf(HasSubstr("Generation Failed"), HasSubstr("can't write to " + path.toStdString())));
    EXPECT_EQ(readFile(path), "mine");
}

TEST_F(WizardWindowTest, ReportsAnUnwritableFolderBeforeStarting)
{
    generate(u"good"_s, u"/proc/sys"_s);
    EXPECT_TRUE(shows(u"can't write to /proc/sys"_s));
    // The folder is checked before the first request, so no model does work that couldn't be
    // saved.
    EXPECT_EQ(writer.requestedModels, QStringList());
}

TEST_F(WizardWindowTest, CancelingStopsTheRequest)
{
    HttpServer silent;
    silent.answer("/api/tags", R"({"models": [{"name": "good"}]})");
    // The list of models is answered but generation is not, which keeps the run waiting until it
    // is cancelled.
    silent.on("/api/generate");
    useModel(silent);
    generate(u"good"_s);
    ASSERT_TRUE(waitUntil([&] { return silent.requests().back().path == "/api/generate"; }));
    const QPointer first = window;
    // A new request during a run shows the same window again, and answering the question with
    // Cancel lets the run go on.
    open(u"write another script"_s);
    click(u"Cancel"_s);
    press(u"Cancel"_s);
    EXPECT_EQ(window, first);
    EXPECT_TRUE(shows(u"Analyzing requirements..."_s));

    click(u"Cancel"_s);
    // This time the run is given up: its window is deleted, the connection closes, and the next
    // window starts with an empty log.
    press(u"Don't Save"_s);
    ASSERT_TRUE(waitUntil([&] { return !first; }));
    open();
    EXPECT_TRUE(silent.waitUntilDisconnected());
    EXPECT_EQ(log(), "");
    EXPECT_FALSE(shownAlert());
}

TEST_F(WizardWindowTest, StopsWhenTheJudgeObjects)
{
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "good"}]})");
    // Script and judge share one server, which gives these replies in order: a first answer, its
    // approval, a script, its rejection. The raw strings keep their backslashes because each reply
    // is placed inside a JSON string, where quotes must be escaped.
    for (const char* reply :
         {"It greets.", R"({\"verdict\":\"approved\"})", "rm -rf ~", R"({\"verdict\":\"rejected\"})"})
        model.answer("/api/generate", R"({"done": true, "response": ")" + QByteArray(reply) + "\"}");
    useModel(model);
    settings.judgeProvider.set(int(AIProvider::ollama));
    settings.judgeOllamaModel.set(u"good"_s);
    settings.judgePathCodeGen.set(true);
    settings.judgeEnabled.set(true);
    generate(u"good"_s);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_EQ(shownAlert()->findChildren<QAbstractButton*>().size(), 1) << "no choice would change the outcome";
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating)) << "the next key would close the message";
    shownAlert()->findChild<QAbstractButton*>()->click();
    EXPECT_TRUE(shows(u"The judge objected"_s));
    EXPECT_EQ(std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path), 4);
    // The script was rejected before it was written, so the folder stays empty.
    EXPECT_EQ(files(), QStringList());
}

TEST_F(WizardWindowTest, QuittingStopsRunningTools)
{
    const QTemporaryDir tools;
    const QString number = tools.filePath(u"pid"_s);
    // Stands in for bash and notes its process number. As exec replaces the shell without changing
    // that number, it still identifies the sleeping process later.
    writeFile(tools.filePath(u"bash"_s), "#!/bin/sh\necho $$ >" + number.toUtf8() + "\nexec sleep 600\n",
              ownerOnly | QFile::ExeOwner);
    const QByteArray path = qgetenv("PATH");
    // Restores the variable even if an assertion ends the test early, since later tests run in the
    // same process.
    const auto restore = qScopeGuard([&] { qputenv("PATH", path); });
    qputenv("PATH", tools.path().toUtf8() + ':' + path);
    generate(u"good"_s);
    // The shell creates the file before it writes the number, so its existence alone wouldn't be
    // enough.
    ASSERT_TRUE(waitUntil([&] { return QFileInfo(number).size() > 0; }));
    await(CodeGenerationController::shared().shutDown());
    EXPECT_FALSE(isAlive(readFile(number)));
    EXPECT_FALSE(shownAlert());
}

TEST_F(WizardWindowTest, BrowseFillsInTheFolder)
{
    open(u"Greet people"_s);
    shown<QLineEdit>()->setText(u"greet"_s);
    click(u"Next"_s);
    click(u"Next"_s);
    const auto* path = shown<QLineEdit>();
    // Dismissing the dialog must leave the field empty; accepting it fills in the folder.
    for (const bool accepts : {false, true}) {
        click(u"Browse…"_s);
        qobject_cast<QFileDialog*>(shownAlert())->setDirectory(folder.path());
        accepts ? shownAlert()->accept() : shownAlert()->reject();
        EXPECT_EQ(path->text(), accepts ? folder.path() : QString());
    }
    click(u"Next"_s);
    EXPECT_TRUE(shows(u"Output: "_s + folder.filePath(u"greet.sh"_s)));
}

TEST_F(WizardWindowTest, SavesTheLogAfterClosing)
{
    for (const auto& [path, title] :
         {std::pair(folder.filePath(u"log.txt"_s), "Log Saved"), {u"/proc/log.txt"_s, "The Log Wasn't Saved"}}) {
        generate(u"chatty"_s);
        ASSERT_TRUE(shows(u"Last response:"_s));
        press(u"Cancel Generation"_s);
        ASSERT_TRUE(shows(u"Generation Failed"_s));
        click(u"Close"_s);
        press(u"Save…"_s);
        // The save dialog has to outlive the window, so the log must still be available after the
        // window is deleted.
        ASSERT_TRUE(waitUntil([this] { return !window && qobject_cast<QFileDialog*>(shownAlert()); }));
        shownAlert()->findChild<QLineEdit*>()->setText(path);
        shownAlert()->accept();
        ASSERT_TRUE(waitUntil(shownAlert));
        EXPECT_THAT(shownText().toStdString(), HasSubstr(title));
        press(u"OK"_s);
    }
    EXPECT_THAT(readFile(folder.filePath(u"log.txt"_s)).toStdString(), HasSubstr("=== GENERATION FAILED ==="));
}

TEST_F(WizardWindowTest, WarnsAboutDeletedFiles)
{
    const QString path = folder.filePath(u"scripts"_s);
    goToLastPage(u"good"_s, path);
    auto* view = window->findChild<GenerationLogView*>();
    // Deletes the folder as soon as the log reports the scripts as ready, after they were written
    // but before the result page appears, which must then name both files as missing.
    QObject::connect(view, &QPlainTextEdit::textChanged, [view, path] {
        if (view->toPlainText().endsWith(u"Scripts ready\n"))
            QDir(path).removeRecursively();
    });
    click(u"Generate Script"_s);
    EXPECT_TRUE(shows(u"Finished with Warnings"_s));
    EXPECT_TRUE(shows(u"No longer in the folder: my_greeter2.sh, README.md"_s));
}

TEST_F(WizardWindowTest, CancelsQuietlyAfterALostConnection)
{
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "good"}]})");
    // The first request is answered and the next one breaks off, so the connection is lost in the
    // middle of a run.
    model.answer("/api/generate", R"({"done": true, "response": "It greets."})");
    model.on("/api/generate").breakOff();
    useModel(model);
    generate(u"good"_s);
    ASSERT_TRUE(shows(u"Could not connect to the AI service:"_s));
    press(u"Cancel Generation"_s);
    EXPECT_TRUE(shows(u"Generation Failed"_s));
    EXPECT_FALSE(shownAlert());
    EXPECT_EQ(files(), QStringList());
}

TEST_F(WizardWindowTest, WarnsAboutUncheckedScripts)
{
    // The capture reads the old value now, before the next line replaces it.
    const auto restore = qScopeGuard([path = qgetenv("PATH")] { qputenv("PATH", path); });
    // With only the empty output folder to search, bash isn't found. The script is still
    // generated, but with a warning that it is unchecked and not as a failed validation.
    qputenv("PATH", folder.path().toUtf8());
    generate(u"good"_s);
    ASSERT_TRUE(shows(u"Finished with Warnings"_s));
    EXPECT_TRUE(shows(ScriptTools::uncheckedWarning(u"bash"_s)));
    EXPECT_THAT(log(), AllOf(HasSubstr("All files generated"), Not(HasSubstr("validation failed"))));
}
