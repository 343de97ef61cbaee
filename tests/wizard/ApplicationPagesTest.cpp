/*
 * Clicks through the wizard's application pages and checks what they show, which prompts they send
 * and which files a run writes. A local server answers as Ollama would, choosing each reply by
 * words in the prompt, and the fixture records prompts and model names in order. enter(),
 * goToDataModel() and goToScreens() build on one another to reach a page, and the waiting helpers
 * hold a test until a reply has arrived. Finished projects are compared with the output of a
 * headless job that has the same choices.
 */
#include "ai/AIServiceFactory.h"
#include "base/Files.h"
#include "base/Json.h"
#include "codegen/headless/HeadlessCodeGenerator.h"
#include "generators/mobile/KotlinJob.h"
#include "generators/Stacks.h"
#include "wizard/pages/Step1DescriptionView.h"
#include "wizard/WizardFixture.h"

#include <crypt.h>
#include <gmock/gmock.h>
#include <QComboBox>
#include <QDirIterator>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScrollArea>
#include <QTableView>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
// Left without its outer braces, so that it fits into the model's reply as well as into the larger
// job in expectFilesOf(). The two entities refer to each other, and "read" is the only optional
// field.
const QString entities = uR"("entities": [
    {"name": "Author", "fields": [{"name": "name", "type": "string"}, {"name": "books", "type": "[Book]"}]},
    {"name": "Book", "fields": [{"name": "title", "type": "string"}, {"name": "author", "type": "Author"},
                                {"name": "read", "type": "date", "required": false}]}])"_s;
const QString books = u'{' + entities + u'}';
const QString shelves = uR"({"entities": [{"name": "Shelf", "fields": [{"name": "größe", "type": "number"}]}]})"_s;
const QString screens = u"SCREENS:\n- HomeScreen:\n  - Purpose: List <b>books</b>\n  - Models: Book\n"
                        u"  - NavigatesTo: StatsScreen\n- StatsScreen:\n  - Purpose: Count them"_s;
const QString refusal = u"I'm sorry, but I can't help with that request."_s;
// Quotes, a space, percent signs, "%1" and letters beyond ASCII could each come out wrong if some
// step forgot to escape or encode them, or filled in a template twice.
const QString password = uR"(a"b'c %1 100% Größe)"_s;
const QRegularExpression bcryptHash(uR"(\$2b\$\d\d\$[./\w]{53})"_s);

/// The contents of the files by their paths in the folder, without password hashes, which are different each time.
QMap<QString, QString> filesIn(const QString& folder)
{
    QMap<QString, QString> files;
    for (QDirIterator each(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); each.hasNext();) {
        const QString path = each.next();
        files[QDir(folder).relativeFilePath(path)] = QString::fromUtf8(readFile(path)).remove(bcryptHash);
    }
    return files;
}
} // namespace

/// There are no build tools in the PATH, so a run only writes files.
class ApplicationPagesTest : public WizardFixture
{
protected:
    ApplicationPagesTest()
    {
        model.answer("/api/tags", R"({"models": [{"name": "first"}, {"name": "second"}]})");
        model.answer("/api/generate", [this](const HttpServer::Request& request) {
            const QJsonObject body = Json::parseObject(request.body);
            prompts << body[u"prompt"].toString();
            asked << body[u"model"].toString();
            return frame(replyTo(prompts.last()));
        });
        useModel(model);
        settings.ollamaModel.set(u"first"_s);
        qputenv("PATH", folder.path().toUtf8());
    }
    ~ApplicationPagesTest() override { qputenv("PATH", m_path); }

    static QByteArray frame(const QString& reply)
    {
        return Json::compact(QJsonObject{{u"response"_s, reply}, {u"done"_s, true}});
    }
    QString replyTo(const QString& prompt) const
    {
        // A QMap is sorted by key, so if a prompt contains several of the phrases, the first in
        // that order decides, not the first one added.
        for (const auto& [phrase, reply] : replies.asKeyValueRange()) {
            if (prompt.contains(phrase))
                return reply;
        }
        if (prompt.contains(u"SCREEN STRUCTURE"))
            return screens;
        if (prompt.startsWith(u"You are designing a data model"))
            return books;
        if (prompt.contains(u"Generate a README"))
            return u"# Book Shelf"_s;
        for (const QString& name : {u"HomeScreen"_s, u"StatsScreen"_s}) {
            if (prompt.contains(u"fun %1("_s.arg(name)))
                return KotlinJob::screen(name);
        }
        return u"It keeps books."_s;
    }

    /// Continues to the page where the user chooses a kind of application.
    void enter(const QString& description = u"Keep books"_s)
    {
        open(description);
        shown<QLineEdit>()->setText(u"Book Shelf"_s);
        window->findChild<Step1DescriptionView*>()->setGenerationType(GenerationType::app);
        click(u"Next"_s);
    }
    /// Continues to the data model without changing any choices.
    void goToDataModel()
    {
        // The number of pages before the output folder depends on the kind of application, so this
        // clicks until its field is visible, at most three times.
        for (int page = 0; page < 3 && !field(u"e.g., ~/Projects/MyNewApp"_s); ++page)
            click(u"Next"_s);
        field(u"e.g., ~/Projects/MyNewApp"_s)->setText(output);
        click(u"Next"_s);
    }
    void goToScreens()
    {
        choose(u"Mobile App"_s);
        choose(u"Kotlin (Android)"_s);
        goToDataModel();
        // Next stays disabled until the data model has arrived.
        clickWhenEnabled(u"Next"_s);
    }

    // The search also finds widgets on hidden pages, so these are passed over. The result is null
    // if none fits, which the callers rely on to wait.
    template <typename Widget> Widget* shownWith(auto condition) const
    {
        const QList<Widget*> all = window->findChildren<Widget*>();
        const auto found =
            std::ranges::find_if(all, [&](Widget* each) { return each->isVisible() && condition(each); });
        return found == all.end() ? nullptr : *found;
    }
    QLineEdit* field(const QString& placeholder) const
    {
        return shownWith<QLineEdit>([&](QLineEdit* each) { return each->placeholderText() == placeholder; });
    }
    // A box is found by any of its entries, not by the chosen one, so the entry must not occur in
    // an earlier visible box.
    QComboBox* boxWith(const QString& entry) const
    {
        return shownWith<QComboBox>([&](QComboBox* each) { return each->findText(entry) >= 0; });
    }
    bool isChosen(const QString& entry) const { return boxWith(entry) && boxWith(entry)->currentText() == entry; }
    void choose(const QString& entry) const
    {
        ASSERT_TRUE(waitUntil([&] { return boxWith(entry); })) << entry.toStdString();
        QComboBox* box = boxWith(entry);
        box->setCurrentText(entry);
        // Setting the text from code doesn't emit the signals that Qt reserves for choices by the
        // user, so they are sent by hand.
        Q_EMIT box->textActivated(entry);
        Q_EMIT box->activated(box->currentIndex());
    }
    bool isEnabled(const QString& button) const
    {
        // A button that is missing or hidden counts as disabled.
        return shownWith<QAbstractButton>([&](auto* each) { return each->text() == button && each->isEnabled(); });
    }
    void clickWhenEnabled(const QString& button) const
    {
        ASSERT_TRUE(waitUntil([&] { return isEnabled(button); })) << button.toStdString();
        click(button);
    }
    /// The table as text, with one line per row.
    QString table() const
    {
        QString text;
        const auto* view = shownWith<QTableView>([](auto*) { return true; });
        for (int row = 0; view && row < view->model()->rowCount(); ++row) {
            const auto cell = [&](int column) { return view->model()->index(row, column).data().toString(); };
            // Rows that name an entity have no type, so trimming leaves just the name: "Author"
            // and two empty cells become "Author". A required field gets a third word, as in "name
            // string ✓".
            text += u"%1 %2 %3"_s.arg(cell(0), cell(1), cell(2)).trimmed() + u'\n';
        }
        return text;
    }
    testing::AssertionResult lists(const QString& rows) const
    {
        return waitUntil([&] { return table().contains(rows); }) ? testing::AssertionSuccess()
                                                                 : testing::AssertionFailure() << qPrintable(table());
    }
    QPlainTextEdit& feedback() const { return *shown<QPlainTextEdit>(); }

    /// Generates the project from the last page, and compares its files with those of this job.
    void expectFilesOf(const QString& fields)
    {
        // Expects the last page to be open, the default description of enter(), and a README.md
        // with "mine" in the output folder.
        clickWhenEnabled(u"Generate"_s);
        ASSERT_TRUE(shows(u"Finished with Warnings"_s));
        const QString job = uR"({"testId": "job", "appName": "Book Shelf", "problemSolving": "Keep books", )"_s +
                            entities + u',' + fields + u'}';
        const auto service = await(AIServiceFactory::createService(AIProvider::ollama, u"first"_s));
        EXPECT_TRUE(await(HeadlessCodeGenerator::run(job.toUtf8(), folder.path(), service, stacksFor)));

        QMap<QString, QString> expected = filesIn(folder.filePath(u"job"_s));
        QMap<QString, QString> written = filesIn(output);
        expected.remove(u"result.json"_s);
        // The user's own README.md must have been left alone, with the new one beside it as
        // "README 2.md". This moves the new one to the usual name for the comparison and returns
        // the old text.
        EXPECT_EQ(std::exchange(written[u"README.md"_s], written.take(u"README 2.md"_s)), u"mine"_s);
        // Two runs that wrote next to nothing would be equal too.
        EXPECT_GT(written.size(), 10);
        // Comparing names first shows which files are missing, and ends here before their contents
        // are looked up.
        ASSERT_EQ(written.keys().join(u'\n').toStdString(), expected.keys().join(u'\n').toStdString());
        for (const auto& [path, text] : written.asKeyValueRange())
            EXPECT_EQ(text.toStdString(), expected[path].toStdString()) << path.toStdString();
    }

    HttpServer model;
    QMap<QString, QString> replies; ///< by words in their prompts. These are checked before the usual ones
    // Grows in step with asked: the same index gives a request's prompt and model.
    QStringList prompts;
    QStringList asked;
    const QString output = folder.filePath(u"pages"_s);

private:
    // Initialized before the constructor's body replaces PATH, so it holds the original, which the
    // destructor puts back for later tests.
    const QByteArray m_path = qgetenv("PATH");
};

TEST_F(ApplicationPagesTest, CreatesFullStackAppsWithAWorkingLogin)
{
    writeFile(output + u"/README.md"_s, "mine");
    enter();
    click(u"Next"_s);
    choose(u"Vue.js"_s);
    click(u"Next"_s);
    choose(u"PostgreSQL"_s);
    click(u"Require a login and create an administrator"_s);
    field(u"admin@example.com"_s)->setText(u"ada@example.com"_s);
    field(u"Enter a password"_s)->setText(password);
    field(u"Enter it again"_s)->setText(password);
    goToDataModel();
    clickWhenEnabled(u"Next"_s);
    EXPECT_TRUE(shows(u"App Name: Book Shelf\nApp Type: Full Stack\nOutput: "_s + output));
    // The job's password differs, which changes only the hash that filesIn() removes. The entered
    // one in plain text in a written file would therefore show as a difference.
    expectFilesOf(uR"("appType": "fullStack", "webFramework": "vue", "databaseType": "postgres",
                            "includeAuth": true, "adminEmail": "ada@example.com", "adminPassword": "another")"_s);
    EXPECT_TRUE(shows(u"The backend wasn't checked"_s) && shows(u"The frontend wasn't checked"_s));
    EXPECT_THAT(log(), AllOf(HasSubstr("Framework: Vue.js + Node.js (Express)\nLLM: Ollama (Local) (first)\n"
                                       "Database: PostgreSQL\nSwagger Documentation: Yes\nGenerated: "),
                             Not(HasSubstr(password.toStdString()))));

    const QString seed = QString::fromUtf8(readFile(output + u"/backend/src/scripts/seedAdmin.js"_s));
    const QByteArray hash = bcryptHash.match(seed).captured().toLatin1();
    ASSERT_FALSE(hash.isEmpty());
    // Given a finished hash, crypt() takes the method, cost and salt from it, so the result is the
    // same hash if the password went through the form and the generator unchanged.
    EXPECT_EQ(crypt(password.toUtf8().constData(), hash.constData()), hash);
}

TEST_F(ApplicationPagesTest, CreatesMobileApps)
{
    writeFile(output + u"/README.md"_s, "mine");
    enter();
    goToScreens();
    EXPECT_TRUE(shows(u"List <b>books</b>"_s));
    EXPECT_THAT(prompts.last().toStdString(), HasSubstr("- Book:\n  - title (string)\n  - author (Author)\n"));
    clickWhenEnabled(u"Next"_s);
    // The bundle ID wasn't entered: it comes from the app name, with "Book Shelf" turned into
    // "book_shelf".
    expectFilesOf(uR"("appType": "mobileApp", "mobileFramework": "kotlin", "bundleId": "com.example.book_shelf",
        "screens": [{"name": "HomeScreen", "purpose": "List <b>books</b>", "modelsUsed": ["Book"],
                     "navigatesTo": ["StatsScreen"]}, {"name": "StatsScreen", "purpose": "Count them"}])"_s);
    EXPECT_THAT(log(), HasSubstr("\nBundle ID: com.example.book_shelf\nGenerated: "));
}

TEST_F(ApplicationPagesTest, ShowsPagesForTheChosenType)
{
    enter();
    EXPECT_EQ(window->windowTitle(), u"Create Application"_s);
    EXPECT_TRUE(shows(u"Step 2 of 7"_s));
    choose(u"Backend"_s);
    EXPECT_TRUE(shows(u"Step 2 of 6"_s));
    choose(u"Mobile App"_s);
    field(u"com.example.my_app"_s)->clear();
    // An empty bundle ID keeps Next from leaving the page, so a single Back leads to step 1.
    click(u"Next"_s);
    EXPECT_TRUE(shows(u"Set Up the Mobile App"_s));

    click(u"Back"_s);
    EXPECT_TRUE(shows(u"Step 1 of 7"_s));
    EXPECT_EQ(shown<QLineEdit>()->text(), u"Book Shelf"_s);
    click(u"Next"_s);
    // Coming from step 1 again starts with the default type, while the name entered there is kept.
    EXPECT_TRUE(isChosen(u"Full Stack"_s));
}

TEST_F(ApplicationPagesTest, PreservesChoicesThatAreStillAvailable)
{
    enter(u"An online shop with a cart, and a blog"_s);
    click(u"Next"_s);
    EXPECT_TRUE(isChosen(u"E-commerce Catalog"_s));
    EXPECT_TRUE(shows(u"Suggested for your description"_s));
    choose(u"Admin CRUD Panel"_s);
    click(u"Next"_s);

    choose(u"MySQL"_s);
    choose(u"Java (Spring Boot)"_s);
    EXPECT_TRUE(isChosen(u"MySQL"_s));
    choose(u"Gradle"_s);
    choose(u"H2"_s);
    click(u"Back"_s);
    EXPECT_TRUE(isChosen(u"Admin CRUD Panel"_s));
    click(u"Next"_s);
    EXPECT_TRUE(isChosen(u"H2"_s) && isChosen(u"Gradle"_s));
    // Go offers neither H2 nor Gradle, so the database falls back to MongoDB and the build tool
    // disappears.
    choose(u"Go (Gin)"_s);
    EXPECT_TRUE(isChosen(u"MongoDB"_s));
    EXPECT_FALSE(boxWith(u"H2"_s) || boxWith(u"Gradle"_s));
}

TEST_F(ApplicationPagesTest, ReportsMissingAdministratorDetails)
{
    enter();
    choose(u"Backend"_s);
    click(u"Next"_s);
    click(u"Require a login and create an administrator"_s);
    // This field starts with a user name, which would hide the complaint about a missing one.
    field(u"admin"_s)->clear();
    const auto complaint = [this] {
        click(u"Next"_s);
        const std::string text = shownAlert() ? shownText().toStdString() : "";
        if (shownAlert())
            press(u"OK"_s);
        return text;
    };
    // Listed in the order in which the page checks them. Each round fills in the field that was
    // missing, so the next click gets one step further.
    for (const auto& [text, placeholder] : {std::pair("email address", "admin@example.com"),
                                            {"a user name", "admin"},
                                            {"Enter a password", "Enter a password"},
                                            {"password again", "Enter it again"}}) {
        EXPECT_THAT(complaint(), HasSubstr(text));
        QLineEdit* missing = field(QLatin1String(placeholder));
        EXPECT_EQ(window->focusWidget(), missing);
        // The searched words serve as input. As they differ for the two passwords, these don't
        // match later.
        missing->setText(QLatin1String(text));
    }
    click(u"Back"_s);
    click(u"Next"_s);
    EXPECT_THAT(complaint(), HasSubstr("passwords don't match"));
    click(u"Require a login and create an administrator"_s);
    EXPECT_EQ(complaint(), "");
}

TEST_F(ApplicationPagesTest, RegeneratesOrKeepsTheDataModel)
{
    // Ollama still gets all the requests, as the names in asked show at the end.
    settings.aiProvider.set(int(AIProvider::appleIntelligence));
    replies[u"designing a data model"_s] = refusal;
    enter();
    goToDataModel();
    ASSERT_TRUE(shows(u"a usable data model"_s));
    EXPECT_FALSE(isEnabled(u"Next"_s));

    replies = {{u"no shelves"_s, refusal}, {u"only shelves"_s, shelves}};
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(
        lists(u"Author\nname string ✓\nbooks Book[] ✓\nBook\ntitle string ✓\nauthor number ✓\nread string\n"_s));
    const QString before = table();
    feedback().setPlainText(u"no shelves"_s);
    click(u"Regenerate Model"_s);
    // While a request is running, the old model can't be accepted. After its failure the table and
    // the feedback are as before, and Next works again.
    EXPECT_FALSE(isEnabled(u"Next"_s));
    ASSERT_TRUE(shows(u"a usable data model"_s));
    EXPECT_EQ(table(), before);
    EXPECT_EQ(feedback().toPlainText(), u"no shelves"_s);
    EXPECT_TRUE(isEnabled(u"Next"_s));

    choose(u"second"_s);
    feedback().setPlainText(u"only shelves"_s);
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(lists(u"Shelf\n"_s));
    // A refinement sends the current model along, which is how the prompt comes to name Author.
    EXPECT_THAT(prompts.last().toStdString(), HasSubstr(R"("Author")"));
    EXPECT_EQ(feedback().toPlainText(), QString());
    click(u"Back"_s);
    click(u"Next"_s);
    EXPECT_TRUE(isEnabled(u"Next"_s));
    // Four requests in all, so going back and forth didn't ask again.
    EXPECT_EQ(asked.join(u' ').toStdString(), "first first first second");
}

TEST_F(ApplicationPagesTest, IgnoresOutdatedAndAbandonedRequests)
{
    QStringList many;
    for (int number = 1; number <= 200; ++number)
        many << uR"({"name": "Thing%1", "fields": [{"name": "size", "type": "number"}]})"_s.arg(number);
    HttpServer slow;
    slow.answer("/api/tags", R"({"models": [{"name": "first"}]})");
    // Answers are used up in order: the first stays open until older is sent, the second has 200
    // entities, the third is an error, and the fourth stays unfinished.
    HttpServer::Answer& older = slow.on("/api/generate");
    slow.answer("/api/generate", frame(uR"({"entities": [%1]})"_s.arg(many.join(u','))));
    slow.answer("/api/generate", R"({"error": "out of memory"})", 400);
    slow.on("/api/generate");
    const auto hasRequests = [&](int count) {
        return waitUntil(
            [&] { return std::ranges::count(slow.requests(), "/api/generate", &HttpServer::Request::path) == count; });
    };
    useModel(slow);
    enter();
    goToDataModel();
    ASSERT_TRUE(hasRequests(1));
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(lists(u"Thing200\n"_s));
    // The first request is answered after the second. Its books would put Author on top, but the
    // newer reply must stay.
    older.send(frame(books)).finish();

    click(u"Regenerate Model"_s);
    ASSERT_TRUE(shows(u"out of memory"_s));
    EXPECT_TRUE(table().startsWith(u"Thing1\n"));
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(hasRequests(4));
    click(u"Cancel"_s);
    ASSERT_TRUE(waitUntil([this] { return !window; }));
    // Gives a late result of the abandoned request the chance to raise an alert.
    turnEventLoop();
    EXPECT_FALSE(shownAlert());
}

TEST_F(ApplicationPagesTest, UsesABuiltInPatternOnlyIfScreenDesignFails)
{
    replies[u"SCREEN STRUCTURE"_s] = refusal;
    enter(u"A photo album"_s);
    goToScreens();
    ASSERT_TRUE(waitUntil([this] { return isChosen(u"Media Gallery"_s); }));
    choose(u"List & Detail"_s);
    EXPECT_TRUE(shows(u"AuthorDetail"_s));

    // Failed attempts, with and without feedback, must leave the chosen pattern usable.
    for (const QString& text : {QString(), u"fewer"_s}) {
        feedback().setPlainText(text);
        click(u"Regenerate Screens"_s);
        ASSERT_TRUE(shows(u"any usable screens"_s));
        EXPECT_TRUE(isChosen(u"List & Detail"_s) && isEnabled(u"Next"_s));
    }
    replies = {{u"refining the screen design"_s, screens}};
    click(u"Regenerate Screens"_s);
    ASSERT_TRUE(shows(u"Count them"_s));
    EXPECT_TRUE(isChosen(u"Designed by the model"_s));

    prompts.clear();
    click(u"Back"_s);
    click(u"Next"_s);
    clickWhenEnabled(u"Next"_s);
    click(u"Back"_s);
    EXPECT_TRUE(isEnabled(u"Next"_s));
    EXPECT_EQ(prompts.size(), 1);
}

TEST_F(ApplicationPagesTest, ReportsBrokenLinksAndWrapsLongWords)
{
    // LostScreen has no purpose but "None", and the warning below expects it not to count as a
    // screen.
    replies[u"SCREEN STRUCTURE"_s] = u"SCREENS:\n- HomeScreen:\n  - Purpose: Open %1\n  - NavigatesTo: LostScreen\n"
                                     u"- LostScreen:\n  - Purpose: None"_s.arg(QString(200, u'w'));
    enter();
    goToScreens();
    ASSERT_TRUE(shows(u"HomeScreen navigates to 'LostScreen' which doesn't exist"_s));
    EXPECT_TRUE(isEnabled(u"Next"_s));
    // The word of 200 letters has to break, or the page would need more width than the narrowest
    // window has.
    EXPECT_LT(shown<QScrollArea>()->widget()->minimumSizeHint().width(), window->minimumWidth());
}

TEST_F(ApplicationPagesTest, ResetsThePagesForAScript)
{
    enter();
    goToDataModel();
    clickWhenEnabled(u"Next"_s);
    open();
    EXPECT_TRUE(shows(u"Step 1 of 4"_s));
    EXPECT_EQ(window->windowTitle(), u"Create Script"_s);
    prompts.clear();
    for (int page = 1; page < 4; ++page)
        click(u"Next"_s);
    clickWhenEnabled(u"Generate Script"_s);
    ASSERT_TRUE(waitUntil([this] { return prompts.size() > 1; }));
    EXPECT_THAT(prompts.join(u'\n').toStdString(), Not(HasSubstr("Author")));
    // Ends the run before the fixture and its server are destroyed.
    await(window->stopRun());
}

TEST_F(ApplicationPagesTest, RequestsDataModelApprovalOnce)
{
    replies = {{u"senior software architect"_s, books}};
    enter(u"A kanban board"_s);
    goToDataModel();
    start(window->startGeneration(), "generating");
    // The model's reply has no status field. The kanban template adds it and marks it with an
    // asterisk.
    ASSERT_TRUE(lists(u"name String ✓\nbooks [Book] ✓\nstatus * String ✓\n* Required by the template\nBook\n"_s));
    // Opening the wizard again during the run must show the run, not a fresh first step.
    open();
    ASSERT_TRUE(shows(u"Using Ollama (first)"_s));
    click(u"Cancel"_s);
    ASSERT_TRUE(shows(u"Model approval cancelled by user"_s));
    EXPECT_FALSE(shownAlert());

    click(u"Retry"_s);
    // Closing the window doesn't end the run: the approval still comes up.
    window->close();
    ASSERT_TRUE(lists(u"Author\n"_s));
    replies = {{u"no shelves"_s, refusal}, {u"only shelves"_s, shelves}};
    feedback().setPlainText(u"no shelves"_s);
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(shows(u"a usable data model"_s));
    choose(u"second"_s);
    feedback().setPlainText(u"only shelves"_s);
    click(u"Regenerate Model"_s);
    ASSERT_TRUE(lists(u"Shelf\n"_s));
    EXPECT_EQ(asked.last(), u"second"_s);
    click(u"Approve"_s);
    // A second click right after the first must not disturb the run, which still has to finish.
    click(u"Approve"_s);
    ASSERT_TRUE(shows(u"Finished with Warnings"_s));
    EXPECT_THAT(log(), HasSubstr("Data model approved with 1 entities"));
    EXPECT_TRUE(QFile::exists(output + u"/backend/src/models/Shelf.js"_s));
}
