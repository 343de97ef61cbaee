/*
 * Describes a React website by combining parts of its own with those that SinglePageApp and
 * SharedTables supply. reactFamily() first fills in a SinglePageApp with React's folder, file
 * ending, and naming, and then asks it for the data files, the files for logins, and the routes
 * that depend on these names. The local helpers add the React components, pages, and prompts. The
 * order in which the lists are joined matters, because routes are tried from the front.
 */
#include "generators/web/react/ReactFamily.h"

#include "generators/web/react/ReactFieldTables.h"
#include "generators/web/SharedTables.h"
#include "generators/web/SinglePageApp.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using enum WebCondition;

namespace {
// Joins three parts in order: the project's shell, the data files from the app, and the views that
// use them.
QList<WebPlanGroup> plan(const SinglePageApp& app)
{
    const QList<WebPlanGroup> shell = {
        SinglePageApp::projectFiles(),
        {{u"src/main.tsx"_s, u"src/App.tsx"_s, u"src/index.css"_s, u"src/vite-env.d.ts"_s, u"src/config/api.ts"_s}},
    };
    // paths() puts each word of its second argument into the pattern, so "Bar" gives
    // src/components/charts/BarChart.tsx. {Name} stands for an entity, as in OrderTable.tsx.
    const QList<WebPlanGroup> views = {
        {{u"src/components/ui/Button.tsx"_s, u"src/components/ui/Input.tsx"_s,
          u"src/components/ui/ReferenceInput.tsx"_s, u"src/components/ui/Card.tsx"_s, u"src/components/ui/Table.tsx"_s,
          u"src/components/ui/Modal.tsx"_s, u"src/components/ui/LoadingSpinner.tsx"_s,
          u"src/components/PageLayout.tsx"_s, u"src/components/lists.ts"_s, u"src/components/unsavedForm.ts"_s}},
        {{u"src/components/{Name}Table.tsx"_s, u"src/components/{Name}Form.tsx"_s}},
        {paths(u"src/components/charts/%1Chart.tsx"_s, u"Bar Line Pie"_s), withDashboard},
        {{u"src/pages/{Name}ListPage.tsx"_s, u"src/pages/{Name}DetailPage.tsx"_s, u"src/pages/{Name}FormPage.tsx"_s}},
        {{u"src/pages/DashboardPage.tsx"_s}, withDashboard},
    };
    return shell + app.dataFiles() + views;
}

// Holds only fixed files. The slash before each name matters: /Table.tsx and /BaseTable.tsx fit
// the shared table, while /OrderTable.tsx doesn't and goes on to the routes for entities. The
// optional "Base" and "The" stay outside the group "file", so TheHeader.tsx still leads to
// Header.tsx.
QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>package\.json|vite\.config\.ts|tsconfig\.json)$)", "react/%1"},
        {R"(/(?<file>vite-env\.d\.ts|index\.css)$)", "shared/%1"},
        {R"(/(?<file>main|App)\.tsx$)", "react/src/%1.tsx"},
        {R"(/PageLayout\.tsx$)", "react/src/components/PageLayout.tsx"},
        {R"(/DashboardPage\.tsx$)", "react/src/pages/DashboardPage.tsx"},
        {R"(/(Base)?(?<file>Button|Card|Input|ReferenceInput|Table|Modal|LoadingSpinner)\.tsx$)",
         "react/src/components/ui/%1.tsx"},
        {R"(/(The)?(?<file>Sidebar|Header)\.tsx$)", "react/src/components/layout/%1.tsx"},
        {R"(/(?<file>Bar|Line|Pie)Chart\.tsx$)", "react/src/components/charts/%1Chart.tsx"},
        {R"(/NotFound(Page)?\.tsx$)", "react/src/pages/NotFoundPage.tsx"},
        {R"(/api/client\.ts$)", "react/src/api/client.ts"},
    };
}

// An OrderDetailPage.tsx yields the entity "Order" and the file "Detail", and thus
// EntityDetailPage.txt. App.tsx is already taken by the first row, so the last one, which ignores
// case, serves spellings such as app.tsx.
QList<WebRoute> guidance()
{
    return {
        {R"(/(package\.json|vite\.config\.ts|tsconfig(\.node)?\.json|(tailwind|postcss)\.config\.js|index\.(html|css))"
         R"(|(main|App)\.tsx|\.env|\.gitignore)$)",
         "shared/prompts/from-template.txt"},
        {R"(/schemas/(?<entity>[^/]+)Schema\.ts$)", "react/prompts/schema.txt"},
        {R"(/hooks/use(?<entity>[^/]+)\.ts$)", "react/prompts/hooks.txt"},
        {R"(/components/ui/(?<file>Button|Input|Card|Table|Modal|LoadingSpinner)\.tsx$)", "react/prompts/%1.txt"},
        {R"(/components/layout/(?<file>Sidebar|Header|PageLayout)\.tsx$)", "react/prompts/%1.txt"},
        {R"(/components/(tables|forms)/(?<entity>[^/]+)(?<file>Table|Form)\.tsx$)", "react/prompts/Entity%1.txt"},
        {R"(/components/charts/(?<file>[^/]+)\.tsx$)", "react/prompts/chart.txt"},
        {R"(/pages/DashboardPage\.tsx$)", "react/prompts/DashboardPage.txt"},
        {R"(/pages/(?<entity>[^/]+)(?<file>List|Detail|Form)Page\.tsx$)", "react/prompts/Entity%1Page.txt"},
        {R"((?i)/app\.tsx$)", "react/prompts/App.txt"},
    };
}
} // namespace

// The fixed routes have to come before those for entities and logins, whose patterns are broader.
// The type check is a step of its own because Vite only strips types and would build code with
// type errors; --noEmit keeps tsc from writing files. The extra pattern for the build wants
// "error" followed by two spaces and "eslint" on one line.
WebFamily reactFamily()
{
    // The folder is set once here and reused for the family, so the two can't differ.
    const SinglePageApp app{.folder = u"react"_s,
                            .ending = u"tsx"_s,
                            .hooks = u"hooks"_s,
                            .pages = u"pages"_s,
                            .page = u"Page"_s,
                            .schemaTemplate = u"react/src/schemas/entitySchema.ts"_s};
    return {
        .framework = WebFramework::react,
        .name = u"React"_s,
        .folder = app.folder,
        .plan = plan(app),
        .authFiles = app.authFiles(),
        .routes = SinglePageApp::generalRoutes() + routes() + app.entityAndAuthRoutes(),
        .fieldTables = reactFieldTables(),
        .guidance = guidance() + apiGuidance(),
        .fenceTags = {u"tsx"_s, u"typescript"_s},
        .requiredWords = {{u".tsx"_s,
                           QRegularExpression(u"import|export|function|const|return|<|React|useState|useEffect"_s)},
                          typeScriptWords()},
        .checkSteps =
            {{u"TypeScript Check"_s, u"TypeScript check"_s, {u"npx"_s, u"tsc"_s, u"--noEmit"_s}, {typeErrors()}},
             viteBuild({"^(?=.*error  ).*eslint"})},
    };
}
