/*
 * Describes to the web generator how a Vue project is made: which files to plan, which template or
 * prompt belongs to a path, and how to check the result. `vueFamily` fills one `SinglePageApp`
 * with Vue's names for things and builds the returned `WebFamily` from it, adding the Vue-only
 * tables from `plan`, `routes` and `guidance`. Paths that appear in both the plan and the patterns
 * have to be changed together, or a planned file no longer matches its pattern.
 */
#include "generators/web/vue/VueFamily.h"

#include "generators/web/SharedTables.h"
#include "generators/web/SinglePageApp.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using enum WebCondition;

namespace {
QList<WebPlanGroup> plan(const SinglePageApp& app)
{
    const QList<WebPlanGroup> shell = {
        SinglePageApp::projectFiles(),
        {{u"src/main.ts"_s, u"src/App.vue"_s, u"src/assets/main.css"_s, u"src/vite-env.d.ts"_s,
          u"src/config/api.ts"_s}},
    };
    // Groups marked `withDashboard` depend on that condition; the others are unconditional. The
    // chart names given here, Bar, Line and Pie, are the ones that the chart pattern in `routes`
    // accepts.
    const QList<WebPlanGroup> views = {
        {{u"src/components/ui/BaseButton.vue"_s, u"src/components/ui/BaseInput.vue"_s,
          u"src/components/ui/BaseCard.vue"_s, u"src/components/ui/BaseTable.vue"_s,
          u"src/components/ui/BaseModal.vue"_s, u"src/components/ui/ReferenceInput.vue"_s,
          u"src/components/ui/LoadingSpinner.vue"_s}},
        {{u"src/components/layout/TheSidebar.vue"_s, u"src/components/layout/TheHeader.vue"_s,
          u"src/components/layout/PageLayout.vue"_s, u"src/components/lists.ts"_s, u"src/components/unsavedForm.ts"_s}},
        {{u"src/components/{Name}Table.vue"_s, u"src/components/{Name}Form.vue"_s}},
        {paths(u"src/components/charts/%1Chart.vue"_s, u"Bar Line Pie"_s), withDashboard},
        {{u"src/views/{Name}ListView.vue"_s, u"src/views/{Name}DetailView.vue"_s, u"src/views/{Name}FormView.vue"_s}},
        {{u"src/views/DashboardView.vue"_s}, withDashboard},
        {{u"src/views/NotFoundView.vue"_s, u"src/router/index.ts"_s}},
    };
    return shell + app.dataFiles() + views;
}

// Every pattern but none of the targets is a regular expression. The group `file` captures the
// part of the name that varies, and the optional `Base` stays outside it, so both
// ui/BaseButton.vue and ui/Button.vue yield Button. The patterns begin with a slash, so
// package.json only matches if its path has a slash before the name.
QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>package\.json|vite\.config\.ts|tsconfig\.json|(vite-)?env\.d\.ts)$)", "vue/%1"},
        {R"(/(?<file>main\.ts|App\.vue|router/index\.ts)$)", "vue/src/%1"},
        {R"(/main\.css$)", "shared/index.css"},
        {R"(/api/client\.ts$)", "shared/api/client.ts"},
        {R"(/PageLayout\.vue$)", "vue/src/components/layout/PageLayout.vue"},
        {R"(/(?<file>Dashboard|NotFound)View\.vue$)", "vue/src/views/%1View.vue"},
        {R"(/components/(shared|ui|layout|charts)/(Base)?(?<file>Button|Card|Input|ReferenceInput|Table|Modal|LoadingSpinner)\.vue$)",
         "vue/src/components/ui/%1.vue"},
        {R"(/components/(shared|ui|layout|charts)/The(?<file>Sidebar|Header)\.vue$)",
         "vue/src/components/layout/The%1.vue"},
        {R"(/components/(shared|ui|layout|charts)/(?<file>Bar|Line|Pie)Chart\.vue$)",
         "vue/src/components/charts/%1Chart.vue"},
    };
}

QList<WebRoute> guidance()
{
    // The lookaheads let LoadingSpinner and PageLayout through without the prefix `Base` or `The`,
    // which the other names need. components/ui/BaseTable.vue fits both the ui pattern and the
    // later one for entities, where its entity would be Base, so check how matches are picked
    // before moving either.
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
    // The plan, the auth files and the routes all come from this one object, so they agree on
    // names such as composables and views.
    const SinglePageApp app{.folder = u"vue"_s,
                            .ending = u"vue"_s,
                            .hooks = u"composables"_s,
                            .pages = u"views"_s,
                            .page = u"View"_s,
                            .schemaTemplate = u"shared/forms/entitySchema.ts"_s};
    // The form schema for bound inputs accepts an empty string beside numbers and null, because
    // `v-model.number` yields an empty string for a cleared field. Type checks use vue-tsc, since
    // plain tsc can't check .vue files. Its second pattern looks ahead for "error TS" and then for
    // ".vue", so a line matches when it has both, in either order.
    return {
        .framework = WebFramework::vue,
        .name = u"Vue"_s,
        .folder = app.folder,
        .plan = plan(app),
        .authFiles = app.authFiles(),
        .routes = SinglePageApp::generalRoutes() + routes() + app.entityAndAuthRoutes(),
        .fieldTables = {display(), inputs(), controls(), schemaModule("z.array(z.coerce.number()).default([])"),
                        boundInputs("z.number().or(z.literal('')).nullable()"), references()},
        .encodesPages = true,
        .guidance = guidance() + apiGuidance(),
        .fenceTags = {u"vue"_s, u"typescript"_s},
        .requiredWords = {{u".vue"_s,
                           QRegularExpression(uR"(<script|<template|defineProps|defineEmits|ref\(|reactive\()"_s)},
                          typeScriptWords()},
        .checkSteps = {{u"vue-tsc Check"_s,
                        u"vue-tsc check"_s,
                        {u"npx"_s, u"vue-tsc"_s, u"--noEmit"_s},
                        {typeErrors(), R"(^(?=.*error TS).*\.vue)"}},
                       viteBuild({R"(\[@?vue/|Failed to resolve component|Unknown custom element)"})},
    };
}
