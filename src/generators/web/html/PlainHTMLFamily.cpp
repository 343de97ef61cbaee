/*
 * Describes a website of plain ES modules: the planned files, the templates and prompts for their
 * paths, the form and table code for each type of field, and the check of the result.
 * plainHTMLFamily() gathers the helpers' lists into one WebFamily. Since there is no package
 * manager and no build, the usual check steps are empty and PlainHTMLValidation does the checking
 * instead. The planned paths and the patterns in routes() depend on each other and have to change
 * together.
 */
#include "generators/web/html/PlainHTMLFamily.h"

#include "generators/web/html/PlainHTMLValidation.h"
#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using enum WebCondition;
using enum FieldType::Kind;
using Cell = WebFieldTable::Cell;

namespace {
QList<WebPlanGroup> plan()
{
    return {
        {{u"index.html"_s, u"README.md"_s, u"serve.json"_s, u"serve.py"_s, u"css/styles.css"_s, u"js/app.js"_s,
          u"js/router.js"_s, u"js/config/api.js"_s, u"js/api/client.js"_s, u"js/api/names.js"_s, u"js/api/pages.js"_s}},
        {{u"js/api/{lower}Api.js"_s}},
        {{u"js/components/layout.js"_s, u"js/components/table.js"_s, u"js/components/form.js"_s,
          u"js/components/modal.js"_s, u"js/components/toast.js"_s}},
        {{u"js/pages/dashboard.js"_s}, withDashboard},
        {{u"js/pages/{lower}List.js"_s, u"js/pages/{lower}Detail.js"_s, u"js/pages/{lower}Form.js"_s}},
        {{u"js/pages/board.js"_s}, withBoard},
        {{u"js/utils/validation.js"_s, u"js/utils/formatters.js"_s, u"js/utils/unsavedForm.js"_s}},
    };
}

// Where "file" includes a folder, the template keeps it: /js/config/api.js leads to
// html/js/config/api.js. The entity group is greedy, so shoppingListForm.js splits into
// "shoppingList" and "Form" and gets entityForm.js, not the template for lists. The entity's API
// pattern requires the ending "Api", which keeps client.js, names.js, and pages.js apart from it.
QList<WebRoute> routes()
{
    return {
        {R"(/(?<file>index\.html|README\.md|serve\.(json|py))$)", "html/%1"},
        {R"(/styles\.css$)", "html/css/styles.css"},
        {R"(/(?<file>router|app|config/api|api/(client|names|pages)|utils/(validation|formatters))\.js$)",
         "html/js/%1.js"},
        {R"(/api/(.*/)?(?<entity>[^/]+)Api\.js$)", "html/js/api/entityApi.js"},
        {R"(/components/(.*/)?(?<file>layout|table|form|modal|toast|button|card|input|sidebar|header)\.js$)",
         "html/js/components/%1.js"},
        {R"(/components/(.*/)?(loading-)?spinner\.js$)", "html/js/components/spinner.js"},
        {R"(/components/(.*/)?page(L|-l)ayout\.js$)", "html/js/components/pageLayout.js"},
        {R"(/components/(.*/)?(?<file>bar|line|pie)(C|-c)hart\.js$)", "html/js/components/%1Chart.js"},
        {R"(/components/(.*/)?(404|not-found)\.html$)", "html/404.html"},
        {R"(/pages/dashboard\.js$)", "html/js/pages/dashboard.js"},
        {R"(/pages/board\.js$)", "html/js/pages/board.js", withBoard},
        {R"(/pages/(?<entity>[^/]+)(?<file>List|Detail|Form)\.js$)", "html/js/pages/entity%1.js"},

        {R"(/(?<file>authStore|protectedRoute)\.js$)", "html/js/auth/%1.js", withAuth},
        {R"(/unsavedForm\.js$)", "html/js/utils/unsavedForm.js"},
        {R"(/(?<file>login|(forgot|reset)-password|settings)\.html$)", "html/%1.html", withAuth},
    };
}

// The row for authApi.js has to stay first, because the next row accepts each name that ends in
// "Api.js" and would point to a template that doesn't exist. That row also takes table.js and the
// other planned components, so the component prompts further down serve paths with another ending
// or none, such as table.mjs.
QList<WebRoute> guidance()
{
    return {
        {R"(/auth/authApi\.js$)", "html/prompts/auth-api.txt"}, // the only file without a template
        {R"((/config/api|Api|List|Detail|/pages/.*Form)\.js$|/(index\.html|styles\.css|README\.md)$)"
         R"(|/(router|client|layout|table|form|modal|toast|validation|formatters|app)\.js$)",
         "shared/prompts/from-template.txt"},
        {R"(/css/|(?i)\.css$)", "html/prompts/css.txt"},
        {R"(/api/(?<entity>[^/]+?)(Api)?(\.\w+)?$)", "html/prompts/api.txt"},
        {R"(/components/(?<file>layout|table|form|modal|toast)(\.\w+)?$)", "html/prompts/%1.txt"},
        {R"(/pages/dashboard(\.\w+)?$)", "html/prompts/dashboard.txt"},
        {R"(/pages/(?<entity>[^/]+)(?<file>List|Detail|Form)(\.\w+)?$)", "html/prompts/entity%1.txt"},
        {R"(/utils/(?<file>validation|formatters)(\.\w+)?$)", "html/prompts/%1.txt"},
        {R"((?i)/app\.js$)", "html/prompts/app.txt"},
    };
}

/// `format` turns a value into text. `beforeLength` is `rules` with a trailing
/// comma, so that a length rule can follow.
WebFieldTable formFields()
{
    // The first text is for required fields, the second for optional ones.
    const Cell rules = {"required", ""};
    const Cell beforeLength = {"required, ", ""};
    const char* const name = "(value) => nameOf('<%target%>', value)";
    // In JavaScript, "row && 10" is 10 when a row is passed and undefined otherwise, so nameOf
    // gets its third argument only for tables.
    const char* const names = "(value, row) => nameOf('<%target%>', value, row && 10)"; // only tables pass the row
    // Each row follows the order of the four column names. Rows with a word pattern, such as "e
    // ?mail" for "email" and "e mail", stand above the general row of their kind, which would fit
    // the same fields. Only the string rows use beforeLength, as no length rule follows for the
    // other kinds. A required email gives "required, email, ", to which a length rule can be
    // appended directly.
    return {
        {"format", "type", "rules", "beforeLength"},
        {SharedTables::money({"formatMoney", "number", rules, ""}),
         SharedTables::namingNumber({"formatValue", "number", rules, ""}),
         {string, {"formatValue", "email", {"required, email", "email"}, {"required, email, ", "email, "}}, "e ?mail"},
         {string, {"formatValue", "tel", rules, beforeLength}, "phone"},
         {string, {"formatValue", "text", rules, beforeLength}},
         {number, {"formatNumber", "number", rules, ""}},
         {boolean, {"formatBoolean", "checkbox", rules, ""}},
         {date, {"formatDate", "date", rules, ""}},
         {entity, {name, "reference", rules, ""}},
         {entityList, {names, "references", rules, ""}}}};
}
} // namespace

// The patterns under requiredWords test whether a file's text looks like its language. For HTML,
// (?s) lets the dot cross line breaks, and the text needs a ">" besides one of the opening tags.
// For CSS, it needs both braces and a ":" or "@", so prose with a colon but no braces fails. No
// names are reserved for entities, because the ending "Api" already keeps an entity "client" in
// clientApi.js, away from client.js.
WebFamily plainHTMLFamily()
{
    return {
        .framework = WebFramework::plainHTML,
        .name = u"PlainHTML"_s,
        .folder = u"html"_s,
        .plan = plan(),
        .authFiles = {u"js/auth/authStore.js"_s, u"js/auth/authApi.js"_s, u"js/auth/protectedRoute.js"_s,
                      u"login.html"_s, u"forgot-password.html"_s, u"reset-password.html"_s, u"settings.html"_s},
        .routes = routes(),
        .fieldTables = {formFields(), SharedTables::controls()},
        .guidance = guidance(),
        .fenceTags = {u"javascript"_s, u"html"_s},
        .requiredWords = {{u".js"_s, QRegularExpression(u"function|const|let|var|export|import|class|=>"_s)},
                          {u".html"_s, QRegularExpression(uR"((?s)\A(?=.*>).*(<!DOCTYPE|<html|<div))"_s)},
                          {u".css"_s, QRegularExpression(uR"((?s)\A(?=.*\{)(?=.*\}).*[:@])"_s)}},
        .usesNpm = false,
        .checkSteps = {},
        .ownCheck = PlainHTMLValidation::runBuildValidation,
    };
}
