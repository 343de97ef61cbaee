/*
 * Supplies the parts that several web frameworks put into their own configuration: file paths,
 * routes to prompts, tables of code snippets, and patterns for build errors. A field table lists
 * rows by field kind, partly narrowed by words in the field's name, and `cellsOf` takes the first
 * row that fits. Therefore rows with words come before the general row of the same kind. The
 * snippets keep placeholders such as `<%name%>`, which `cellsOf` replaces for each field. No
 * function here keeps state, so they can be called in any order.
 */
#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using enum FieldType::Kind;
using Cell = WebFieldTable::Cell;

namespace {
// An empty input contains '' instead of undefined. `optional()` doesn't cover that and `email()`
// rejects it, so the literal lets people leave the field blank.
const char* const optionalEmail = "z.string().email().optional().or(z.literal(''))";
} // namespace

// For example, "src/%1.ts" with "Login Settings" gives src/Login.ts and src/Settings.ts. Use
// exactly one space between names, because a second one would add a path with an empty name.
QStringList SharedTables::paths(const QString& pattern, const QString& names)
{
    QStringList paths;
    for (const QString& name : names.split(u' '))
        paths << pattern.arg(name);
    return paths;
}

QStringList SharedTables::authComponents(const QString& pattern)
{
    return paths(pattern, u"ProtectedRoute RoleGuard LoginForm LogoutButton UserManagement"_s);
}

QList<WebRoute> SharedTables::apiGuidance()
{
    // `[^/]+` keeps the group `entity` within one file name: /types/Book.ts gives "Book".
    return {
        {R"(/types/(?<entity>[^/]+)\.ts$)", "shared/prompts/type.txt"},
        {R"(/api/client\.ts$)", "shared/prompts/client.txt"},
        {R"(/api/(?<entity>[^/]+)Api\.ts$)", "shared/prompts/api.txt"},
    };
}

// The words may occur anywhere in the field's name, so "zip code" and "phone number" fit too. Put
// this row before the general row for numbers, which would otherwise take these fields.
WebFieldTable::Row SharedTables::namingNumber(const QList<Cell>& cells)
{
    return {number, cells, "year|code|number|phone|zip"};
}

// The short words need `\b` on both sides, otherwise "rent" would be found in "current". Stems
// such as "preis" and "kosten" have no boundaries and are also found inside compound words.
// "amount" has to end the name or be followed by a word such as "paid", so "amount kg" isn't
// money.
WebFieldTable::Row SharedTables::money(const QList<Cell>& cells)
{
    // If an amount isn't money, it ends with its unit: amountKg.
    return {number, cells,
            R"(price|\b(costs?|fees?|rent|salary|wages?|budget|deposit|euros?|eur|dollars?|usd|gbp|chf)\b|)"
            R"(amount( (paid|due|owed|spent))?$|(hourly|daily|monthly) rate|preis|kosten|betrag|gebühr|miete)"};
}

WebFieldTable SharedTables::display()
{
    // Shows 5 as 5.00, with the separators of the browser's language. A missing value becomes '-'.
    const char* const withCents = "item.<%name%>?.toLocaleString(undefined, { minimumFractionDigits: 2 }) ?? '-'";
    // No language puts a separator into a year.
    const char* const localNumber =
        "item.<%name%>?.toLocaleString(undefined, { useGrouping: item.<%name%> >= 10000 }) ?? '-'";
    const char* const day = "item.<%name%> ? new Date(item.<%name%>).toLocaleDateString() : '-'";
    const char* const id = "String(item.<%name%> ?? '-')";
    const char* const asText = "String(item.<%name%> ?? '')";
    // All three rows for numbers must stay in this order. Money and naming numbers are picked out
    // by their words, and the last row takes the rest. References have no row here because
    // `references` supplies the same columns for them.
    return {{"cell", "detail", "formValue"},
            {money({withCents, withCents, asText}),
             namingNumber({id, id, asText}),
             {number, {localNumber, localNumber, asText}},
             {date, {day, day, "toDay(item.<%name%>)"}},
             {boolean, {"item.<%name%> ? '✓' : '✗'", "item.<%name%> ? 'Yes' : 'No'", "Boolean(item.<%name%>)"}},
             {string, {"item.<%name%> ?? '-'", "item.<%name%> ?? '-'", "item.<%name%> ?? ''"}}}};
}

WebFieldTable SharedTables::inputs()
{
    const char* const enter = "Enter <%words%>";
    // `parseFloat('')` would be NaN, so an emptied number becomes null, and so does an emptied
    // date. `step="any"` allows fractions, which browsers reject by default. The email and phone
    // rows have to precede the plain text row. "e ?mail" fits a name whether or not it was split
    // into "e mail".
    return {{"input", "placeholder", "changed"},
            {{number, {R"(type="number" step="any")", enter, "target.value === '' ? null : parseFloat(target.value)"}},
             {date, {R"(type="date" min="0100-01-01")", "", "target.value || null"}},
             {boolean, {R"(type="checkbox")", "", "target.checked"}},
             {string, {R"(type="email")", enter, "target.value"}, "e ?mail"},
             {string, {R"(type="tel")", enter, "target.value"}, "phone"},
             {string, {R"(type="text")", enter, "target.value"}}}};
}

WebFieldTable SharedTables::controls()
{
    // No row has words, so the kind alone decides.
    return {{"control"},
            {{string, {"text"}},
             {number, {"number"}},
             {boolean, {"checkbox"}},
             {date, {"date"}},
             {entity, {"select"}},
             {entityList, {"multiselect"}}}};
}

// `listRule` is the rule for lists of references, which the caller chooses.
WebFieldTable SharedTables::schemaModule(Cell listRule)
{
    const Cell text = {"z.string().min(1, '<%label%> is required')", "z.string().optional()"};
    const Cell url = {"z.string().url('Invalid URL')", "z.string().url().optional().or(z.literal(''))"};
    // Coercion turns the text of an input into a number before the check: '12' becomes 12.
    // References use this rule too, because their value is the number of a record.
    const Cell numeric = {"z.coerce.number()", "z.coerce.number().optional()"};
    const Cell money = {"z.coerce.number().min(0, '<%label%> must be positive')",
                        "z.coerce.number().min(0).optional()"};
    const Cell count = {"z.coerce.number().int().min(0, '<%label%> must be a positive integer')",
                        "z.coerce.number().int().min(0).optional()"};
    // Rows with words come first within each kind. A number called "item count" gets the rule for
    // whole numbers, whereas "weight" falls through to `numeric`.
    return {{"schema"},
            {{string, {Cell("z.string().email('Invalid email address')", optionalEmail)}, "e ?mail"},
             {string, {url}, "url"},
             {string, {url}, "web ?site"},
             {string, {text}},
             {number, {money}, "price"},
             {number, {money}, "amount"},
             {number, {money}, "cost"},
             {number, {count}, "quantity"},
             {number, {count}, "count"},
             {number, {numeric}},
             {boolean, {"z.boolean().default(false)"}},
             {date, {text}},
             {entity, {numeric}},
             {entityList, {listRule}}}};
}

WebFieldTable SharedTables::boundInputs(const char* optionalNumberRule)
{
    // `/\S/` demands a character that isn't white space, so a single blank doesn't count as filled
    // in. `min(1)` would accept it.
    const Cell text = {R"(z.string().regex(/\S/, '<%label%> is required'))", "z.string().optional()"};
    const char* const textOrNull = "inputs.<%inputName%> || null";
    // Numbers are tested with `typeof`, because `|| null` would turn a valid 0 into null. For text
    // and dates `|| null` is right, as their empty value is ''.
    return {{"rule", "filled", "sent"},
            {{string,
              {{"z.string().email('Invalid email')", optionalEmail}, "String(item.<%name%> ?? '')", textOrNull},
              "e ?mail"},
             {string, {text, "String(item.<%name%> ?? '')", textOrNull}},
             {date, {text, "toDay(item.<%name%>)", textOrNull}},
             {boolean, {"z.boolean().default(false)", "Boolean(item.<%name%>)", "inputs.<%inputName%>"}},
             {number,
              {{"z.number({ invalid_type_error: '<%label%> is required' })", optionalNumberRule},
               "item.<%name%> ?? null",
               "typeof inputs.<%inputName%> === 'number' ? inputs.<%inputName%> : null"}}}};
}

WebFieldTable SharedTables::references()
{
    const char* const name = "nameOf(names?.<%name%>, item.<%name%>)";
    const char* const firstNames = "nameOf(names?.<%name%>, item.<%name%>, 10)";
    const char* const ids = "idsOf(item.<%name%>)";
    // An empty selection is an empty array, which is a valid array. Only `min(1)` makes a required
    // reference fail if nothing is chosen.
    const Cell needed = {"z.array(z.number()).min(1, '<%label%> is required')", "z.array(z.number())"};
    // A single reference also lives in a list while it's edited. `sent` and `chosen` take its
    // first ID, so [7] becomes 7 and [] becomes null. A list of references is passed on whole and
    // may be empty.
    return {{"cell", "detail", "formValue", "filled", "rule", "sent", "chosen"},
            {{entity, {name, name, ids, ids, needed, "inputs.<%inputName%>[0] ?? null", "ids[0] ?? null"}},
             {entityList, {firstNames, name, ids, ids, "z.array(z.number())", "inputs.<%inputName%>", "ids"}}}};
}

std::pair<QString, QRegularExpression> SharedTables::typeScriptWords()
{
    // One of these words anywhere in the text is enough for a match, even as part of a longer
    // word.
    return {u".ts"_s, QRegularExpression(u"import|export|interface|type|const|function|class"_s)};
}

WebErrorLine SharedTables::typeErrors()
{
    // The first alternative matches "(12,5): error TS2304", the second ":12:5 - error TS2304".
    return R"((\(\d+,\d+\):|:\d+:\d+\s*-)\s*error\s+TS\d+)";
}

WebErrorLine SharedTables::missingModules()
{
    return "Cannot find module|Module not found|does not export|is not exported|No matching export|no exported member";
}

WebCheckStep SharedTables::viteBuild(const QList<WebErrorLine>& furtherErrors,
                                     std::optional<std::chrono::seconds> limit)
{
    const QList<WebErrorLine> errors = {R"(error TS|^error:|\[ERROR\])", missingModules(), {"SyntaxError:", 1}};
    // The caller's patterns are appended after the shared ones. For a web app without a backend,
    // `WebAppCoordinator::check` replaces the limit given here.
    return {u"Vite Build"_s, u"vite build"_s, {u"npm"_s, u"run"_s, u"build"_s}, errors + furtherErrors, limit};
}
