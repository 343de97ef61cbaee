/*
 * Runs whole backend generations against a scripted model and checks the written files, the log,
 * the prompts and the counts of failed files. Most tests build a BackendJob, change its request or
 * replies, and pass withoutTools to generate(), which must finish before text(), log() or the
 * prompts say anything about the result. Tests of repeated requests run several generations in the
 * same folder, some of them through HeadlessCodeGenerator with a JSON job. Planning, database
 * names and the check of requirements are also called directly, without generating anything.
 */
#include "BackendJob.h"
#include "base/FileHash.h"
#include "codegen/headless/HeadlessCodeGenerator.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/DatabasePrefix.h"
#include "generators/backend/go/GoStack.h"
#include "generators/backend/java/JavaStack.h"
#include "generators/backend/node/NodeJSStack.h"
#include "generators/backend/python/PythonStack.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
// Inherits the constructors and everything else of the real stack and replaces only the tool
// check, so the files come from the same code as usual while the tests don't depend on what is
// installed.
template <typename Language> struct WithoutTools : Language
{
    using Language::Language;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        // Each language gives this same answer, even those that don't use npm, because no test
        // here looks at the tool's name.
        co_return {.name = u"npm"_s, .missingForValidation = u"no npm"_s};
    }
};

// Has the signature that BackendJob::generate() and HeadlessCodeGenerator::run() take for their
// stacks. The result holds just a backend stack, even for a full-stack request, so no frontend
// stack runs in these tests.
Stacks withoutTools(std::shared_ptr<const ProjectDesign> design)
{
    if (design->request.backendFramework == BackendFramework::python)
        return {std::make_shared<WithoutTools<PythonStack>>(design)};
    if (design->request.backendFramework == BackendFramework::go)
        return {std::make_shared<WithoutTools<GoStack>>(design)};
    if (design->request.backendFramework == BackendFramework::java)
        return {std::make_shared<WithoutTools<JavaStack>>(design)};
    // Any framework without a branch above ends up here. A new one needs its own branch, or its
    // tests would check Node.js instead.
    return {std::make_shared<WithoutTools<NodeJSStack>>(design)};
}

/// The planned files, without those that every service has.
QString plannedFor(const CodeGenerationRequest& request, const QString& suggested)
{
    const ProjectDesign design{request};
    QStringList paths;
    // The suggestion is split at single spaces, so its paths can't contain any. The result keeps
    // the order of the plan, which the expected strings therefore depend on.
    for (const PlannedFile& file : BackendPlan::make(design, suggested.split(u' '))) {
        if (!BackendPlan::fixedFiles(design).contains(file))
            paths << file.path;
    }
    return paths.join(u' ');
}
} // namespace

TEST(BackendStackTest, AvoidsDuplicateFilesForEntities)
{
    // Book occurs in several spellings: routes/Book.js and src/routes/bookRoutes.js both have to
    // end up as src/routes/book.js, and src/models/book.js as src/models/Book.js. The server, the
    // schema, the lock file, node_modules and .env must not show up among the additional files.
    const QString suggested =
        u"src/models/book.js routes/Book.js src/routes/bookRoutes.js src/routes/tag.js routes/index.js server.js "
        u"SRC/db/Schema.sql package-lock.json node_modules/a/b.js .env src/services/mail.js"_s;
    // Nothing suggests an author, so those two files come from the request's entities. The
    // suggested route for tags is dropped here, whereas the mail service stays.
    EXPECT_EQ(
        plannedFor(BackendJob().request, suggested),
        u"src/models/Author.js src/models/Book.js src/routes/author.js src/routes/book.js src/services/mail.js"_s);
    // With the other example, the same suggestion yields no author and keeps src/routes/tag.js.
    EXPECT_EQ(plannedFor(BackendJob(u"backend"_s).request, suggested),
              u"src/models/Book.js src/routes/book.js src/routes/tag.js src/services/mail.js"_s);
}

TEST(BackendStackTest, UsesAIOnlyForDataModels)
{
    BackendJob job(u"backend"_s);
    // This is the only reply with its words, so it's never removed and could answer repeatedly.
    // The count of prompts below is what shows that the model was asked just once.
    job.replies = {{u"designing a data model for a backend API"_s,
                    uR"({"entities": [{"name": "Plant", "fields": [{"name": "name", "type": "string"}]}]})"_s}};
    const GenerationStats stats = job.generate(withoutTools);
    EXPECT_EQ(job.model->prompts.size(), 1) << "the data model";
    EXPECT_EQ(stats.filesFailed, 0);
    EXPECT_THAT(job.log(), HasSubstr("Configuration: Backend: Node.js (Express), Database: SQLite"));
    // The start is compared as one piece, so nothing may come between the title, the scope, the
    // request and the prerequisites. The scope is taken from the stats, which leaves its wording
    // open.
    EXPECT_THAT(job.text(u"README.md"_s),
                AllOf(testing::StartsWith("# Plant Care\n\n" + stats.scope.toStdString() +
                                          "\n\nIt was generated from this request: " +
                                          job.request.problemSolving.toStdString() + "\n\n## Prerequisites"),
                      HasSubstr("- Swagger UI: http://localhost:3000/api-docs"),
                      HasSubstr("- `GET /api/plant/{id}` - Get Plant by ID")));
}

TEST(BackendStackTest, LaterRequestsReuseEarlierSettings)
{
    const QTemporaryDir folder;
    const QString seed = folder.filePath(u"garden/src/scripts/seedAdmin.js"_s);
    const auto model =
        says({uR"({"entities": [{"name": "Plant", "fields": [{"name": "höhe", "type": "number"}]}]})"_s});
    // The testId names the subfolder, so requests with the id "garden" work on the same project.
    const auto request = [&](const QByteArray& job) {
        return await(HeadlessCodeGenerator::run(job, folder.path(), model, withoutTools));
    };
    EXPECT_TRUE(
        request(R"({"problemSolving": "Plants", "testId": "garden", "appName": "Garden", "appType": "backendOnly",
                          "databaseType": "mongodb", "includeAuth": true, "adminEmail": "me@example.com",
                          "adminPassword": "long enough"})"));
    const QByteArray first = readFile(seed);
    const QString server = folder.filePath(u"garden/src/server.js"_s);
    // Marks the file, so that the check after the second request can tell a preserved file from
    // one that was written again.
    writeFile(server, "// edited");
    // Gives neither the database nor the login settings. They have to come from what the first
    // request left in the folder.
    EXPECT_TRUE(request(R"({"problemSolving": "Water, too", "testId": "garden"})"));
    EXPECT_EQ(readFile(seed), first) << "should keep the administrator's email address and password";
    EXPECT_EQ(readFile(server), "// edited") << "this file isn't affected by the request";
    EXPECT_THAT(
        readFile(folder.filePath(u"garden/README.md"_s)).toStdString(),
        AllOf(HasSubstr("It was generated from these requests:\n\n- Plants\n- Water, too\n\n"), HasSubstr("MongoDB")));
    // The password must not end up in the results, although the second request has just managed
    // without being given it.
    EXPECT_THAT(readFile(folder.filePath(u"garden/result.json"_s)).toStdString(), Not(HasSubstr("long enough")));
    ASSERT_EQ(model->prompts.size(), 2) << "one prompt for the data model per request";
    EXPECT_THAT(model->prompts.first().toStdString(), Not(HasSubstr("höhe")));
    // The field comes from the model's first answer, so the second prompt has to describe the
    // existing entities. The login's own field for the password hash is left out of that
    // description.
    EXPECT_THAT(model->prompts.last().toStdString(),
                AllOf(HasSubstr("\"name\": \"höhe\""), Not(HasSubstr("passwordHash"))));

    // Without a problemSolving text, this request changes just the password: the seed script
    // differs afterwards, but the list of orders still has two entries.
    EXPECT_TRUE(request(R"({"testId": "garden", "adminPassword": "another one"})"));
    EXPECT_NE(readFile(seed), first);
    EXPECT_EQ(Json::parseObject(readFile(folder.filePath(u"garden/result.json"_s)))[u"orders"].toArray(),
              (QJsonArray{u"Plants"_s, u"Water, too"_s}));
}

TEST(BackendStackTest, FullStackBackendsGetASubfolder)
{
    BackendJob job;
    job.request.appType = AppType::fullStack;
    job.request.webFramework = WebFramework::angular;
    job.request.databaseType = DatabaseType::postgres;
    job.request.includeSwagger = false;
    job.generate(withoutTools);
    // This example brings its own entities, so not even the data model needs a prompt.
    EXPECT_TRUE(job.model->prompts.isEmpty());
    EXPECT_THAT(job.text(u"README.md"_s), AllOf(HasSubstr("cd backend"), HasSubstr("**4. Configure `backend/.env`**"),
                                                HasSubstr("localhost:4200\n"), Not(HasSubstr("Swagger"))));
    // Both files are joined so that one matcher covers them. The match is case-sensitive: packages
    // and code use the lower-case word, the README the capitalized one.
    EXPECT_THAT(job.text(u"backend/package.json"_s) + job.text(u"backend/src/server.js"_s), Not(HasSubstr("swagger")));
}

TEST(BackendStackTest, RepeatedRequestsPreserveAnEditedReadme)
{
    const QTemporaryDir folder;
    const QString readme = folder.filePath(u"garden/README.md"_s);
    const auto generate = [&] {
        await(HeadlessCodeGenerator::run(
            R"({"testId": "garden", "appName": "Garden", "appType": "fullStack", "problemSolving": "Plants",
                "entities": [{"name": "Plant", "fields": [{"name": "height", "type": "number"}]}]})",
            folder.path(), says({}), withoutTools));
    };
    generate();
    generate(); // from now on, the README says that the last request hasn't changed anything
    // The text is added to the second README, not the first, because the third run would write the
    // same README as the second. The added line is then the only difference that could be lost.
    const QByteArray edited = readFile(readme) + "Water them!\n";
    writeFile(readme, edited);
    generate();
    EXPECT_EQ(readFile(readme).toStdString(), edited.toStdString());
}

TEST(BackendStackTest, DescribesExistingFilesInPrompts)
{
    BackendJob job(u"backend"_s);
    job.request.appType = AppType::fullStack;
    job.request.webFramework = WebFramework::vue;
    job.replies = {
        {u"List the files"_s, u"src/routes/plant.js\nsrc/models/Plant.js\ndata.json"_s},
        {u"Write the file src/db/schema.sql"_s, u"CREATE TABLE \"plant\" (\"id\" INTEGER, \"height\" REAL);"_s},
        {u"Write the file data.json"_s, u"{ plants: 'this is JavaScript, not JSON' }"_s},
        {u"contents of src/routes/plant.js"_s,
         u"const router = Router(); // TODO: the rest\nmodule.exports = router;"_s},
        {u"Write the file src/routes/plant.js"_s, u"const router = express.Router();\nmodule.exports = router;"_s}};
    // The route isn't counted because its second answer was accepted. The refused data model and
    // README aren't counted either, which leaves src/models/Plant.js, for which there's no reply,
    // and data.json, whose text isn't JSON.
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 2) << "model and data.json";
    EXPECT_THAT(job.text(u"README.md"_s), HasSubstr("`GET`, `POST /api/plant`"))
        << "the model refused to write the README";
    EXPECT_THAT(job.text(u"backend/src/db/schema.sql"_s), testing::StartsWith("CREATE TABLE IF NOT EXISTS \"plant\""));

    // Finds the first prompt with the given words, or gives an empty string if there's none. An
    // empty string would satisfy Not(HasSubstr()), so each check needs at least one text that must
    // be present.
    const auto prompt = [&](const QString& text) { return job.model->prompts.filter(text).value(0).toStdString(); };
    // The schema has to be written before the models, as their prompts quote it. Its columns also
    // become the entity's fields: "height" REAL is described as a number, and "id" isn't listed.
    EXPECT_THAT(prompt(u"contents of src/models/Plant.js"_s),
                AllOf(HasSubstr("App: Plant Care (Node.js (Express))"), HasSubstr(", src/db/database.js, "),
                      HasSubstr("CREATE TABLE IF NOT EXISTS \"plant\""), Not(HasSubstr("Vue")),
                      HasSubstr("- Plant: height (number)")));
    EXPECT_THAT(prompt(u"Write the file src/routes/plant.js"_s), HasSubstr("mounted at /api/plant"));
    EXPECT_THAT(prompt(u"Generate a README.md"_s), AllOf(HasSubstr("frontend/ - Vue.js"), Not(HasSubstr("React"))));
}

TEST(BackendStackTest, AllowsServicesWithoutTables)
{
    for (const QString& schema :
         {u"-- This service stores nothing, so it needs no tables."_s, u"-- TODO: the tables of the service"_s,
          u"This service stores nothing, so it needs no tables."_s}) {
        BackendJob job(u"backend"_s);
        job.replies = {
            {u"List the files"_s, u"src/routes/convert.js"_s},
            {u"Write the file src/db/schema.sql"_s, schema},
            {u"contents of src/routes/convert.js"_s, u"const router = express.Router();\nmodule.exports = router;"_s}};
        const bool isRight = schema.startsWith(u"-- This"_s);
        EXPECT_EQ(job.generate(withoutTools).filesFailed, isRight ? 0 : 1) << schema.toStdString();
        // The added statement gives the database something to run, as the model's text is nothing
        // but a comment.
        if (isRight)
            EXPECT_EQ(job.text(u"src/db/schema.sql"_s), schema.toStdString() + "\nSELECT 1;\n");
    }
}

TEST(BackendStackTest, LaterRequestsPreserveUnmentionedRoutes)
{
    BackendJob job(u"backend"_s);
    const QString stores = u"-- This service stores nothing, so it needs no tables."_s;
    const QString router = u"const router = express.Router(); // %1\nmodule.exports = router;"_s;
    const QString routes = u"src/routes/%1.js"_s;
    job.request.earlierRequests = {u"Convert lengths and weights"_s};
    job.request.earlierFileList = {routes.arg(u"length"_s), routes.arg(u"weight"_s), routes.arg(u"price"_s)};
    // Leaves a file as an earlier generation would have, together with its hash, so that it
    // doesn't count as edited by the user. The file must be written before it's hashed, and the
    // size is in UTF-8 bytes, not in characters.
    const auto leave = [&](const QString& path, const QString& text) {
        const QString fullPath = job.folder.filePath(path);
        writeFile(fullPath, text.toUtf8());
        job.earlierFileHashes[fullPath] = fileHash(fullPath, text.toUtf8().size());
    };
    for (const QString& path : job.request.earlierFileList)
        leave(path, router.arg(u"as it was"_s));
    leave(u"src/db/schema.sql"_s, stores + u"\nSELECT 1;\n"_s);
    // Each earlier route meets a different fate: length isn't mentioned and must stay, weight is
    // listed again and gets changed, and price is explicitly removed. The route for speed is new.
    job.replies = {{u"List the files"_s, u"src/routes/speed.js\nsrc/routes/weight.js\nRemoved: src/routes/price.js"_s},
                   {u"Write the file src/db/schema.sql"_s, stores + u"\nSELECT 1;"_s},
                   {u"contents of src/routes/speed.js"_s, router.arg(u"new"_s)},
                   {u"People already use src/routes/weight.js"_s, router.arg(u"changed"_s)}};
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 0) << job.log();
    // The index has to combine the earlier routes with the new list. Taking only the model's list
    // would disconnect length, whose file still exists.
    EXPECT_THAT(job.text(u"src/routes/index.js"_s), AllOf(HasSubstr("'./length'"), HasSubstr("'./weight'"),
                                                          HasSubstr("'./speed'"), Not(HasSubstr("price"))));
    EXPECT_THAT(job.text(u"src/routes/length.js"_s), HasSubstr("as it was"));
    EXPECT_THAT(job.text(u"src/routes/weight.js"_s), HasSubstr("changed"));
}

TEST(BackendStackTest, RejectsServicesWithoutRoutes)
{
    // Without replies, the model refuses everything, so no routes are ever planned.
    BackendJob job(u"backend"_s);
    EXPECT_THROW(job.generate(withoutTools), Error);
    // The error comes after the fixed files are written, so they remain in the folder.
    EXPECT_TRUE(QFile::exists(job.folder.filePath(u"src/server.js"_s)));
}

TEST(BackendStackTest, RequiresAnAdministratorAndHidesPasswords)
{
    // The last password has 37 characters but takes 74 bytes in UTF-8, since ß needs two. A limit
    // in bytes, like the 72 of bcrypt, can't be checked by counting characters.
    for (const auto& [email, password] :
         {std::pair{u""_s, u"x"_s}, {u"a@b.c"_s, u""_s}, {u"a@b.c"_s, QString(37, u'ß')}}) {
        BackendJob job(u"backend-logins"_s);
        job.request.adminEmail = email;
        job.request.adminPassword = password;
        EXPECT_THROW(job.generate(withoutTools), Error);
        // The settings must be checked before the first prompt, so that a request that can't
        // succeed doesn't use the model.
        EXPECT_TRUE(job.model->prompts.isEmpty());
    }
    BackendJob job(u"backend-logins"_s);
    job.generate(withoutTools);
    EXPECT_THAT(job.log() + job.model->prompts.join(u'\n').toStdString(), Not(HasSubstr("choose your own")));
    // The second text has no closing backquote, so it rules out `POST /api/users` and longer paths
    // as well.
    EXPECT_THAT(job.text(u"README.md"_s), AllOf(HasSubstr("`GET /api/users`"), Not(HasSubstr("`POST /api/user"))));
}

TEST(BackendStackTest, ExcludesSecretsFromGitAndContainers)
{
    // The cast needs enumerators that count up from 0 in the order of their names. A framework
    // that's added to optionNames is then included in this loop.
    for (size_t framework = 0; framework < std::size(optionNames<BackendFramework>); ++framework) {
        BackendJob job(u"backend-logins"_s);
        job.request.appType = AppType::fullStack;
        job.request.backendFramework = BackendFramework(framework);
        // The user's file doesn't end with a line break. One has to be inserted before the new
        // rule, or the two would merge into a single wrong pattern.
        writeFile(job.folder.filePath(u".dockerignore"_s), "mine");
        job.generate(withoutTools);
        EXPECT_EQ(job.text(u".dockerignore"_s), "mine\n**/jwt-secret\n");
        EXPECT_EQ(job.text(u"backend/.dockerignore"_s), "**/jwt-secret\n");
        EXPECT_THAT(job.text(u"backend/.gitignore"_s), HasSubstr("\njwt-secret\n"));
    }
}

TEST(BackendStackTest, EntityFilesDoNotOverwriteLoginFiles)
{
    BackendJob job(u"backend-logins"_s);
    job.request.databaseType = DatabaseType::mongodb;
    // The entity has the same name as the model that the login uses. The login keeps
    // src/models/AuthUser.js, recognizable by its unique email addresses, and the entity's model
    // moves to AuthUser_entity, which the entity's route has to import.
    job.request.approvedEntities << EntityDefinition{u"AuthUser"_s, u"AuthUsers"_s, {{u"nick"_s}}};
    job.generate(withoutTools);
    EXPECT_THAT(job.text(u"src/models/AuthUser.js"_s), HasSubstr("createIndex({ email: 1 }, { unique: true })"));
    EXPECT_THAT(job.text(u"src/routes/authuser.js"_s), HasSubstr("../models/AuthUser_entity"));
}

TEST(BackendStackTest, GivesEachProjectItsOwnDatabase)
{
    for (const auto& [database, setting] :
         {std::pair{DatabaseType::mysql, "\nDATABASE_URL=mysql+pymysql://bookshelf_user:"},
          {DatabaseType::postgres, "\nDATABASE_URL=postgresql://bookshelf_user:"},
          {DatabaseType::mongodb, "\nMONGODB_URI=mongodb://localhost:27017/bookshelf_db\n"}}) {
        BackendJob job;
        job.request.backendFramework = BackendFramework::python;
        job.request.databaseType = database;
        job.generate(withoutTools);
        EXPECT_THAT(job.text(u".env.example"_s), HasSubstr(setting));
        const std::string readme = job.text(u"README.md"_s), copying = "\ncp -n .env.example .env\n";
        // If the command were missing, rfind() would return npos, the largest value, and the
        // comparison would fail. A missing setting would make it pass, but the next check requires
        // the setting too.
        EXPECT_LT(readme.rfind(copying), readme.find(setting)) << "copying later would overwrite the user's settings";
        EXPECT_THAT(readme,
                    AllOf(HasSubstr(copying), HasSubstr(setting), HasSubstr(" database server\n\n## Database Setup ("),
                          HasSubstr("python3 -m venv venv"), HasSubstr("- ReDoc: http://localhost:8000/redoc")));
    }
    // PostgreSQL reserves names that begin with "pg_", and MySQL's user names have up to 32 characters. Some letters
    // aren't ASCII.
    const auto prefixOf = [](const QString& appName) { return databasePrefix({.appName = appName}); };
    // In lower case and with an underscore for the space, the name would be "pg_2", hence the
    // "app_" in front.
    EXPECT_EQ(prefixOf(u"PG 2"_s), u"app_pg_2"_s);
    // Has exactly 32 characters, so names that were merely cut to that length would be the same
    // for Kiel and Bonn, and the two apps would share a database.
    const QString longName = u"The boats of our rowing club in "_s;
    EXPECT_NE(prefixOf(longName + u"Kiel"_s), prefixOf(longName + u"Bonn"_s));
    // Leaving out the letters that aren't ASCII would make these two names equal.
    EXPECT_NE(prefixOf(u"Склад"_s), prefixOf(u"Книги"_s));
    // "_user" takes 5 of the 32 characters, which leaves at most 27 for the prefix.
    EXPECT_LE(prefixOf(longName).size() + qstrlen("_user"), 32);
}

TEST(BackendStackTest, LaterRequestsPreserveTheDatabase)
{
    const QString settings = u"src/main/resources/application.properties"_s;
    // Each call generates into the same job's folder again, so it finds the settings that the
    // previous call wrote there.
    const auto request = [&](BackendJob& job, DatabaseType database, const QString& name) {
        job.request.databaseType = database;
        job.request.appName = name;
        job.generate(withoutTools);
    };
    BackendJob job;
    // The names in this file differ from what "Boats" would give, which shows that they're read
    // from the folder and not derived from the app's name.
    writeFile(job.folder.filePath(u".env.example"_s),
              "DATABASE_URL=postgresql://myapp_user:x@localhost:5432/myapp_db\n");
    request(job, DatabaseType::postgres, u"Boats"_s);
    EXPECT_THAT(job.text(u".env.example"_s) + job.text(u"README.md"_s),
                AllOf(HasSubstr("/myapp_db\n"), HasSubstr("CREATE USER myapp_user "), Not(HasSubstr("boats"))));
    request(job, DatabaseType::mysql, u"Boats"_s); // another server, which doesn't have that user
    EXPECT_THAT(job.text(u".env.example"_s), HasSubstr("DATABASE_URL=mysql://boats_user:"));

    BackendJob java;
    java.request.backendFramework = BackendFramework::java;
    request(java, DatabaseType::mysql, u"Boats"_s);
    // Only the app's name changes, so the database must keep its first name, or the new version
    // would start without the existing data.
    request(java, DatabaseType::mysql, u"Rowing Club"_s);
    EXPECT_THAT(java.text(settings), AllOf(HasSubstr("3306/boats_db?"), HasSubstr("${DB_USER:boats_user}")));
    // With another kind of database there's nothing to preserve, so the names now follow the
    // current app's name.
    request(java, DatabaseType::postgres, u"Rowing Club"_s);
    EXPECT_THAT(java.text(settings), AllOf(HasSubstr("5432/rowing_club_db\n"), Not(HasSubstr("boats_"))));
}

TEST(BackendStackTest, AcceptsOnlyPackagesInRequirements)
{
    const PythonStack stack(std::make_shared<ProjectDesign>());
    const PlannedFile manifest{u"requirements.txt"_s, FileRole::manifest};
    // Comments, blank lines, extras in brackets, version ranges and spaces around operators are
    // all fine, as pip accepts them too.
    EXPECT_TRUE(stack.accept(manifest, u"# web\nfastapi>=0.92,<1\nPyMySQL[rsa] ~= 1.0  # driver\n\nbcrypt\n"_s, {}));
    // Besides blank text and prose, these are lines that make pip do more than fetch a package by
    // name: options, a local project, a URL and an archive.
    for (const QString& text :
         {u" \n"_s, u"I can't help."_s, u"a\n--no-binary :all:"_s, u"-e ."_s, u"a @ https://b/c"_s, u"a.tar.gz"_s})
        EXPECT_FALSE(stack.accept(manifest, text, {})) << text.toStdString();
}
