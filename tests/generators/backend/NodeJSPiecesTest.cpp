/*
 * Checks how backend files are generated in pieces for a small model and how broken files are
 * repaired. The model first completes a skeleton with markers, then gets a question for each
 * piece. Unusable answers are replaced by templates, or the whole file is requested again with the
 * ordinary prompt. `generate()` and `repair()` both call `prepare()`, which creates a new model,
 * delegate, run and part, so `log()` and `prompt()` describe the latest call. Changes to `request`
 * take effect at the next `prepare()`.
 */
#include "BackendJob.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/files/FileGenerator.h"
#include "codegen/repair/FileRepair.h"
#include "SmallModel.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
using Answers = std::deque<std::variant<QString, AIServiceError>>;

const QString route = u"src/routes/plant.js"_s;
const QString refusal = u"I'm sorry, but I can't help with that request."_s;
const QString head = u"const router = require('express').Router();\n"_s;
const QString foot = u"\nmodule.exports = router;"_s;
const QString getAll = u"router.get('/', (req, res) => {\n  res.json(getDb().exec('SELECT * FROM plants'));\n});"_s;
// Differs from all pieces and templates, so finding this text in a result proves that the answer
// to a request for the whole file was used.
const QString ordinary = head + u"// by the ordinary prompt"_s + foot;

/// A service without a data model. All of its files are written, except one.
struct NodeJSPiecesTest : testing::Test
{
    QTemporaryDir folder;
    CodeGenerationRequest request = BackendJob(u"backend"_s).request;
    std::shared_ptr<ScriptedDelegate> user;
    std::shared_ptr<ScriptedModel> model;
    std::shared_ptr<GenerationRun> run;
    std::shared_ptr<ProjectPart> part;
    // Shared by all runs of a test: after a stop request, later calls of `prepare()` would hand
    // out a token that is already stopped.
    std::stop_source stop;

    // The planned files all get the same table as their text. The name "plants" and the columns
    // `leaf_count` and `name` that the tests expect in prompts and templates come from here.
    void prepare(const QString& path, std::shared_ptr<ScriptedModel> answering)
    {
        model = std::move(answering);
        user = std::make_shared<ScriptedDelegate>();
        run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>(request), model, user, stop.get_token());
        part = std::make_shared<ProjectPart>(stacksFor(run->design).first(), folder.path());
        part->stack->prepare();
        part->plan = part->stack->plan({path, u"src/models/Plant.js"_s});
        for (const PlannedFile& file : std::as_const(part->plan))
            part->texts[file.path] = u"CREATE TABLE plants (id INTEGER, leaf_count INTEGER, name TEXT);"_s;
    }

    // If `copiesSkeletons` is true, the skeleton request uses up no answer, so the first answer
    // belongs to the first marker. If it's false, the first answer is the skeleton itself.
    std::string generate(const QString& path, Answers answers, bool copiesSkeletons = true)
    {
        prepare(path, std::make_shared<SmallModel>(*says(answers), copiesSkeletons));
        return await(generateSingleFile(run, part, part->file(path))).text.toStdString();
    }

    /// Uses a model that doesn't count as small.
    std::string repair(const QString& path, const QString& before, Answers answers, bool isLastTry = true)
    {
        prepare(path, says(answers));
        part->texts[path] = before;
        // The broken text must be both in the part and on the disk, because the result is read
        // back from the disk.
        writeFile(part->fullPath(path), before.toUtf8());
        await(repairFile(run, part, model, {.filePath = path, .errors = {u"SyntaxError"_s}}, isLastTry));
        return readFile(part->fullPath(path)).toStdString();
    }

    std::string log() const { return user->log.join(u'\n').toStdString(); }
    // A number past the last prompt gives an empty string.
    std::string prompt(int number) const { return model->prompts.value(number).toStdString(); }
};

// Makes one comment line for each operation, such as "// __TODO_LISTEN__" for LISTEN.
QString markers(const QString& operations)
{
    QStringList lines;
    for (const QString& operation : operations.split(u' '))
        lines << u"// "_s + Decomposition::markerOf(operation);
    return lines.join(u'\n');
}

qsizetype count(const std::string& text, const char* phrase)
{
    return QByteArray::fromStdString(text).count(phrase);
}
} // namespace

TEST_F(NodeJSPiecesTest, CombinesValidHandlersWithTemplates)
{
    // The answers belong to GET_ALL, GET_ONE, POST, PUT and DELETE, in this order. The first has
    // prose and an export around the handler, and the second repeats GET_ALL and runs ahead to
    // PUT; both are usable after trimming. The third ends inside a string, the fourth is a service
    // error, and the fifth is complete JavaScript but never touches the database, so these three
    // are replaced by templates.
    const QString getOne = u"router.get(\"/:id\", (req, res) => res.json(tableOf('plants').get(req.params.id)));"_s;
    const std::string text =
        generate(route, {u"Here is the handler: "_s + getAll + foot,
                         getAll + u"\n\n// One\n"_s + getOne + u"\n// Three\nrouter.put('/:id', own);"_s,
                         u"router.post('/', (req, res) => { res.json(own(req.body, 'INSERT INTO plants (a);✂"_s,
                         AIServiceError(AIServiceError::Kind::other, u"busy"_s),
                         u"router.delete('/:id', (req, res) => res.json({ nothing: 'is done' }));"_s});
    EXPECT_THAT(text,
                AllOf(HasSubstr(getAll.toStdString() + "\n\n// GET /api/plant/:id\n" + getOne.toStdString() + "\n\n"),
                      HasSubstr("tableOf('plants').create(req.body)"), HasSubstr("require('../db/tables')")));
    // One for each operation: neither the repeated GET_ALL nor the premature PUT may get in.
    EXPECT_EQ(count(text, "\nrouter."), 5);
    EXPECT_EQ(count(text, "module.exports"), 1);
    EXPECT_EQ(log(),
              "  Generating route skeleton...\n  Generating GET_ALL endpoint...\n  Generating GET_ONE endpoint...\n"
              "  Generating POST endpoint...\n  ⚠ POST truncated, using fallback\n"
              "  Generating PUT endpoint...\n  ⚠ Failed to generate PUT, using fallback\n"
              "  Generating DELETE endpoint...\n  ⚠ DELETE truncated, using fallback\n"
              "  ⚠ Used fallbacks for: POST, PUT, DELETE\n  ✓ Route file assembled");
    // Prompt 0 asks for the skeleton, so prompt 3 is the one for POST. The column `id` is missing
    // from the expected names because clients don't send it.
    EXPECT_THAT(prompt(3), AllOf(HasSubstr("const { leaf_count, name } ="), HasSubstr("The table is \"plants\""),
                                 testing::EndsWith("starting with:\nrouter.post('/', (req, res) => {")));
}

TEST_F(NodeJSPiecesTest, ReplacesHandlersThatUseTheWrongPackage)
{
    // These handlers are complete, but their calls don't suit the database next to them, so
    // checking the syntax alone would let them through.
    for (const auto& [database, call] :
         {std::pair{DatabaseType::sqlite, "getDb().prepare('SELECT * FROM plants').all()"},
          {DatabaseType::sqlite, "getDb().prepare('SELECT * FROM plants')"},
          {DatabaseType::postgres, "db.all('SELECT * FROM plants')"},
          {DatabaseType::mongodb, "Plant.find()"}}) {
        request.databaseType = database;
        const QString handler =
            u"router.get('/', async (req, res) => res.json(await %1));"_s.arg(QString::fromLatin1(call));
        // The call must be gone, and the template's `list()` must have taken its place.
        EXPECT_THAT(generate(route, {handler, refusal}), AllOf(Not(HasSubstr(call)), HasSubstr("').list(req.query)")));
    }
}

// However the model distorts the skeleton, the file must end up with one router, one handler for
// each operation and one export.
TEST_F(NodeJSPiecesTest, IncludesEachHandlerExactlyOnce)
{
    const QString all = u"GET_ALL GET_ONE POST PUT DELETE"_s;
    const struct
    {
        const char* name;
        QString skeleton;
        // The number of prompts after the one for the skeleton. A doubled marker is asked about
        // once, so six markers still lead to 5 questions. An operation without a marker gets its
        // template without a question, so "one dropped" needs 4, and "imports alone" needs none.
        int questions;
    } cases[] = {
        {"doubled", head + markers(all + u" POST"_s) + foot, 5},
        {"renamed", head + markers(u"LIST GET_ONE POST PUT DELETE"_s) + foot, 5},
        {"another order", head + markers(u"DELETE GET_ALL GET_ONE POST PUT"_s) + foot, 5},
        {"inside a handler", head + u"router.get('/', () => {\n%1\n});"_s.arg(markers(all)) + foot, 5},
        {"two files", head + markers(all) + foot + u'\n' + head + foot, 5},
        {"bare, and no export", head + markers(all).remove(u"// "_s), 5},
        {"one dropped", head + markers(u"GET_ALL GET_ONE POST DELETE"_s) + foot, 4},
        {"imports alone", head, 0},
    };
    for (const auto& [name, skeleton, questions] : cases) {
        SCOPED_TRACE(name);
        // Apart from the skeleton, the model only refuses, so the handlers in the result are
        // templates.
        const std::string text = generate(route, {skeleton, refusal}, false);
        EXPECT_EQ(model->prompts.size(), 1 + questions);
        for (const char* once : {"Router()", "router.get('/',", "router.get('/:id'", "router.post(", "router.put(",
                                 "router.delete(", "module.exports"})
            EXPECT_EQ(count(text, once), 1) << once << " in " << text;
        EXPECT_THAT(text, Not(HasSubstr("__TODO")));
    }
}

TEST_F(NodeJSPiecesTest, RestoresMissingImports)
{
    // The import of `getDb` is written without the usual spaces, and nothing imports `fromDbKeys`,
    // which the handler needs.
    const QString skeleton = u"const {getDb} = require('../db/database');\n"_s + head + markers(u"GET_ALL"_s) + foot;
    const QString handler = u"router.get('/', (req, res) => res.json(fromDbKeys(getDb().exec('SELECT 1'))));"_s;
    const std::string text = generate(route, {skeleton, handler}, false);
    EXPECT_THAT(text, HasSubstr("const { fromDbKeys } = require('../utils/naming');\n"));
    // The existing import must be recognized despite its spacing, or `getDb` would be declared
    // twice, which is a syntax error.
    EXPECT_EQ(count(text, "db/database"), 1);
}

TEST_F(NodeJSPiecesTest, AcceptsOnlyCompleteFilesWithoutMarkers)
{
    // A reply that is already a whole file is kept unchanged, although the request was for a
    // skeleton.
    const QString whole = head + getAll + foot;
    EXPECT_EQ(generate(route, {whole}, false), whole.toStdString());
    EXPECT_THAT(log(), testing::EndsWith("  Generated complete route file"));
    // The first reply stops after three lines, inside the handler, and the second continues with
    // its closing "});". Joined, they must give exactly the whole file.
    EXPECT_EQ(generate(route, {whole.section(u'\n', 0, 2), whole.section(u'\n', 3)}, false), whole.toStdString());
    EXPECT_THAT(log(), HasSubstr("  Completing any unfinished code..."));
    // Neither a refusal nor a file that appears twice in one reply is usable, so the ordinary
    // prompt follows.
    for (const QString& reply : {refusal, QString(whole + u'\n' + whole)})
        EXPECT_EQ(generate(route, {reply, ordinary}, false), ordinary.toStdString());
}

TEST_F(NodeJSPiecesTest, AdaptsToTheProjectsDatabase)
{
    // This call fits MongoDB, so the handler may survive for that database alone.
    const QString find =
        u"router.get('/', async (req, res) => res.json(await getDb().collection('plants').find().toArray()));"_s;
    for (const auto& [database, text] : {std::pair{DatabaseType::h2, "sql.js"},
                                         {DatabaseType::mysql, "mysql2"},
                                         {DatabaseType::postgres, "pg"},
                                         {DatabaseType::mongodb, "Mongoose"}}) {
        SCOPED_TRACE(text);
        request.databaseType = database;
        // The comparison with a bool expects a count of 1 for MongoDB and 0 for the others.
        EXPECT_EQ(count(generate(route, {find, refusal}), "toArray"), database == DatabaseType::mongodb);
        EXPECT_THAT(prompt(0), HasSubstr("(using "_ba.append(text).toStdString()));
        EXPECT_THAT(prompt(1), HasSubstr(text));

        // The path shows that database files are also recognized outside the folder `src/db`. The
        // second answer brings its own export, which must not be doubled.
        const std::string module = generate(u"tools/test-database.js"_s,
                                            {u"async function initializeDatabase() { await connect(); }"_s,
                                             u"function getDb() { return connection; }\nmodule.exports = { getDb };"_s,
                                             u"function saveDatabase() { write(db); }"_s});
        // sql.js keeps its data in memory, so only that variant needs a function that saves it.
        // For H2, the sum is one mention of the package plus one function; for the others, neither
        // may occur.
        EXPECT_EQ(count(module, "sql.js") + count(module, "function saveDatabase"),
                  database == DatabaseType::h2 ? 2 : 0);
        EXPECT_EQ(count(module, "module.exports"), 1);
        EXPECT_THAT(log(), testing::EndsWith("  ✓ Database File assembled"));
    }
}

TEST_F(NodeJSPiecesTest, RejectsFilesWithRemainingMarkers)
{
    // Unlike `src/server.js`, which comes from a template, this file is assembled from pieces.
    const QString server = u"src/mock-server.js"_s;
    // One answer for each marker before LISTEN, in the order of the skeleton.
    const Answers pieces = {u"app.use(cors({ origin: [] }));"_s, u"app.use('/api-docs', swaggerUi.serve, docs);"_s,
                            u"app.use('/api', routes);"_s, u"app.use((error, req, res, next) => res.end());"_s};
    const auto ending = [&](const Answers& last) {
        Answers answers = pieces;
        std::ranges::copy(last, std::back_inserter(answers));
        return answers;
    };
    // None of the answers imports `./db/database`, so the import has to come from elsewhere. The
    // regular expression checks the order of the pieces: middleware, documentation, error handler,
    // and listening last.
    EXPECT_THAT(generate(server, ending({u"initializeDatabase().then(() => app.listen(PORT));"_s})),
                AllOf(HasSubstr("require('./db/database')"), testing::ContainsRegex("cors.+api-docs.+next.+listen")));
    // An empty answer, a refusal, and code that still contains the marker. There's no template for
    // LISTEN, so unlike a route, the file can't be completed and is requested again as a whole.
    for (const QString& listen :
         {QString(), refusal, u"initializeDatabase(); // TODO: listen"_s + u"\n// __TODO_LISTEN__"_s}) {
        EXPECT_EQ(generate(server, ending({listen, ordinary})), ordinary.toStdString());
        EXPECT_THAT(log(), HasSubstr("  ⚠ Failed to generate LISTEN\n  ⚠ Marker not replaced: __TODO_LISTEN__"));
    }
}

TEST_F(NodeJSPiecesTest, AddsTheSwaggerPackage)
{
    // The answers are for the markers SETUP and PATHS.
    EXPECT_THAT(generate(u"src/api-swagger.js"_s, {u"const swaggerOptions = {};\nconst swaggerSpec = make();"_s,
                                                   u"swaggerSpec.paths = { '/plant': {} };"_s}),
                HasSubstr("swaggerSpec.paths"));
    // The model repeats everything after the heading, including the code fence and the closing
    // sentence, so these have to be removed from its reply before the pieces are inserted.
    EXPECT_EQ(prompt(0),
              "Generate ONLY the skeleton structure for src/api-swagger.js.\n\nOUTPUT THIS EXACT STRUCTURE:\n"
              "```javascript\nconst swaggerJsdoc = require('swagger-jsdoc');\n\n// __TODO_SETUP__\n\n"
              "// __TODO_PATHS__\n\nmodule.exports = swaggerSpec;\n```\n\n"
              "Output ONLY this skeleton with __TODO__ markers. No implementations.");
    // This uses the run and part of the call above. Another call of `generate()` would replace the
    // plan that contains the Swagger file, and the package wouldn't be needed.
    const GeneratedFile manifest = await(generateSingleFile(run, part, part->file(u"package.json"_s)));
    EXPECT_THAT(manifest.text.toStdString(), HasSubstr("swagger-jsdoc"));
}

TEST_F(NodeJSPiecesTest, SplitsFilesOnlyForSmallModels)
{
    // `says()` alone gives a model that doesn't count as small, so a single answer is the whole
    // route.
    prepare(route, says({ordinary}));
    EXPECT_EQ(await(generateSingleFile(run, part, part->file(route))).text, ordinary);
    EXPECT_EQ(generate(u"src/services/mail.js"_s, {ordinary}), ordinary.toStdString());
    // The text isn't in the answer: this file comes from a template.
    EXPECT_THAT(generate(u"src/server.js"_s, {ordinary}), HasSubstr("x-powered-by"));
    // In a full-stack project, even a small model writes the route as a whole.
    request.appType = AppType::fullStack;
    EXPECT_EQ(generate(route, {ordinary}), ordinary.toStdString());
}

TEST_F(NodeJSPiecesTest, GeneratesWholeFilesForOtherLanguages)
{
    const struct
    {
        BackendFramework framework;
        QString path;
        QString code;
    } cases[] = {
        {BackendFramework::python, u"app/routes/plant.py"_s, u"import fastapi\nrouter = fastapi.APIRouter()"_s},
        {BackendFramework::go, u"internal/handlers/plant.go"_s,
         u"package handlers\n\nfunc RegisterPlantRoutes(routes *gin.RouterGroup) {\n}"_s},
        {BackendFramework::java, u"src/main/java/com/app/controller/PlantController.java"_s,
         u"package com.app.controller;\n\npublic class PlantController {\n}"_s},
    };
    for (const auto& [framework, path, code] : cases) {
        request.backendFramework = framework;
        EXPECT_THAT(generate(path, {code}), HasSubstr(code.toStdString()));
        // A single prompt proves that no skeleton was requested.
        EXPECT_EQ(model->prompts.size(), 1);
        // Here `isLastTry` is true, the case in which a Node.js route would be regenerated from
        // pieces. Other languages get the usual request for a fix.
        EXPECT_THAT(repair(path, u"broken"_s, {code}), HasSubstr(code.toStdString()));
        EXPECT_THAT(prompt(0), testing::StartsWith("Fix this error in " + path.toStdString()));
    }
}

TEST_F(NodeJSPiecesTest, CancelingStopsFurtherRequests)
{
    // `SmallModel` answers the skeleton request without calling this function, so the stop comes
    // during the answer for the first handler.
    prepare(route, std::make_shared<SmallModel>(ScriptedModel([&] {
                                                    stop.request_stop();
                                                    return AIReply{getAll};
                                                }),
                                                true));
    // Canceling must not be treated like a failed answer, which would be replaced by a template.
    EXPECT_THROW(await(generateSingleFile(run, part, part->file(route))), CodeGenerationError);
    // The skeleton and GET_ALL; the other four handlers are never requested.
    EXPECT_EQ(model->prompts.size(), 2);
}

TEST_F(NodeJSPiecesTest, RepairsCustomRoutesWithoutReplacingThem)
{
    const QString convert = u"src/routes/convert.js"_s; // there's no table with this name
    const QString broken = head + u"const = 1;"_s + foot;
    // Before the last try, even a route with a table is fixed as a whole. The file on the disk
    // ends with a line break that the answer doesn't have.
    EXPECT_EQ(repair(route, broken, {ordinary}, false), ordinary.toStdString() + '\n');
    // Even on the last try, a route without a table isn't rebuilt, because the templates for
    // tables would replace its custom code.
    EXPECT_EQ(repair(convert, broken, {ordinary}), ordinary.toStdString() + '\n');
    EXPECT_EQ(generate(convert, {ordinary}), ordinary.toStdString());
    EXPECT_EQ(model->prompts.size(), 1);
}

TEST_F(NodeJSPiecesTest, ChoosesRepairsByFileType)
{
    const QString broken = head + u"const = 1;"_s + foot;
    const QString whole = head + getAll + foot;
    // Empty `answers` mean that the model must not be asked. A route is first regenerated from
    // pieces; if the reply is broken too or the service fails, the ordinary fix follows. If a
    // marker remains in the mock server and the fix is refused as well, the old text stays.
    const struct
    {
        QString path;
        Answers answers;
        const char* text;
        const char* log;
    } cases[] = {
        {route, {whole}, "exec('SELECT", "✓ Regenerated: src/routes/plant.js"},
        {route, {broken, ordinary}, "ordinary", "✓ Fixed: "},
        {route,
         {AIServiceError(AIServiceError::Kind::other, u"busy"_s), ordinary},
         "ordinary",
         "⚠ Failed to regenerate src/routes/plant.js: busy"},
        {u"src/mock-server.js"_s,
         {markers(u"MIDDLEWARE SWAGGER LISTEN"_s), refusal},
         "const = 1",
         "Marker not replaced"},
        {u"src/server.js"_s, {}, "x-powered-by", "✓ Fixed (deterministic): "},
        {u"src/models/Plant.js"_s,
         {},
         "const = 1",
         "⏭ Skipping src/models/Plant.js - model/schema files are source of truth"},
    };
    for (const auto& [path, answers, text, line] : cases) {
        SCOPED_TRACE(line);
        // Where no question is expected, the model still gets an answer, so a wrong request would
        // show up in the checks below rather than as a missing answer.
        EXPECT_THAT(repair(path, broken, answers.empty() ? Answers{ordinary} : answers), HasSubstr(text));
        EXPECT_THAT(log(), HasSubstr(line));
        EXPECT_EQ(model->prompts.isEmpty(), answers.empty());
    }

    prepare(route, says({whole}));
    // The loop above left this file in the shared folder. `repair()` would write it again, so the
    // steps are done by hand here. The failure must be logged, not thrown.
    QFile::remove(part->fullPath(route));
    await(repairFile(run, part, model, {.filePath = route, .errors = {u"ENOENT"_s}}));
    EXPECT_THAT(log(), HasSubstr("⚠ Failed to fix src/routes/plant.js"));
}
