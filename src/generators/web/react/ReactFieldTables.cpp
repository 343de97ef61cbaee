#include "generators/web/react/ReactFieldTables.h"

#include "generators/web/SharedTables.h"

using enum FieldType::Kind;
using Cell = WebFieldTable::Cell;

namespace {
/// The form page's rules, which turn the text in its inputs into the values to send. Empty text becomes null.
WebFieldTable formRules()
{
    const Cell numeric = {"z.string().min(1, '<%label%> is required').pipe(z.coerce.number())",
                          "z.string().transform((text) => (text === '' ? null : Number(text)))"};
    const Cell text = {R"(z.string().regex(/\S/, '<%label%> is required'))",
                       "z.string().transform((text) => text || null)"};
    return {{"rule"},
            {{number, {numeric}},
             {entity,
              {{"z.array(z.number()).min(1, '<%label%> is required').transform(([id]) => id)",
                "z.array(z.number()).transform(([id]) => id ?? null)"}}},
             {entityList, {"z.array(z.number())"}},
             {boolean, {"z.boolean().default(false)"}},
             {date, {text}},
             {string,
              {Cell("z.string().email('Invalid email')",
                    "z.string().email().or(z.literal('')).transform((text) => text || null)")},
              "e ?mail"},
             {string, {text}}}};
}

/// The text in the form page's inputs for a stored record.
WebFieldTable filledInputs()
{
    return {{"filled"},
            {{number, {"String(item.<%name%> ?? '')"}},
             {date, {"toDay(item.<%name%>)"}},
             {boolean, {"Boolean(item.<%name%>)"}},
             {string, {"String(item.<%name%> ?? '')"}}}};
}

/// The rule in the schema file, and what the model is told about it.
WebFieldTable schemaRules()
{
    const Cell numeric = {"z.number()", "z.number().optional()"};
    return {{"schema", "zodType"},
            {{string, {{"z.string().min(1, '<%label%> is required')", "z.string().optional()"}, "z.string()"}},
             {number, {numeric, "z.number()"}},
             {boolean, {{"z.boolean()", "z.boolean().optional()"}, "z.boolean()"}},
             {date, {{"z.date()", "z.date().optional()"}, "z.date()"}},
             {entity, {numeric, "z.number()"}},
             {entityList, {{"z.array(z.number())", "z.array(z.number()).optional()"}, "z.array(z.number())"}}}};
}
} // namespace

QList<WebFieldTable> reactFieldTables()
{
    return {SharedTables::display(),
            SharedTables::inputs(),
            SharedTables::controls(),
            SharedTables::references(),
            formRules(),
            filledInputs(),
            schemaRules()};
}
