/*
 * Checks backends that are generated in small pieces, one handler, object or function per prompt,
 * for a model that can't write whole files reliably. The jobs here script the model's replies, and
 * pieces that are missing or cut off have to be filled from templates. Each test generates a
 * project and then talks to the running service, since only its responses show that the model's
 * pieces and the template's pieces fit together. Settings for a database server must be in .env
 * before the service starts.
 */
#include "../BackendJob.h"
#include "../SmallModel.h"
#include "DatabaseServer.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"
#include "ServiceContract.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;

namespace {
/// A job whose description doesn't have a data model. It's for a small model that repeats skeletons, and refuses
/// everything that the test doesn't define.
struct SmallJob : BackendJob
{
    explicit SmallJob(const QString& files, const QString& schema) : BackendJob(u"backend"_s)
    {
        // The new model is built from the one that the base class has set up, so this has to come
        // after the base constructor.
        model = std::make_shared<SmallModel>(*model, true);
        replies = {{u"List the files"_s, files},
                   {u"Write the file src/db/schema.sql"_s, u"```sql\n%1\n```"_s.arg(schema)},
                   {u"Write a README.md"_s, u"# Plant Care"_s}};
    }
};

/// The authors and books of the service contract. The model can write the schema and the model files.
struct ShelfJob : SmallJob
{
    // schemaFor runs before the base class exists, which is why it's static and takes its request
    // from a fresh job instead of this one.
    explicit ShelfJob(DatabaseType database, const QString& moreFiles = {})
        : SmallJob(u"routes/author.js\nroutes/book.js\nmodels/Author.js\nmodels/Book.js\n"_s + moreFiles,
                   schemaFor(database))
    {
        request.databaseType = database;
        tellModel(u"Author"_s, u"name: { type: 'string', required: true }, born: { type: 'date' }, "
                               u"favorites: { type: 'list', target: 'Book' }"_s);
        tellModel(u"Book"_s,
                  u"title: { type: 'string', required: true }, unitPrice: { type: 'number' }, isRead: { type: "
                  u"'boolean' }, author: { type: 'reference', target: 'Author', required: true }"_s);
    }

    void expectToKeepTheContract() const
    {
        // The service restarts between the two batches, so the second one can only find what was
        // stored outside the process.
        RunningService service(request);
        service.expect(ServiceContract::beforeRestart);
        service.kill();
        service.start();
        service.expect(ServiceContract::afterRestart);
    }

private:
    /// The schema's template, but with required columns, as in a schema that a model has written.
    static QString schemaFor(DatabaseType database)
    {
        // Turns "TEXT DEFAULT ('')" into "TEXT NOT NULL", for example. A default value with a
        // space in its parentheses doesn't match and stays as it is.
        static const QRegularExpression defaultValue(uR"( DEFAULT \(\S+\))"_s);
        CodeGenerationRequest shelf = BackendJob().request;
        shelf.databaseType = database;
        return traitsOf(database).isSql
                   ? BackendTemplates::fill(BackendTemplates::schemaName(shelf), BackendValues::of({shelf}))
                         .replace(defaultValue, u" NOT NULL"_s)
                   : QString();
    }

    void tellModel(const QString& entity, const QString& fields)
    {
        // Each entity needs two replies, for example for "AuthorFields" and "validateAuthor(". The
        // function only passes the fields to the shared validate function, so the rules are all in
        // the object.
        replies
            << std::pair{u"Write the object %1Fields"_s.arg(entity), u"const %1Fields = { %2 };"_s.arg(entity, fields)}
            << std::pair{
                   u"Write the function validate%1("_s.arg(entity),
                   u"function validate%1(data, isUpdate = false) { return validate(%1Fields, data, isUpdate); }"_s.arg(
                       entity)};
    }
};

// The table has a plural name and the route file a singular one, so the generator has to match
// "Plants" to plant.js. The default of 3 shows up in the response to a POST without a leaf count.
const QString plants =
    u"CREATE TABLE Plants (id INTEGER PRIMARY KEY, name TEXT NOT NULL, leaf_count INT NOT NULL DEFAULT 3);"_s;
} // namespace

TEST(PiecewiseServiceTest, TemplateHandlersWorkWithEveryDatabase)
{
    for (const DatabaseTraits& database : databaseTraits()) {
        SCOPED_TRACE(database.folder.toString().toStdString());
        ShelfJob job(database.type);
        NpmPackages(nodePackages).copyInto(job.folder.path());
        const GenerationStats stats = job.generate();
        ASSERT_EQ(stats.buildValidated, true) << job.log();
        EXPECT_EQ(stats.filesFailed, 0);

        // Databases without a setting need no server and get an empty .env. The server has to live
        // until the end of the loop's body, because the service connects to it in the last line.
        const auto server = database.setting.isEmpty() ? nullptr : std::make_unique<DatabaseServer>(database.type);
        writeFile(job.folder.filePath(u".env"_s), server ? server->settingForNewDatabase().toUtf8() : QByteArray());
        job.expectToKeepTheContract();
    }
}

TEST(PiecewiseServiceTest, ReplacesTruncatedHandlersWithTemplates)
{
    SmallJob job(u"src/routes/plant.js"_s, plants);
    // The GET handler is complete and must be kept. The POST handler ends in the middle of a
    // string, so the template has to replace it.
    job.replies
        << std::pair{u"GET / route handler"_s,
                     u"router.get('/', (req, res) => {\n  const [result] = getDb().exec('SELECT name FROM plants');\n"
                     u"  res.json({ success: true, data: result.values.flat() });\n});"_s}
        << std::pair{u"POST / route handler"_s,
                     u"router.post('/', (req, res) => {\n  res.json(getDb().run(req.body, 'INSERT INTO pla"_s};
    NpmPackages(nodePackages).copyInto(job.folder.path());
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    EXPECT_THAT(job.log(), HasSubstr("  ⚠ POST truncated, using fallback"));
    // Two keys contain SQL. Keys that aren't columns must be ignored and not become part of a
    // statement, so the plant is still called "Fern" after the PUT. The last response is a list of
    // bare names, which is what the model's own GET handler returns.
    RunningService(job.request)
        .expect(
            {{"POST /api/plant", R"({"name": "Fern", "name\") SELECT 1; --": 1})", 201, R"({"id": 1, "leafCount": 3})"},
             {"PUT /api/plant/1", R"({"name\" = 'x' --": 1})", 200, R"({"name": "Fern"})"},
             {"POST /api/plant", R"({"leafCount": 1})", 400, "name is required"},
             {"GET /api/plant", {}, 200, R"(["Fern"])"}});
}

TEST(PiecewiseServiceTest, RegeneratesRoutesAndReportsUnrepairableFiles)
{
    // This never parses, whatever the number is. The number makes each repair differ from the last
    // one, so the file changes while its error stays.
    const QString hopeless = u"const = require('nothing at all'); // try %1"_s;
    // SQLite stores booleans as numbers, so the handler turns 1 into true and 0 into false, and
    // keeps null.
    const QString list = uR"(router.get('/', (req, res) => {
  const statement = getDb().prepare('SELECT * FROM book ORDER BY id');
  const books = [];
  while (statement.step()) books.push(fromDbKeys(statement.getAsObject()));
  statement.free();
  res.json({ success: true, data: books.map((book) => ({ ...book, isRead: book.isRead === null ? null : book.isRead === 1 })) });
});)"_s;
    ShelfJob job(DatabaseType::sqlite, u"src/hopeless.js"_s);
    // The first listing handler isn't valid JavaScript, and the second reply for the same prompt
    // is the good one. It's needed when the routes are generated again. The creating handler is
    // cut off, so a template has to take its place.
    job.replies << std::pair{u"listing all Book"_s,
                             u"router.get('/', (req, res) => res.json(getDb().exec(SELECT all books)));"_s}
                << std::pair{u"listing all Book"_s, list}
                << std::pair{u"creating a new Book"_s,
                             u"router.post('/', (req, res) => {\n  res.json(req.body, 'INSERT INTO bo"_s}
                << std::pair{u"contents of src/hopeless.js"_s, hopeless};
    for (int number = 1; number <= 5; ++number)
        job.replies << std::pair{u"Fix this error in src/hopeless.js"_s, hopeless.arg(number)};
    // Once the repairs have failed, the delegate decides to keep the broken file, so the job ends
    // with a failed build instead of dropping the file.
    job.delegate->action = {FailedFilesAction::Kind::keepAsIs};
    NpmPackages(nodePackages).copyInto(job.folder.path());
    EXPECT_EQ(job.generate().buildValidated, false);
    EXPECT_THAT(job.log(), AllOf(HasSubstr("🔄 Regenerating src/routes/book.js using decomposed generation..."),
                                 HasSubstr("✓ Regenerated: src/routes/book.js"), HasSubstr("  • src/hopeless.js: ")));
    EXPECT_EQ(job.delegate->failing.size(), 1);
    // The regenerated file must contain the model's handler word for word, not the template's.
    EXPECT_THAT(job.text(u"src/routes/book.js"_s), HasSubstr(list.toStdString()));
    // The broken file is still in the project, but the service must keep the whole contract
    // without it.
    job.expectToKeepTheContract();
}
