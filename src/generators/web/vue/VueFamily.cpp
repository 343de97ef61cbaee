#include "generators/web/vue/VueFamily.h"

#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using enum WebCondition;

namespace {
QList<WebPlanGroup> plan()
{
    return {
        viteProjectFiles(),
        {{u"src/main.ts"_s, u"src/App.vue"_s, u"src/assets/main.css"_s, u"src/vite-env.d.ts"_s,
          u"src/config/api.ts"_s}},
        {{u"src/types/{Name}.ts"_s}},
        {{u"src/api/client.ts"_s}},
        {{u"src/api/{lower}Api.ts"_s}},
        {{u"src/schemas/{lower}Schema.ts"_s}},
        {{u"src/composables/use{Name}.ts"_s}},
        {{u"src/components/ui/BaseButton.vue"_s, u"src/components/ui/BaseInput.vue"_s,
          u"src/components/ui/BaseCard.vue"_s, u"src/components/ui/BaseTable.vue"_s,
          u"src/components/ui/BaseModal.vue"_s, u"src/components/ui/LoadingSpinner.vue"_s}},
        {{u"src/components/layout/TheSidebar.vue"_s, u"src/components/layout/TheHeader.vue"_s,
          u"src/components/layout/PageLayout.vue"_s}},
        {{u"src/components/{Name}Table.vue"_s, u"src/components/{Name}Form.vue"_s}},
        {paths(u"src/components/charts/%1Chart.vue"_s, u"Bar Line Pie"_s), withDashboard},
        {{u"src/views/{Name}ListView.vue"_s, u"src/views/{Name}DetailView.vue"_s, u"src/views/{Name}FormView.vue"_s}},
        {{u"src/views/DashboardView.vue"_s}, withDashboard},
        {{u"src/views/NotFoundView.vue"_s, u"src/router/index.ts"_s}},
    };
}

QStringList authFiles()
{
    return viteAuthFiles(u"src/composables/useAuth.ts"_s, u"vue"_s) +
           paths(u"src/views/%1View.vue"_s, u"Login ForgotPassword ResetPassword Settings"_s);
}

QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>package\.json|vite\.config\.ts|tsconfig\.json|(vite-)?env\.d\.ts)$)", "vue/%1"},
        {R"(/(?<file>main\.ts|App\.vue|router/index\.ts)$)", "vue/src/%1"},
        {R"(/main\.css$)", "shared/index.css"},
        {R"(/api/client\.ts$)", "shared/api/client.ts"},
        {R"(/PageLayout\.vue$)", "vue/src/components/layout/PageLayout.vue"},
        {R"(/(?<file>Dashboard|NotFound)View\.vue$)", "vue/src/views/%1View.vue"},
        {R"(/components/(shared|ui|layout|charts)/(Base)?(?<file>Button|Card|Input|Table|Modal|LoadingSpinner)\.vue$)",
         "vue/src/components/ui/%1.vue"},
        {R"(/components/(shared|ui|layout|charts)/The(?<file>Sidebar|Header)\.vue$)",
         "vue/src/components/layout/The%1.vue"},
        {R"(/components/(shared|ui|layout|charts)/(?<file>Bar|Line|Pie)Chart\.vue$)",
         "vue/src/components/charts/%1Chart.vue"},
        {R"(/composables/useAuth\.ts$)", "vue/src/composables/useAuth.ts"},
        {R"(/composables/use(?<entity>[^/]+)\.ts$)", "vue/src/composables/useEntity.ts"},
        {R"(/components/(?!auth/)(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.vue$)", "vue/src/components/Entity%1.vue"},
        {R"(/schemas/(?<entity>[^/]+)Schema\.ts$)", "shared/forms/entitySchema.ts"},
        {R"(/views/(?<entity>[^/]+)(?<file>List|Detail|Form)View\.vue$)", "vue/src/views/Entity%1View.vue"},

        {R"(/stores/authStore\.ts$)", "vue/src/stores/authStore.ts", withAuth},
        {R"(/(?<file>ProtectedRoute|RoleGuard|LoginForm|LogoutButton|UserManagement)\.vue$)",
         "vue/src/components/auth/%1.vue", withAuth},
        {R"(/(?<file>Login|ForgotPassword|ResetPassword|Settings)View\.vue$)", "vue/src/views/%1View.vue", withAuth},
    };
}

QList<WebRoute> guidance()
{
    return {
        {R"(/(package\.json|vite\.config\.ts|tsconfig(\.node)?\.json|(tailwind|postcss)\.config\.js|index\.html)"
         R"(|main\.(ts|css)|App\.vue|\.env|\.gitignore|env\.d\.ts)$)",
         "shared/prompts/from-template.txt"},
        {R"(/composables/use(?<entity>[^/]+)\.ts$)", "vue/prompts/composables.txt"},
        {R"(/components/ui/(Base|(?=Loading))(?<file>Button|Input|Card|Table|Modal|LoadingSpinner)\.vue$)",
         "shared/prompts/%1.txt"},
        {R"(/components/layout/(The|(?=Page))(?<file>Sidebar|Header|PageLayout)\.vue$)", "shared/prompts/%1.txt"},
        {R"(/components/(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.vue$)", "shared/prompts/Entity%1.txt"},
        {R"(/views/DashboardView\.vue$)", "shared/prompts/Dashboard.txt"},
        {R"(/views/(?<entity>[^/]+)(?<file>List|Detail)View\.vue$)", "shared/prompts/Entity%1.txt"},
        {R"(/views/(?<entity>[^/]+)FormView\.vue$)", "vue/prompts/EntityFormView.txt"},
        {"/router/", "vue/prompts/router.txt"},
        {R"((?i)/app\.vue$)", "vue/prompts/App.txt"},
    };
}
} // namespace

WebFamily vueFamily()
{
    return {
        .framework = WebFramework::vue,
        .name = u"Vue"_s,
        .folder = u"vue"_s,
        .plan = plan(),
        .authFiles = authFiles(),
        .routes = viteRoutes() + routes(),
        .fieldTables = {display(), inputs(), controls(), schemaModule("z.array(z.coerce.number()).default([])"),
                        boundInputs("z.number().or(z.literal('')).nullable()")},
        .guidance = guidance() + apiGuidance(),
        .fenceTags = {u"vue"_s, u"typescript"_s},
        .replyWords = {{u".vue"_s,
                        QRegularExpression(uR"(<script|<template|defineProps|defineEmits|ref\(|reactive\()"_s)},
                       typeScriptWords()},
        .checkSteps = {{u"vue-tsc Check"_s,
                        u"vue-tsc check"_s,
                        {u"npx"_s, u"vue-tsc"_s, u"--noEmit"_s},
                        {typeErrors(), R"(^(?=.*error TS).*\.vue)"}},
                       viteBuild({R"(\[@?vue/|Failed to resolve component|Unknown custom element)"})},
    };
}
