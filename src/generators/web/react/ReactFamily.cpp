#include "generators/web/react/ReactFamily.h"

#include "generators/web/react/ReactFieldTables.h"
#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using enum WebCondition;

namespace {
QList<WebPlanGroup> plan()
{
    return {
        viteProjectFiles(),
        {{u"src/main.tsx"_s, u"src/App.tsx"_s, u"src/index.css"_s, u"src/vite-env.d.ts"_s, u"src/config/api.ts"_s}},
        {{u"src/types/{Name}.ts"_s}},
        {{u"src/api/client.ts"_s}},
        {{u"src/api/{lower}Api.ts"_s}},
        {{u"src/schemas/{lower}Schema.ts"_s}},
        {{u"src/hooks/use{Name}.ts"_s}},
        {{u"src/components/ui/Button.tsx"_s, u"src/components/ui/Input.tsx"_s, u"src/components/ui/Card.tsx"_s,
          u"src/components/ui/Table.tsx"_s, u"src/components/ui/Modal.tsx"_s, u"src/components/ui/LoadingSpinner.tsx"_s,
          u"src/components/PageLayout.tsx"_s}},
        {{u"src/components/{Name}Table.tsx"_s, u"src/components/{Name}Form.tsx"_s}},
        {paths(u"src/components/charts/%1Chart.tsx"_s, u"Bar Line Pie"_s), withDashboard},
        {{u"src/pages/{Name}ListPage.tsx"_s, u"src/pages/{Name}DetailPage.tsx"_s, u"src/pages/{Name}FormPage.tsx"_s}},
        {{u"src/pages/DashboardPage.tsx"_s}, withDashboard},
    };
}

QStringList authFiles()
{
    return viteAuthFiles(u"src/hooks/useAuth.ts"_s, u"tsx"_s) +
           paths(u"src/pages/%1Page.tsx"_s, u"Login ForgotPassword ResetPassword Settings"_s);
}

QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>package\.json|vite\.config\.ts|tsconfig\.json)$)", "react/%1"},
        {R"(/(?<file>vite-env\.d\.ts|index\.css)$)", "shared/%1"},
        {R"(/(?<file>main|App)\.tsx$)", "react/src/%1.tsx"},
        {R"(/PageLayout\.tsx$)", "react/src/components/PageLayout.tsx"},
        {R"(/DashboardPage\.tsx$)", "react/src/pages/DashboardPage.tsx"},
        {R"(/(Base)?(?<file>Button|Card|Input|Table|Modal|LoadingSpinner)\.tsx$)", "react/src/components/ui/%1.tsx"},
        {R"(/(The)?(?<file>Sidebar|Header)\.tsx$)", "react/src/components/layout/%1.tsx"},
        {R"(/(?<file>Bar|Line|Pie)Chart\.tsx$)", "react/src/components/charts/%1Chart.tsx"},
        {R"(/NotFound(Page)?\.tsx$)", "react/src/pages/NotFoundPage.tsx"},
        {R"(/api/client\.ts$)", "react/src/api/client.ts"},
        {R"(/schemas/(?<entity>[^/]+)Schema\.ts$)", "react/src/schemas/entitySchema.ts"},
        {R"(/hooks/useAuth\.ts$)", "react/src/hooks/useAuth.ts"},
        {R"(/hooks/use(?<entity>[^/]+)\.ts$)", "react/src/hooks/useEntity.ts"},
        {R"(/components/(?!auth/)(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.tsx$)",
         "react/src/components/Entity%1.tsx"},
        {R"(/pages/(?<entity>[^/]+)(?<file>List|Detail|Form)Page\.tsx$)", "react/src/pages/Entity%1Page.tsx"},

        {R"(/stores/authStore\.ts$)", "react/src/stores/authStore.ts", withAuth},
        {R"(/(?<file>ProtectedRoute|RoleGuard|LoginForm|LogoutButton|UserManagement)\.tsx$)",
         "react/src/components/auth/%1.tsx", withAuth},
        {R"(/(?<file>Login|ForgotPassword|ResetPassword|Settings)Page\.tsx$)", "react/src/pages/%1Page.tsx", withAuth},
    };
}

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

WebFamily reactFamily()
{
    return {
        .framework = WebFramework::react,
        .name = u"React"_s,
        .folder = u"react"_s,
        .plan = plan(),
        .authFiles = authFiles(),
        .routes = viteRoutes() + routes(),
        .fieldTables = reactFieldTables(),
        .guidance = guidance() + apiGuidance(),
        .fenceTags = {u"tsx"_s, u"typescript"_s},
        .replyWords = {{u".tsx"_s,
                        QRegularExpression(u"import|export|function|const|return|<|React|useState|useEffect"_s)},
                       typeScriptWords()},
        .checkSteps =
            {{u"TypeScript Check"_s, u"TypeScript check"_s, {u"npx"_s, u"tsc"_s, u"--noEmit"_s}, {typeErrors()}},
             viteBuild({"^(?=.*error  ).*eslint"})},
    };
}
