#include "BackendJob.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/node/NodeJSStack.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
struct WithoutTools : NodeJSStack
{
    using NodeJSStack::NodeJSStack;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = u"npm"_s, .missingToValidate = u"no npm"_s};
    }
};

Stacks withoutTools(std::shared_ptr<const ProjectDesign> design)
{
    return {std::make_shared<WithoutTools>(design)};
}

/// What is planned beyond the files that every service has.
QString plannedFor(const CodeGenerationRequest& request, const QString& suggested)
{
    const ProjectDesign design{request};
    QStringList paths;
    for (const PlannedFile& file : BackendPlan::make(design, suggested.split(u' '))) {
        if (!BackendPlan::fixedFiles(design).contains(file))
            paths << file.path;
    }
    return paths.join(u' ');
}
} // namespace

TEST(BackendStackTest, AnEntityHasOneFileOfAKind)
{
    const QString suggested =
        u"src/models/book.js routes/Book.js src/routes/bookRoutes.js src/routes/tag.js routes/index.js server.js "
        u"SRC/db/Schema.sql package-lock.json node_modules/a/b.js .env src/services/mail.js"_s;
    EXPECT_EQ(
        plannedFor(BackendJob().request, suggested),
        u"src/models/Author.js src/models/Book.js src/routes/author.js src/routes/book.js src/services/mail.js"_s);
    EXPECT_EQ(plannedFor(BackendJob(u"backend"_s).request, suggested),
              u"src/models/Book.js src/routes/book.js src/routes/tag.js src/services/mail.js"_s);
}

TEST(BackendStackTest, TheModelPlansAndTemplatesWrite)
{
    BackendJob job(u"backend"_s);
    job.replies = {{u"designing a data model for a backend API"_s,
                    uR"({"entities": [{"name": "Plant", "fields": [{"name": "name", "type": "string"}]}]})"_s}};
    const GenerationStats stats = job.generate(withoutTools);
    EXPECT_EQ(job.model->prompts.size(), 3) << "the data model, the API and the file list";
    EXPECT_EQ(stats.filesFailed, 0);
    EXPECT_THAT(job.log(), HasSubstr("Configuration: Backend: Node.js (Express), Database: SQLite"));
    EXPECT_THAT(job.text(u"README.md"_s),
                AllOf(testing::StartsWith("# Plant Care\n\n" + job.request.problemSolving.toStdString() +
                                          "\n\n## Prerequisites"),
                      HasSubstr("- Swagger UI: http://localhost:3000/api-docs"),
                      HasSubstr("- `GET /api/plant/{id}` - Get Plant by ID")));
}

TEST(BackendStackTest, AFullStackProjectHasItsBackendInAFolder)
{
    BackendJob job;
    job.request.appType = AppType::fullStack;
    job.request.webFramework = WebFramework::angular;
    job.request.includeSwagger = false;
    job.generate(withoutTools);
    EXPECT_EQ(job.model->prompts.size(), 1) << "the file list";
    EXPECT_THAT(job.text(u"README.md"_s),
                AllOf(HasSubstr("cd backend"), HasSubstr("localhost:4200\n"), Not(HasSubstr("Swagger"))));
    EXPECT_THAT(job.text(u"backend/package.json"_s) + job.text(u"backend/src/server.js"_s), Not(HasSubstr("swagger")));
}

TEST(BackendStackTest, WithoutEntitiesThePromptsSayWhatExists)
{
    BackendJob job(u"backend"_s);
    job.request.appType = AppType::fullStack;
    job.request.webFramework = WebFramework::vue;
    job.replies = {
        {u"List the files"_s, u"src/routes/plant.js\nsrc/models/Plant.js\ndata.json"_s},
        {u"Write the file src/db/schema.sql"_s, u"CREATE TABLE \"plant\" (\"id\" INTEGER, \"height\" REAL);"_s},
        {u"Write the file data.json"_s, u"{ plants: 'this is JavaScript, not JSON' }"_s},
        {u"contents of src/routes/plant.js"_s,
         u"const router = Router(); // TODO: the rest\nmodule.exports = router;"_s}};
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 4) << "model, route, data.json and README";
    EXPECT_THAT(job.text(u"backend/src/db/schema.sql"_s), testing::StartsWith("CREATE TABLE IF NOT EXISTS \"plant\""));

    const auto prompt = [&](const QString& words) { return job.model->prompts.filter(words).value(0).toStdString(); };
    EXPECT_THAT(prompt(u"contents of src/models/Plant.js"_s),
                AllOf(HasSubstr("App: Plant Care (Vue.js + Node.js (Express))\n\nOther files: src/db/schema.sql, "),
                      HasSubstr("\nModel files: src/models/index.js, src/models/Plant.js\n- No screen files\n"),
                      HasSubstr("- Plant: height (number)")));
    EXPECT_THAT(prompt(u"Write the file src/routes/plant.js"_s), HasSubstr("mounted at /api/plant"));
    EXPECT_THAT(prompt(u"Generate a README.md"_s), AllOf(HasSubstr("frontend/ - Vue.js"), Not(HasSubstr("React"))));
}
