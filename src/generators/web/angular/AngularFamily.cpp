/*
 * Builds the description of an Angular website: the files to plan, the template or prompt that
 * belongs to each path, the code for each type of field, and the build that checks the result.
 * angularFamily() calls the helpers above it and packs what they return into one WebFamily,
 * without any shared state. The paths in plan() and authFiles() have to fit the patterns in
 * routes(), so renaming a file means changing both places. In the patterns, the group "file" fills
 * %1 in the target, and the group "entity" marks the part of the path that names an entity.
 */
#include "generators/web/angular/AngularFamily.h"

#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using namespace SharedTables;
using enum WebCondition;
using enum FieldType::Kind;
using Cell = WebFieldTable::Cell;

namespace {
// Groups without a condition apply to every design. The others name theirs as the second value:
// the not-found page is planned only for a website with neither a dashboard nor entities, which
// would otherwise have no page to show. Braces such as {module} and {lower} are placeholders, so
// one such line stands for a file per entity.
QList<WebPlanGroup> plan()
{
    return {
        {{u"angular.json"_s, u"package.json"_s, u"tsconfig.json"_s, u"tsconfig.app.json"_s, u"tailwind.config.js"_s,
          u"postcss.config.js"_s, u"proxy.conf.js"_s, u".gitignore"_s}},
        {{u"src/index.html"_s, u"src/main.ts"_s, u"src/styles.scss"_s, u"src/app/app.component.ts"_s,
          u"src/app/app.routes.ts"_s}},
        {{u"src/app/core/services/api.service.ts"_s, u"src/app/core/services/api.config.ts"_s,
          u"src/app/core/services/record-names.service.ts"_s, u"src/app/core/services/pages.ts"_s}},
        {{u"src/app/core/services/{module}.service.ts"_s}},
        {{u"src/app/shared/types/{lower}.interface.ts"_s}},
        {{u"src/app/shared/components/page-layout.component.ts"_s,
          u"src/app/shared/components/loading-spinner.component.ts"_s,
          u"src/app/shared/components/reference-input.component.ts"_s, u"src/app/shared/components/lists.ts"_s,
          u"src/app/shared/components/unsaved-form.ts"_s}},
        {{u"src/app/shared/components/not-found.component.ts"_s,
          u"src/app/shared/components/not-found.component.html"_s},
         withoutDashboardAndEntities},
        {{u"src/app/features/dashboard/dashboard.component.ts"_s}, withDashboard},
        {{u"src/app/features/{lower}/{lower}-list.component.ts"_s,
          u"src/app/features/{lower}/{lower}-detail.component.ts"_s,
          u"src/app/features/{lower}/{lower}-form.component.ts"_s}},
    };
}

// Lists six fixed files and adds a class and a template for each of four pages, which makes 14
// paths.
QStringList authFiles()
{
    QStringList paths = {
        u"src/app/core/models/auth.model.ts"_s,      u"src/app/core/services/auth.service.ts"_s,
        u"src/app/core/services/token.service.ts"_s, u"src/app/core/guards/auth.guard.ts"_s,
        u"src/app/core/guards/role.guard.ts"_s,      u"src/app/core/interceptors/auth.interceptor.ts"_s};
    for (const QString& page : {u"login"_s, u"forgot-password"_s, u"reset-password"_s, u"settings"_s}) {
        // The page fills %1 twice, as folder and as file name: "login" with "ts" gives
        // src/app/features/auth/pages/login/login.component.ts.
        for (const QString& suffix : {u"ts"_s, u"html"_s})
            paths << u"src/app/features/auth/pages/%1/%1.component.%2"_s.arg(page, suffix);
    }
    return paths;
}

QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>(package|angular|tsconfig(\.app)?)\.json|proxy\.conf\.js)$)", "angular/%1"},
        {R"(/(?<file>tailwind|postcss)\.config\.js$)", "shared/%1.config.js"},
        {R"(/styles\.scss$)", "shared/index.css"},
        {R"(/\.gitignore$)", "angular/dot-gitignore"},
        {R"(/services/pages\.ts$)", "shared/api/pages.ts"},
        {R"(/components/lists\.ts$)", "shared/lists.ts"},
        {R"(/components/unsaved-form\.ts$)", "shared/unsavedForm.ts"},
        {R"(/index\.html$)", "angular/src/index.html"},
        {R"(/(?<file>main|app\.(component|routes)|(api|record-names)\.service|api\.config|)"
         R"((page-layout|dashboard)\.component)\.ts$)",
         "angular/src/%1.ts"},
        {R"(/(?<file>button|card|input|reference-input|table|modal|loading-spinner)\.component\.ts$)",
         "angular/src/components/%1.component.ts"},
        {R"(/(?<file>(sidebar|header|not-found)\.component\.(ts|html))$)", "angular/src/components/%1"},
        {R"(/(?<file>bar|line|pie)-chart\.component\.ts$)", "angular/src/components/%1-chart.component.ts"},
        {R"(/(bar|line|pie)-chart\.component\.html$)", "angular/src/components/chart.component.html"},

        {R"(/auth\.model\.ts$)", "shared/types/auth.ts", withAuth},
        {R"(/(?<file>(auth|token)\.service|(auth|role)\.guard|auth\.interceptor)\.ts$)", "angular/src/auth/%1.ts",
         withAuth},
        {R"(/(?<file>((?<=pages/login/)login|(forgot|reset)-password|settings)\.component\.(ts|html))$)",
         "angular/src/auth/%1", withAuth},

        {R"(/(types|interfaces)/(.*/)?(?<entity>[^/.]+)(\.interface)?\.ts$)", "angular/src/entity/interface.ts"},
        {R"(/services/(.*/)?(?<entity>[^/]+?)(-records)?\.service\.ts$)", "angular/src/entity/service.ts"},
        {R"(/(?<entity>[^/]+)-(?<file>list|detail|form)\.component\.ts$)", "angular/src/entity/%1.component.ts"},
    };
}

// Pairs paths with prompts in the same way as routes() pairs them with templates. The row for
// api.service.ts has to precede the one for services, whose entity group would accept "api" as
// well. An order-list.component.ts leads to angular/prompts/list.txt.
QList<WebRoute> guidance()
{
    return {
        {R"(/((package|angular|tsconfig(\.app)?)\.json|(proxy\.conf|(tailwind|postcss)\.config)\.js|index\.html)"
         R"(|main\.ts|styles\.scss|\.gitignore)$)",
         "shared/prompts/from-template.txt"},
        {R"(/(types|interfaces)/(.*/)?(?<entity>[^/.]+)(\.interface)?\.ts$)", "shared/prompts/type.txt"},
        {R"(/services/(.*/)?api\.service\.ts$)", "angular/prompts/api.service.txt"},
        {R"(/services/(.*/)?(?<entity>[^/]+)\.service\.ts$)", "angular/prompts/service.txt"},
        {R"((?i)/app\.component\.ts$)", "angular/prompts/app.txt"},
        {R"((?<file>dashboard|page-layout|loading-spinner)[^/]*\.component\.ts$)", "angular/prompts/%1.txt"},
        {R"(/(?<entity>[^/]+)-(?<file>list|detail|form)\.component\.ts$)", "angular/prompts/%1.txt"},
        {R"(/app\.routes\.ts$)", "angular/prompts/routes.txt"},
    };
}

/// Expressions for Angular's templates that use a record `item`. Names have to be ASCII there, so fields
/// are looked up by string.
WebFieldTable pipes()
{
    const char* const plain = "item['<%name%>']";
    const char* const formatted = "names.numberText(item['<%name%>'])";
    // The extra 2 asks for two decimals, which only amounts of money get.
    const char* const withCents = "names.numberText(item['<%name%>'], 2)";
    const char* const day = "names.dayText(item['<%name%>'])";
    const char* const name = "names.textOf('<%target%>', item['<%name%>'])";
    // Only the table cell passes the 10; the detail page uses the plain call for the same list, so
    // a long list can be shortened in one place and complete in the other.
    const char* const firstNames = "names.textOf('<%target%>', item['<%name%>'], 10)";
    // Each row gives a cell's text and a detail page's text, in the order of the column names. The
    // rows for money and naming numbers stand above the general number row, which would fit those
    // fields, too.
    return {{"cell", "detail"},
            {money({withCents, withCents}),
             namingNumber({plain, plain}),
             {string, {plain, plain}},
             {number, {formatted, formatted}},
             {boolean, {"item['<%name%>'] ? '✓' : '✗'", "item['<%name%>'] ? 'Yes' : 'No'"}},
             {date, {day, day}},
             {entity, {name, name}},
             {entityList, {firstNames, name}}}};
}

/// A control's initial value with its validators, and the type of its value.
WebFieldTable formControls()
{
    // The first text is for required fields, the second for optional ones. A number starts as ''
    // rather than 0, so that an untouched required field stays invalid.
    const Cell blank = {"'', [Validators.required]", "''"};
    // The control starts with '', and Angular's number input reports null once it has been
    // emptied, so the type has to allow both.
    const char* const numeric = "number | '' | null";
    // The email row stands above the general string row, which would fit emails as well.
    // Validators.email accepts empty text, so an optional email may stay blank.
    // Validators.required accepts a lone space, which is why other required texts also need the
    // pattern /\S/. For a checkbox, required accepts false, as it rejects only missing or empty
    // values. A single reference is held as a list, where required rejects []; a list of
    // references has no validator and may stay empty.
    return {{"formControl", "inputType"},
            {{string, {{"'', [Validators.required, Validators.email]", "'', [Validators.email]"}, "string"}, "e ?mail"},
             {string, {{R"('', [Validators.required, Validators.pattern(/\S/)])", "''"}, "string"}},
             {number, {blank, numeric}},
             {boolean, {Cell("false, [Validators.required]", "false"), "boolean"}},
             {date, {blank, "string"}},
             {entity, {{"[], [Validators.required]", "[]"}, "number[]"}},
             {entityList, {"[]", "number[]"}}}};
}

// Runs the build through npm, which finds the project's own ng in node_modules, so none has to be
// installed globally. A number beside a pattern says how many of the following lines belong to the
// message: three after "Error occurs in the template", one after "SyntaxError:". The lookahead in
// the first pattern wants "Error:" and either NG or @angular on the same line, in whichever order.
WebCheckStep build()
{
    return {u"ng build"_s,
            u"ng build"_s,
            {u"npm"_s, u"run"_s, u"build"_s},
            {R"(error TS|\[ERROR\]|^(?=.*Error:).*(NG|@angular))",
             {"Error occurs in the template", 3},
             missingModules(),
             "NG[012]",
             {"SyntaxError:", 1},
             "is not a known element|is not a valid property|NullInjectorError|No provider for"}};
}
} // namespace

WebFamily angularFamily()
{
    // The taken names belong to fixed files in core/services: an entity's {module}.service.ts with
    // the module "api" would land on api.service.ts. A new fixed service there needs its name
    // added. The automatic fields and user links are listed in lower case, with and without
    // underscores. In the required words, the narrow endings .component.ts and .service.ts come
    // before the general TypeScript rule.
    return {
        .framework = WebFramework::angular,
        .name = u"Angular"_s,
        .folder = u"angular"_s,
        .plan = plan(),
        .authFiles = authFiles(),
        .routes = routes(),
        .fieldTables = {inputs(), controls(), boundInputs(""), references(), pipes(), formControls()},
        .takenNames = {u"api"_s, u"token"_s},
        .automaticFields = u"createdat updatedat deletedat created_at updated_at deleted_at"_s.split(u' '),
        .userLinks = u"authorid userid createdby ownerid author_id user_id created_by owner_id"_s.split(u' '),
        .guidance = guidance(),
        .fenceTags = {u"typescript"_s, u"angular"_s},
        .requiredWords = {{u".component.ts"_s, QRegularExpression(uR"(@Component|import \{ Component)"_s)},
                          {u".service.ts"_s, QRegularExpression(uR"(@Injectable|import \{ Injectable)"_s)},
                          typeScriptWords()},
        .checkSteps = {build()},
    };
}
