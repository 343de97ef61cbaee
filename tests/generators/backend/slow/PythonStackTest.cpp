/*
 * Checks how Python projects are repaired, installed and run. One test scripts a model whose files
 * fail in several ways, generates the project, inspects the repair prompts and then sends requests
 * to the service. The other calls the stack directly with requirements that can't be met, to tell
 * a faulty project from a package source that can't be reached.
 */
#include "generators/backend/python/PythonStack.h"
#include "../BackendJob.h"
#include "DebianPython.h"
#include "RunningService.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;

TEST(PythonStackTest, RepairsAndRunsGeneratedCode)
{
    useDebianPython();
    const QString route = u"from fastapi import APIRouter\nfrom app.responses import success\nrouter = APIRouter()\n"
                          u"@router.get('')\ndef plants():\n    return success([])"_s;
    // A venv.py in the project's folder can shadow the standard module that creates virtual
    // environments. If the generator ran it, the folder "ran" would appear.
    const QString trap = u"import os\nos.mkdir('ran')  # in place of Python's venv"_s;
    BackendJob job(u"backend-logins"_s);
    job.request.backendFramework = BackendFramework::python;
    job.request.databaseType = DatabaseType::h2;
    job.request.approvedEntities = {};
    // Replies to the same prompt are used in order. The first repair of plant.py still imports
    // app.gone, so it takes a second one, which is why "Fixed" is logged twice. The first repair
    // of broken.py cures the syntax but loses "import os", which leads to a new error.
    job.replies = {
        {u"List ALL files"_s, u"app/routes/plant.py\napp/routes/refused.py\napp/broken.py\nvenv.py\nvenv/lib/x.pth"_s},
        {u"Write the file app/db/schema.sql"_s, u"CREATE TABLE plant (id INTEGER PRIMARY KEY); -- all\n-- done"_s},
        {u"contents of app/routes/plant.py"_s,
         u"import numpy_\nimport app.gone\nfrom app.config import NOTHING\n"_s + route},
        {u"contents of app/broken.py"_s, u"import os\nfolder = = os.path.abspath(os.curdir)"_s},
        {u"contents of venv.py"_s, trap},
        {u"Fix this error in app/routes/plant.py"_s, u"import app.gone\n"_s + route},
        {u"Fix this error in app/routes/plant.py"_s, route},
        {u"Fix this error in app/broken.py"_s, u"folder = os.path.abspath(os.curdir)"_s},
        {u"Fix this error in app/broken.py"_s, u"import os\nfolder = os.path.abspath(os.curdir)"_s},
        {u"Write a README.md"_s, u"# Plant Care"_s}};
    const GenerationStats stats = job.generate();
    ASSERT_EQ(stats.buildValidated, true) << job.log();
    EXPECT_EQ(stats.filesFailed, 1);
    EXPECT_EQ(job.delegate->log.count(u"✓ Fixed: app/routes/plant.py"_s), 2);
    EXPECT_FALSE(QFile::exists(job.folder.filePath(u"ran"_s)));
    // Python raises a NameError only when it executes the line, so the check has to load the
    // modules and not just parse them. The prompt also has to show app/config.py, since the
    // missing name should have come from there.
    EXPECT_THAT(job.model->prompts.filter(u"Fix this error"_s).join(u'\n').toStdString(),
                AllOf(HasSubstr("line 1: ModuleNotFoundError: No module named 'numpy_'"), HasSubstr("'app.gone'"),
                      HasSubstr("cannot import name 'NOTHING'"), HasSubstr("--- app/config.py ---"),
                      HasSubstr("File \"app/broken.py\", line 2: SyntaxError"),
                      HasSubstr("line 1: NameError: name 'os' is not defined")));

    const RunningService service(job.request);
    const QJsonValue session = service.expect(
        {{"GET /api/plant", {}, 401, "token"},
         {"POST /api/auth/forgot-password", R"({"email": "admin@example.com"})", 409, "administrator"},
         {"POST /api/auth/login", R"({"email": "admin@example.com", "password": "choose your own"})", 200, "{}"}});
    service.expect({{"GET /api/plant", {}, 200, "[]"}}, session[u"accessToken"].toString().toUtf8());
}

TEST(PythonStackTest, ReportsFailedInstallations)
{
    useDebianPython();
    const QTemporaryDir folder;
    const ProjectPart part{.folder = folder.path()};
    PythonStack stack(std::make_shared<ProjectDesign>());
    writeFile(part.fullPath(u"requirements.txt"_s), "fastapi>=9999\n");
    // The package exists, but no version is high enough. That's the project's fault, so the result
    // is a failure that quotes the requirement.
    const BuildResult failure = await(stack.install(part, {}));
    EXPECT_EQ(failure.outcome, BuildResult::Outcome::failed);
    EXPECT_THAT(failure.errorLines().join(u'\n').toStdString(), HasSubstr("fastapi>=9999"));

    writeFile(part.fullPath(u"requirements.txt"_s), "not-there\n");
    // Nothing was installed for this requirement, and the check alone must notice that. If there
    // were no errors, value(0) would return an empty one, so the test would fail without crashing.
    EXPECT_EQ(await(stack.check(part, {})).errors.value(0).file, u"requirements.txt"_s);
    // Nothing is expected to answer at this address. Then it's unknown whether the package exists,
    // so the result must be "not checked" and not a failure. A single retry keeps the wait short.
    qputenv("PIP_FIND_LINKS", "http://127.0.0.1:9");
    qputenv("PIP_RETRIES", "1");
    EXPECT_EQ(await(stack.install(part, {})).outcome, BuildResult::Outcome::notChecked);
    qunsetenv("PIP_FIND_LINKS");
}
