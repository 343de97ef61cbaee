/*
 * Describes a SvelteKit website: the planned files, the templates and prompts for their paths, the
 * tables for fields, and three checks. svelteFamily() joins the local lists with shared ones into
 * one WebFamily. The checks don't run in the frontend itself: inCopy() wraps each command in a
 * script that works in a copy below .svelte-kit and brings the results back after success. The
 * copy keeps its own .svelte-kit between runs, so the steps build on each other and their order
 * matters.
 */
#include "generators/web/svelte/SvelteFamily.h"

#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using namespace std::chrono_literals;
using enum WebCondition;

namespace {
// No slash stands between "routes" and {page}, so the placeholder has to bring its own: "/orders"
// gives src/routes/orders/+page.svelte. The start page is planned if there is a dashboard or at
// least something to list.
QList<WebPlanGroup> plan()
{
    return {
        {{u"package.json"_s, u"svelte.config.js"_s, u"vite.config.ts"_s, u"tsconfig.json"_s, u"tailwind.config.js"_s,
          u"postcss.config.js"_s, u".env"_s, u".gitignore"_s}},
        {{u"src/app.html"_s, u"src/app.css"_s, u"src/app.d.ts"_s, u"src/routes/+layout.svelte"_s}},
        {{u"src/routes/+page.svelte"_s}, withDashboardOrEntities},
        {{u"src/lib/api/client.ts"_s, u"src/lib/api/config.ts"_s, u"src/lib/api/names.ts"_s,
          u"src/lib/api/pages.ts"_s}},
        {{u"src/lib/api/{module}.ts"_s, u"src/lib/stores/{module}.ts"_s, u"src/lib/types/{Name}.ts"_s}},
        {{u"src/lib/components/ui/ReferenceInput.svelte"_s, u"src/lib/components/lists.ts"_s,
          u"src/lib/components/unsavedForm.ts"_s}},
        {{u"src/lib/components/{Name}Table.svelte"_s}},
        {{u"src/routes{page}/+page.svelte"_s, u"src/routes{page}/+page.server.ts"_s,
          u"src/routes{page}/RecordForm.svelte"_s, u"src/routes{page}/new/+page.svelte"_s,
          u"src/routes{page}/new/+page.server.ts"_s, u"src/routes{page}/[id]/+page.svelte"_s,
          u"src/routes{page}/[id]/+page.server.ts"_s, u"src/routes{page}/[id]/edit/+page.svelte"_s,
          u"src/routes{page}/[id]/edit/+page.server.ts"_s}},
    };
}

QStringList authFiles()
{
    // Each word fills %1 together with its folder, so "api/authApi" becomes
    // src/lib/api/authApi.ts.
    return paths(u"src/lib/%1.ts"_s, u"api/authApi types/auth stores/authStore"_s) +
           authComponents(u"src/lib/components/auth/%1.svelte"_s) +
           paths(u"src/routes/%1/+page.svelte"_s, u"login forgot-password reset-password settings"_s);
}

/// The first match wins. The fixed files come first, because the patterns for entities match them, too.
QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>package\.json|svelte\.config\.js|vite\.config\.ts|tsconfig\.json)$)", "svelte/%1"},
        {R"(/(?<file>tailwind|postcss)\.config\.js$)", "shared/%1.config.js"},
        {R"(/(?<file>app\.(html|d\.ts))$)", "svelte/src/%1"},
        {R"(/app\.css$)", "shared/index.css"},
        {R"(/\.env$)", "shared/dot-env"},
        {R"(/\.gitignore$)", "svelte/dot-gitignore"},
        {R"(/routes/(.*/)?(?<file>\+(layout|error)\.svelte)$)", "svelte/src/routes/%1"},
        {R"(/routes/\+page\.svelte$)", "svelte/src/routes/+page.svelte", withDashboard},
        {R"(/routes/\+page\.svelte$)", "svelte/src/routes/start.svelte", withDashboardOrEntities},
        {R"(/lib/api/(?<file>client|names|pages)\.ts$)", "shared/api/%1.ts"},
        {R"(/lib/components/lists\.ts$)", "shared/lists.ts"},
        {R"(/lib/components/unsavedForm\.ts$)", "shared/unsavedForm.ts"},
        {R"(/lib/api/config\.ts$)", "shared/config/api.ts"},

        {R"(/types/auth\.ts$)", "shared/types/auth.ts", withAuth},
        {R"(/(?<file>stores/authStore|api/authApi)\.ts$)", "svelte/src/lib/%1.ts", withAuth},
        {R"(/auth/(?<file>ProtectedRoute|RoleGuard|LoginForm|LogoutButton|UserManagement)\.svelte$)",
         "svelte/src/lib/components/auth/%1.svelte", withAuth},
        {R"(/(?<file>login|(forgot|reset)-password|settings)/\+page\.svelte$)", "svelte/src/routes/%1/+page.svelte",
         withAuth},

        {R"(/lib/api/(?<entity>[^/-]+)(-records)?\.ts$)", "shared/api/entityApi.ts"},
        {R"(/lib/stores/(?<entity>[^/-]+)(-records)?\.ts$)", "svelte/src/lib/stores/entity.ts"},
        {R"(/lib/types/(?<entity>[^/]+)\.ts$)", "shared/types/Entity.ts"},
        {R"(/lib/components/(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.svelte$)",
         "svelte/src/lib/components/Entity%1.svelte"},
        {R"(/lib/schemas/(?<entity>[^/]+?)(Schema)?\.ts$)", "shared/forms/entitySchema.ts"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?(?<file>|/new)/\+page\.svelte$)",
         "svelte/src/routes/entity%1/+page.svelte"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?/RecordForm\.svelte$)", "svelte/src/routes/entity/RecordForm.svelte"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?/\[id\]/\+page\.svelte$)", "svelte/src/routes/entity/id/+page.svelte"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?/\[id\]/edit/\+page\.svelte$)",
         "svelte/src/routes/entity/edit/+page.svelte"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?(/new)?/\+page\.server\.ts$)",
         "svelte/src/routes/entity/+page.server.ts"},
        {R"(/routes/(?<entity>[^/-]+)(-records)?/\[id\](/edit)?/\+page\.server\.ts$)",
         "svelte/src/routes/entity/id/+page.server.ts"},

        {R"(/components/(ui|shared|layout|charts)/)"
         R"((?<file>Button|Card|(Reference)?Input|Table|Modal|LoadingSpinner)\.svelte$)",
         "svelte/src/lib/components/ui/%1.svelte"},
        {R"(/components/(ui|shared|layout|charts)/(The)?(?<file>Sidebar|Header|PageLayout)\.svelte$)",
         "svelte/src/lib/components/layout/%1.svelte"},
        {R"(/components/(ui|shared|layout|charts)/(?<file>Bar|Line|Pie)Chart\.svelte$)",
         "svelte/src/lib/components/charts/%1Chart.svelte"},
    };
}

// Works like routes(), but for prompts. An entity is a single folder here, so
// /routes/orders/[id]/+page.svelte can't match the row for lists and reaches the one for details.
// Both /new and /[id]/edit pages end at the second-to-last row, which takes the prompt's name from
// the folder. The last row's lookahead accepts +layout files only outside of /routes/.
QList<WebRoute> guidance()
{
    return {
        {R"(/(package\.json|vite\.config\.ts|(svelte|tailwind|postcss)\.config\.js|tsconfig\.json|app\.(html|css))"
         R"(|\+layout\.svelte|\.env|\.gitignore)$)",
         "shared/prompts/from-template.txt"},
        {R"(/stores/queryClient\.ts$)", "svelte/prompts/queryClient.txt"},
        {R"(/stores/(?<entity>[^/]+)Store\.ts$)", "svelte/prompts/store.txt"},
        {R"(/components/ui/(?<file>Button|Input|Card|Table|Modal|LoadingSpinner)\.svelte$)", "shared/prompts/%1.txt"},
        {R"(/components/layout/(?<file>Sidebar|Header|PageLayout)\.svelte$)", "shared/prompts/%1.txt"},
        {R"(/components/(.*/)?(?<entity>[^/]+)(?<file>Table|Form)\.svelte$)", "shared/prompts/Entity%1.txt"},
        {R"(/routes/\+page\.svelte$)", "shared/prompts/Dashboard.txt"},
        {R"(/routes/(?<entity>[^/]+)/\+page\.svelte$)", "shared/prompts/EntityList.txt"},
        {R"(/routes/(?<entity>[^/]+)/\[id\]/\+page\.svelte$)", "shared/prompts/EntityDetail.txt"},
        {R"(/routes/(?<entity>[^/]+)/(\[id\]/)?(?<file>new|edit)/\+page\.svelte$)", "svelte/prompts/%1.txt"},
        {R"(^(?!.*/routes/).*/\+layout[^/]*$)", "svelte/prompts/layout.txt"},
    };
}

WebFieldTable placeholders()
{
    using enum FieldType::Kind;
    return {{"hint"},
            {{string, {"Enter <%words%>"}},
             {number, {"Enter <%words%>"}},
             {boolean, {""}},
             {date, {""}},
             {entity, {""}},
             {entityList, {""}}}};
}

/// Runs a command in a copy of the frontend, and returns the results to the original. There, SvelteKit would write to
/// .svelte-kit/generated, and a running development server would reload all open pages each time.
QStringList inCopy(const QString& command)
{
    // The copy lies in .svelte-kit, which is left out of the copying, so it never contains itself.
    // Clearing it spares its own .svelte-kit but removes the old link to node_modules, which ln
    // couldn't create again otherwise. The link's target is relative to the copy, hence the two
    // "..". After success, the old output is deleted first, because cp would merge into it and
    // leave stale files; "generated" stays behind. If the command fails, the original's earlier
    // results remain. Finally, sed shortens the paths, so that messages name the original files.
    const QString script = uR"(
        copy=.svelte-kit/check
        mkdir -p $copy && find $copy -mindepth 1 -maxdepth 1 ! -name .svelte-kit -exec rm -r {} + &&
        find . -mindepth 1 -maxdepth 1 ! -name node_modules ! -name .svelte-kit ! -name .git -exec cp -r -t $copy {} + &&
        ln -s ../../node_modules $copy && cd $copy && {
            %1 && rm -rf ../output && mkdir -p .svelte-kit &&
            find .svelte-kit -mindepth 1 -maxdepth 1 ! -name generated -exec cp -r -t .. {} +
        } 2>&1 | sed "s|/$copy/|/|g")"_s;
    // Without pipefail, the pipeline would return the status of sed and hide a failed command. The
    // command is inserted as shell text and split again by bash, so it has to be written the way a
    // shell expects it.
    return {u"bash"_s, u"-o"_s, u"pipefail"_s, u"-c"_s, script.arg(command)};
}

// The sync comes first because it writes the types and the base tsconfig that svelte-check relies
// on; they survive in the copy's .svelte-kit.
QList<WebCheckStep> checkSteps()
{
    WebCheckStep build = viteBuild({R"(\[svelte/|svelte:|Failed to resolve component)",
                                    R"(^(?=.*[Ee]rror).*\+((page|layout)\.svelte|server\.ts))"},
                                   60s);
    // Keeps the rest of the shared step and replaces only its command. Joining with spaces works
    // as long as no argument contains spaces or characters special to the shell.
    build.command = inCopy(build.command.join(u' '));
    return {
        {u"svelte-kit sync"_s, u"svelte-kit sync"_s, inCopy(u"npx svelte-kit sync"_s), {}, 60s},
        {u"svelte-check"_s,
         u"svelte-check"_s,
         inCopy(u"npx svelte-check --tsconfig ./tsconfig.json --threshold error"_s),
         {R"(\.(svelte|ts):\d+:\d+.*[Ee]rror|^(?=.*Error:).*\.(svelte|ts)|error TS|^Warning:.*\.svelte)",
          {R"(\.(svelte|ts):\d+:\d+$)", 1}}, // the position; the message is on the next line
         60s},
        build,
    };
}
} // namespace

// The taken names are those of the fixed files in src/lib/api, where an entity's {module}.ts would
// otherwise overwrite, say, client.ts. A new fixed file there needs its name added, and a route
// above the one for entities. In the schema module, z.coerce turns the text that a form submits
// into numbers, so "12" becomes 12; the second rule is for optional lists. A single match among
// the required words is enough for a .svelte file.
WebFamily svelteFamily()
{
    return {
        .framework = WebFramework::svelte,
        .name = u"Svelte"_s,
        .folder = u"svelte"_s,
        .plan = plan(),
        .authFiles = authFiles(),
        .routes = routes(),
        .fieldTables = {display(), inputs(), controls(), placeholders(),
                        schemaModule({"z.array(z.coerce.number())", "z.array(z.coerce.number()).optional()"}),
                        boundInputs("z.number().nullable()"), references()},
        .takenNames = {u"client"_s, u"config"_s, u"names"_s, u"pages"_s},
        .guidance = guidance() + apiGuidance(),
        .fenceTags = {u"svelte"_s, u"typescript"_s},
        .requiredWords = {{u".svelte"_s, QRegularExpression(uR"(<script|\{#if|\{#each|export let|\$:|<slot)"_s)},
                          typeScriptWords()},
        .installLimit = 120s,
        .checkSteps = checkSteps(),
    };
}
