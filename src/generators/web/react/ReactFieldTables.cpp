#include "generators/web/react/ReactFieldTables.h"

using enum FieldType::Kind;
using Cell = WebFieldTable::Cell;

namespace {
/// Expressions over a record `item`. A reference arrives as its id, whatever the interface calls it.
WebFieldTable display()
{
    const char* const localNumber = "item.<%name%>?.toLocaleString() ?? '-'";
    const char* const day = "item.<%name%> ? new Date(item.<%name%>).toLocaleDateString() : '-'";
    const char* const id = "String(item.<%name%> ?? '-')";
    const char* const ids = "item.<%name%>?.join(', ') || '-'";
    const char* const asText = "String(item.<%name%> ?? '')";
    const char* const idsAsText = "item.<%name%>?.join(', ') ?? ''";
    return {{"cell", "detail", "raw", "formValue"},
            {{number, {localNumber, localNumber, asText, asText}},
             {date, {day, day, asText, "item.<%name%>?.slice(0, 10) ?? ''"}},
             {boolean, {"item.<%name%> ? '✓' : '✗'", "item.<%name%> ? 'Yes' : 'No'", asText, "Boolean(item.<%name%>)"}},
             {string, {"item.<%name%> ?? '-'", "item.<%name%> ?? '-'", asText, "item.<%name%> ?? ''"}},
             {entity, {id, id, asText, asText}},
             {entityList, {ids, ids, idsAsText, idsAsText}}}};
}

/// The attributes of an input, and what the form component makes of its `target`.
WebFieldTable inputs()
{
    const char* const enter = "Enter <%name%>";
    const char* const parsed = "target.value === '' ? null : parseFloat(target.value)";
    return {{"input", "placeholder", "changed"},
            {{number, {R"(type="number" step="any")", enter, parsed}},
             {date, {R"(type="date")", "", "target.value || null"}},
             {boolean, {R"(type="checkbox")", "", "target.checked"}},
             {string, {R"(type="email")", enter, "target.value"}, "email"},
             {string, {R"(type="tel")", enter, "target.value"}, "phone"},
             {string, {R"(type="text")", enter, "target.value"}},
             {entity, {R"(type="number")", "Enter <%name%> ID", parsed}},
             {entityList,
              {R"(type="text")", "Enter <%name%> ID List", R"((target.value.match(/\d+/g) ?? []).map(Number))"}}}};
}

/// The form page's rules, which turn the texts of its inputs into the values that are sent: a blank one into null.
WebFieldTable formRules()
{
    const Cell numeric = {"z.string().min(1, '<%name%> is required').pipe(z.coerce.number())",
                          "z.string().transform((text) => (text === '' ? null : Number(text)))"};
    const Cell text = {"z.string().min(1, '<%name%> is required')", "z.string().transform((text) => text || null)"};
    return {{"rule"},
            {{number, {numeric}},
             {entity, {numeric}},
             {entityList,
              {R"(z.string().regex(/^[\d\s,]*$/, 'Enter IDs like 1, 2, 3'))"
               R"(.transform((text) => (text.match(/\d+/g) ?? []).map(Number)))"}},
             {boolean, {"z.boolean().default(false)"}},
             {date, {text}},
             {string,
              {Cell("z.string().email('Invalid email')",
                    "z.string().email().or(z.literal('')).transform((text) => text || null)")},
              "email"},
             {string, {text}}}};
}

/// The rule of the schema file, and what the model is told of a field.
WebFieldTable schemaAndGuidance()
{
    const Cell numeric = {"z.number()", "z.number().optional()"};
    return {{"schema", "zodType", "control"},
            {{string, {{"z.string().min(1, '<%label%> is required')", "z.string().optional()"}, "z.string()", "text"}},
             {number, {numeric, "z.number()", "number"}},
             {boolean, {{"z.boolean()", "z.boolean().optional()"}, "z.boolean()", "checkbox"}},
             {date, {{"z.date()", "z.date().optional()"}, "z.date()", "date"}},
             {entity, {numeric, "z.number()", "select"}},
             {entityList,
              {{"z.array(z.number())", "z.array(z.number()).optional()"}, "z.array(z.number())", "multiselect"}}}};
}
} // namespace

QList<WebFieldTable> reactFieldTables()
{
    return {display(), inputs(), formRules(), schemaAndGuidance()};
}
