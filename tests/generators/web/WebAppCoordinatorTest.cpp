/*
 * Runs whole generation jobs for React and Vue frontends and checks the files, prompts and logs
 * they leave behind. Many tests use a coordinator that reports Node.js as missing, so that a job
 * ends without validating its build. The validation itself is tested with shell commands in place
 * of the real build steps, or with an npm script placed at the front of PATH. Tests that generate
 * twice change the job's files, replies or request in between, so the order of their statements
 * matters.
 */
#include "generators/web/WebAppCoordinator.h"
#include "../backend/BackendJob.h"
#include "base/FileHash.h"
#include "generators/Npm.h"
#include "generators/web/WebValidation.h"

#include <gmock/gmock.h>
#include <QDirIterator>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {
/// Plans an additional file, for which there's no template.
struct WithoutTools : WebAppCoordinator
{
    using WebAppCoordinator::WebAppCoordinator;
    // A tool that is missing for validation leaves buildValidated empty instead of making the job
    // fail, so these tests need no Node.js.
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = u"Node.js"_s, .missingForValidation = u"no node"_s};
    }
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override
    {
        return WebAppCoordinator::plan(suggestedPaths) << PlannedFile{u"src/pages/AboutPage.tsx"_s};
    }
};

Stacks withoutTools(std::shared_ptr<const ProjectDesign> design)
{
    return {std::make_shared<WithoutTools>(design)};
}

/// As long as this object exists, `npm` is this shell script.
struct ScriptedNpm
{
    const QTemporaryDir folder;
    // Saved before the constructor body changes PATH, because the destructor puts this value back
    // for later tests in the same process.
    const QByteArray path = qgetenv("PATH");

    explicit ScriptedNpm(const QByteArray& script)
    {
        writeFile(folder.filePath(u"npm"_s), "#!/bin/sh\n" + script);
        QFile::setPermissions(folder.filePath(u"npm"_s), QFile::ReadOwner | QFile::ExeOwner);
        QFile::link(u"/bin/true"_s, folder.filePath(u"node"_s));
        // The folder comes first so that its npm and node win, while the old entries stay because
        // the scripts still need programs such as sleep.
        qputenv("PATH", folder.path().toUtf8() + ':' + path);
    }
    ~ScriptedNpm() { qputenv("PATH", path); }
};

const WebFamily& react()
{
    return webFamily(WebFramework::react);
}
} // namespace

TEST(WebAppCoordinatorTest, ForwardsAPIRequestsToPort8080)
{
    BackendJob job(u"web-app-react"_s);
    job.replies = {{u"contents of src/pages/AboutPage.tsx"_s, u"export default function AboutPage() {}"_s}};
    const GenerationStats stats = job.generate(withoutTools);
    EXPECT_EQ(stats.filesFailed, 0) << job.log();
    EXPECT_EQ(stats.buildValidated, std::nullopt);
    // The single prompt is the one for AboutPage.tsx, so a template that stops matching its path
    // shows up here as a second prompt.
    EXPECT_EQ(job.model->prompts.size(), 1);
    EXPECT_THAT(job.log(), testing::ContainsRegex(R"(Files to create \([0-9]+\):\s+• src/schemas/authorSchema.ts)"));
    EXPECT_THAT(job.text(u"README.md"_s), HasSubstr("needs a server at http://localhost:8080"));
    EXPECT_THAT(job.text(u"frontend/vite.config.ts"_s), HasSubstr("'http://127.0.0.1:8080'"));
    EXPECT_THAT(job.text(u"frontend/src/types/Book.ts"_s),
                StartsWith("import type { Author } from './Author';\n\nexport interface Book {\n  id?: number;\n"));
}

TEST(WebAppCoordinatorTest, ChangingFrameworksRemovesOldSources)
{
    const auto withoutNode = [](const std::shared_ptr<const ProjectDesign>& design) {
        struct Unchecked : WebAppCoordinator
        {
            using WebAppCoordinator::WebAppCoordinator;
            Task<ToolCheck> checkTools(std::stop_token) override { co_return {.missingForValidation = u"no node"_s}; }
        };
        return Stacks{std::make_shared<Unchecked>(design)};
    };
    BackendJob job(u"web-app-react"_s);
    const QDir frontend(job.folder.filePath(u"frontend"_s));
    const QStringList written = job.generate(withoutNode).createdFilePaths;
    writeFile(frontend.filePath(u"package-lock.json"_s), "{}");
    // Recording the hashes makes these files count as generated earlier. That must happen before
    // the next loop overwrites some of them, as the mismatch is what marks App.tsx as edited.
    for (const QString& path : written + QStringList{frontend.filePath(u"package-lock.json"_s)})
        job.earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    for (const QString& path : {u"src/App.tsx"_s, u"src/own.tsx"_s, u".gitignore"_s})
        writeFile(frontend.filePath(path), "mine");

    job.request.webFramework = WebFramework::vue;
    EXPECT_EQ(job.generate(withoutNode).filesFailed, 0) << job.log();
    QStringList left;
    // The second asterisk also finds renamed files. App.tsx was edited, so it's kept as
    // App.tsx.old; own.tsx was never recorded, so it stays in place; the other .tsx files have to
    // be gone.
    for (QDirIterator files(frontend.path(), {u"*.tsx*"_s}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();)
        left << frontend.relativeFilePath(files.next());
    left.sort();
    EXPECT_EQ(left.join(u' '), u"src/App.tsx.old src/own.tsx"_s);
    EXPECT_TRUE(frontend.exists(u"src/App.vue"_s) && frontend.exists(u"package-lock.json"_s));
    EXPECT_THAT(job.text(u"frontend/.gitignore"_s), AllOf(StartsWith("mine\n"), HasSubstr("\nnode_modules\n")));
}

TEST(WebAppCoordinatorTest, ItemsCannotMoveBetweenOrders)
{
    BackendJob job(u"web-app-react"_s);
    // Order has two lists of OrderItem, but an item has only one reference back. The first list,
    // items, is matched with it and becomes read-only, with the order as the owner; gifts has no
    // such counterpart.
    job.request.approvedEntities = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Order: items ([OrderItem]), gifts ([OrderItem])\n- OrderItem: name (text), order (Order)"_s);
    job.generate(withoutTools);
    EXPECT_THAT(
        job.text(u"frontend/src/pages/OrderFormPage.tsx"_s),
        AllOf(HasSubstr("field-items\" isList isReadOnly names={namesOfOrderItem} page=\"/orderitem\" owner={isEdit ? "
                        "`order=${recordId}`"),
              HasSubstr("field-gifts\" isList={true} names")));
}

TEST(WebAppCoordinatorTest, FailsWithoutADataModel)
{
    BackendJob job(u"web-app-react"_s);
    job.request.approvedEntities.clear();
    job.replies = {{u"contents of src/pages/AboutPage.tsx"_s, u"export default function AboutPage() {}"_s}};
    EXPECT_THROW(job.generate(withoutTools), Error);

    job.replies << std::pair(u"designing a data model"_s, u"- Plant: species (string)"_s);
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 0) << job.log();
    EXPECT_THAT(job.text(u"frontend/src/types/Plant.ts"_s), HasSubstr("species: string;"));
}

TEST(WebAppCoordinatorTest, AddsPlaceholdersForRefusedFiles)
{
    BackendJob job(u"full-stack-react"_s);
    job.replies = {{u"Generate a README.md"_s, u"# Books"_s}};
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 1) << job.log();
    // Without a canned reply, the page is requested three times before the job counts it as failed
    // and writes a placeholder.
    EXPECT_EQ(job.model->prompts.filter(u"TARGET: Vite + React"_s).size(), 3);
    EXPECT_THAT(job.text(u"frontend/src/pages/AboutPage.tsx"_s),
                AllOf(HasSubstr("export default AboutPage;"), Not(HasSubstr("import"))));
    EXPECT_FALSE(QFile::exists(job.folder.filePath(u"frontend/src/types/User.ts"_s)));
}

TEST(WebAppCoordinatorTest, DoesNotRegenerateUnaffectedFiles)
{
    BackendJob job(u"full-stack-react"_s);
    job.replies = {{u"Generate a README.md"_s, u"# Books"_s},
                   {u"TARGET: Vite + React"_s, u"export default function AboutPage() {}"_s}};
    job.generate(withoutTools);
    // From here on, a prompt for a frontend file would go unanswered, so the second run can
    // succeed only by keeping AboutPage.tsx. The README reply stays available.
    job.replies.removeLast();
    job.request.earlierRequests = {u"Keep books."_s};
    EXPECT_EQ(job.generate(withoutTools).filesFailed, 0) << job.log();
    EXPECT_EQ(job.text(u"frontend/src/pages/AboutPage.tsx"_s), "export default function AboutPage() {}\n");
}

TEST(WebAppCoordinatorTest, RenamesPagesThatClashWithLoginPages)
{
    BackendJob job(u"full-stack-react"_s);
    job.request.approvedEntities = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Auth: code (string)\n- Login: auth (Auth)\n- Settings: theme (string)"_s);
    job.generate(withoutTools);
    // For Login and Settings, the address of the list page changes while a component such as
    // LoginListPage keeps its name. For Auth, the type is renamed too, and authApi.ts still holds
    // the login requests.
    EXPECT_THAT(job.text(u"frontend/src/App.tsx"_s),
                AllOf(HasSubstr(R"("/login-records" element={<LoginListPage)"),
                      HasSubstr(R"("/settings-records" element={<SettingsListPage)")));
    EXPECT_THAT(job.text(u"frontend/src/api/authApi.ts"_s), HasSubstr("/auth/login"));
    EXPECT_THAT(job.text(u"frontend/src/types/Login.ts"_s), HasSubstr("auth: AuthRecord;"));
}

TEST(WebAppCoordinatorTest, TailorsGuidanceToEachFile)
{
    const BackendJob job(u"web-app-react"_s);
    const WebProject project(react(), {job.request});
    // The last path differs in case from src/App.tsx and must still get the guidance for routes.
    const std::pair<QString, const char*> cases[] = {
        {u"src/types/Book.ts"_s, "- author: Author\n- pages: number\n- unitPrice: number (optional)\n"},
        {u"src/api/bookApi.ts"_s, "- getById(id: number): GET /api/book/{id}\n"},
        {u"src/schemas/authorSchema.ts"_s, "- favorites: z.array(z.number()) (optional)\n"},
        {u"src/components/forms/BookForm.tsx"_s, "- author: select input (required)\n"},
        {u"src/components/charts/PieChart.tsx"_s, "ResponsiveContainer, PieChart, XAxis"},
        {u"src/pages/DashboardPage.tsx"_s, "AVAILABLE ENTITIES:\n- Author\n- Book\n\n"},
        {u"src/app.tsx"_s, "SCREENS TO ROUTE:"}};
    for (const auto& [path, text] : cases)
        EXPECT_THAT(project.getFileGuidance({path}).toStdString(), AllOf(HasSubstr(text), HasSubstr("\n\nTARGET: ")));
    EXPECT_EQ(project.getFileGuidance({u"src/hooks/useAuth.ts"_s}), project.getFrameworkGuidance());
    EXPECT_THAT(project.getFileListPrompt().toStdString(), HasSubstr("ENTITIES: Author, Book\nINCLUDE DASHBOARD: Yes"));
}

TEST(WebAppCoordinatorTest, ReportsEachBuildErrorOnce)
{
    const QTemporaryDir parent;
    const QString folder = parent.filePath(u"it's \"$(false)\""_s);
    QDir().mkpath(folder);
    const QString typeError = u"src/a.ts(1,2): error TS2304: Cannot find name"_s;
    const auto validate = [&](const QString& build, const BuildResult& installation = {}) {
        WebFamily family = react();
        // The first step always fails with the same type error, indented by two spaces that the
        // reported error must not contain. Since the first case below still passes, a failing type
        // check alone doesn't fail the validation.
        family.checkSteps[0].command = {u"sh"_s, u"-c"_s, u"echo '  %1'; false"_s.arg(typeError)};
        family.checkSteps[1].command = {u"sh"_s, u"-c"_s, build};
        if (build.startsWith(u"sleep"))
            family.checkSteps[1].limit = std::chrono::seconds(1);
        const BuildResult result = await(WebValidation::runBuildValidation(family, folder, installation, {}));
        return std::pair(result.outcome == BuildResult::Outcome::passed, result.errorLines());
    };
    // The command succeeds only if npm_config_yes is set to false in its environment.
    EXPECT_EQ(validate(u"test $npm_config_yes = false"_s), std::pair(true, QStringList{typeError}));
    // TS2304 was already reported by the first step and isn't listed again, and a SyntaxError
    // takes in the line after it.
    EXPECT_EQ(validate(u"echo error TS2304; echo SyntaxError: x; echo here; false"_s),
              std::pair(false, QStringList{typeError, u"SyntaxError: x\nhere"_s}));
    EXPECT_EQ(validate(u"sleep 600"_s),
              std::pair(false, QStringList{typeError, u"Command timed out after 1 seconds"_s}));
    // The output holds one line of over three million characters and then 500,000 different error
    // lines. The type error and up to 1,000 build errors may be kept, hence 1001, and the long one
    // is cut to 2,000 characters.
    const auto [passes, flood] = validate(u"echo SyntaxError:; seq -s, 500000; seq -f 'error TS%g.' 500000; false"_s);
    EXPECT_FALSE(passes);
    EXPECT_LE(flood.size(), 1001);
    EXPECT_LE(flood.value(1).size(), 2000);
    // After a failed installation, only its own error is listed; even the type error of the first
    // step is absent.
    EXPECT_EQ(validate(u"true"_s, {.outcome = BuildResult::Outcome::failed, .output = u"x\nnpm ERR! ERESOLVE"_s}),
              std::pair(false, QStringList{u"npm ERR! ERESOLVE"_s}));
}

TEST(WebAppCoordinatorTest, FailsWhenInstallationTimesOut)
{
    // exec replaces the shell with sleep, so that stopping the npm process leaves no sleep running
    // behind it.
    const ScriptedNpm npm("exec sleep 600");
    const QTemporaryDir folder;
    const BuildResult installation = await(Npm::installWithin(folder.path(), std::chrono::seconds(1), {}));
    const BuildResult result = await(WebValidation::runBuildValidation(react(), folder.path(), installation, {}));
    EXPECT_EQ(result.outcome, BuildResult::Outcome::failed);
    EXPECT_EQ(result.errorLines(), QStringList{u"Command timed out after 1 seconds"_s});
}

TEST(WebAppCoordinatorTest, RunsOnlyInstallationAndBuild)
{
    // Calls with --version aren't logged. npm install logs its name and succeeds; npm run logs
    // run, prints error TS1 and fails, because ! inverts the success of echo. The calls file lands
    // in the working directory, here the frontend folder.
    const ScriptedNpm npm(R"(test "$1" = --version || echo "$1" >> calls; test "$1" != run || ! echo error TS1)");
    BackendJob job(u"web-app-react"_s);
    EXPECT_EQ(job.generate().buildValidated, false);
    EXPECT_EQ(job.text(u"frontend/calls"_s), "install\nrun\n");
    EXPECT_THAT(job.log(), HasSubstr("Frontend build had errors:\n  - error TS1\n✓"));
}
