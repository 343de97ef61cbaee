#include "generators/web/SharedTables.h"

using namespace Qt::StringLiterals;
using enum FieldType::Kind;

WebFieldTable SharedTables::display()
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

WebFieldTable SharedTables::inputs()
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

WebFieldTable SharedTables::controls()
{
    return {{"control"},
            {{string, {"text"}},
             {number, {"number"}},
             {boolean, {"checkbox"}},
             {date, {"date"}},
             {entity, {"select"}},
             {entityList, {"multiselect"}}}};
}

std::pair<QString, QRegularExpression> SharedTables::typeScriptWords()
{
    return {u".ts"_s, QRegularExpression(u"import|export|interface|type|const|function|class"_s)};
}

WebErrorLine SharedTables::typeErrors()
{
    return R"((\(\d+,\d+\):|:\d+:\d+\s*-)\s*error\s+TS\d+)";
}

WebCheckStep SharedTables::viteBuild(const QList<WebErrorLine>& furtherErrors,
                                     std::optional<std::chrono::seconds> limit)
{
    const QList<WebErrorLine> errors = {
        R"(error TS|^error:|\[ERROR\])",
        "Cannot find module|Module not found|does not export|is not exported|No matching export|no exported member",
        {"SyntaxError:", 1}};
    return {u"Vite Build"_s, u"vite build"_s, {u"npm"_s, u"run"_s, u"build"_s}, errors + furtherErrors, limit};
}
