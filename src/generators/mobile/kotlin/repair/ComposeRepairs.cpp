#include "generators/mobile/kotlin/repair/ComposeRepairs.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/kotlin/repair/ComposeControls.h"
#include "generators/mobile/kotlin/repair/KotlinAssignments.h"
#include "generators/mobile/kotlin/repair/KotlinImports.h"
#include "generators/mobile/kotlin/repair/KotlinValues.h"
#include "generators/mobile/kotlin/repair/ScreenHead.h"
#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/ScreenHelpers.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// In a design with screens, the service comes from a template, so its methods are known.
bool hasKnownService(const ScannedCode&, const RepairContext& context)
{
    return !context.design.screens.isEmpty();
}

/// The service returns lists, which can't be collected.
QString fixCollectOnList(const ScannedCode& source, const RepairContext&)
{
    Edits edits;
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"((AppService\.getAll\w+\(\))\.(collect)\s*(\{)(?:\s*(\w+)\s*->)?)"_s))) {
        const qsizetype close = source.matchingBracket(match.capturedStart(3));
        if (close < 0)
            continue;
        const QString body = source.text().sliced(match.capturedEnd(), close - match.capturedEnd());
        const QRegularExpressionMatch assignment = pattern(uR"(\A\s*(\w+)\s*=\s*(\w+)\s*\z)"_s).match(body);
        if (assignment.captured(2) == (match.hasCaptured(4) ? match.captured(4) : u"it"_s))
            edits.replace(match.capturedStart(), close + 1,
                          u"%1 = %2"_s.arg(assignment.captured(1), match.captured(1)));
        else
            edits.replace(match.capturedStart(2), match.capturedEnd(2), u"let"_s);
    }
    return edits.appliedTo(source.text());
}

/// Dates are already text.
QString removeFormatDate(const ScannedCode& source, const RepairContext&)
{
    if (source.contains(pattern(uR"(\b(fun|val|import) [\w.?]*\bformatDate\b)"_s)))
        return source.text();
    Edits edits;
    for (const Call& call : Call::find(source, uR"((?<!\.)(?:AppService\.)?formatDate)"_s)) {
        if (call.arguments.size() == 1)
            edits.replace(call.start, call.close + 1, call.arguments.first().value);
    }
    for (const QRegularExpressionMatch& match : source.matches(pattern(uR"(\??\.formatDate\(\))"_s)))
        edits.replace(match.capturedStart(), match.capturedEnd(), {});
    return edits.appliedTo(source.text());
}

/// AppService.getAllDates() → listOf(LocalDate.now().toString()), unless the design has an entity Date.
RepairPass replaceInventedMethod(const QString& name, const QString& entity, const QString& value)
{
    return RepairPass::literal(u"Replaced an invented service method"_s, u"AppService.%1()"_s.arg(name), value)
        .onlyIf([=](const ScannedCode& code, const RepairContext& context) {
            return hasKnownService(code, context) && !namesOf(context.design.entities).contains(entity);
        });
}

/// A DatePicker uses midnight in UTC, which is still the day before in America.
RepairPass fixPickedDay(const QString& before, const QString& after)
{
    return RepairPass::pattern(u"Fixed the day of a DatePicker"_s, before, after)
        .onlyIf([](const ScannedCode& code, const RepairContext&) {
            return code.contains(pattern(uR"(\bDatePickerState\(|\brememberDatePickerState\()"_s));
        });
}

QString fixTypography(const ScannedCode& source, const RepairContext&)
{
    static const QHash<QString, QString> styles = {
        {u"caption"_s, u"labelSmall"_s},  {u"subtitle1"_s, u"titleMedium"_s}, {u"subtitle2"_s, u"titleSmall"_s},
        {u"body1"_s, u"bodyLarge"_s},     {u"body2"_s, u"bodyMedium"_s},      {u"button"_s, u"labelLarge"_s},
        {u"overline"_s, u"labelSmall"_s}, {u"h1"_s, u"displayLarge"_s},       {u"h2"_s, u"displayMedium"_s},
        {u"h3"_s, u"displaySmall"_s},     {u"h4"_s, u"headlineMedium"_s},     {u"h5"_s, u"headlineSmall"_s},
        {u"h6"_s, u"titleLarge"_s}};
    return source.replaced(pattern(uR"(\.typography\.\K\w+)"_s), [](const QRegularExpressionMatch& match) {
        return styles.value(match.captured(), match.captured());
    });
}

/// The service returns lists, which a variable or parameter declared as an array can't hold.
QString fixArrays(const ScannedCode& source, const RepairContext&)
{
    static const QHash<QString, QString> lists = {{u"Array"_s, u"List"_s},
                                                  {u"emptyArray"_s, u"emptyList"_s},
                                                  {u"arrayOf"_s, u"listOf"_s},
                                                  {u"toTypedArray"_s, u"toList"_s}};
    const bool declaresArray = source.contains(pattern(uR"(\b(?:(?:Array|arrayOf)<|emptyArray|toTypedArray))"_s));
    // board[0] = "X", listOf(*words)
    const bool needsArray = source.contains(pattern(uR"(\]\s*(?:[-+*/%]?=(?!=)|\+\+|--)|[(,=]\s*\*)"_s));
    if (!declaresArray || needsArray)
        return source.text();
    return source.replaced(pattern(uR"(\b(?:Array|emptyArray|arrayOf|toTypedArray)(?=[<(]))"_s),
                           [](const QRegularExpressionMatch& match) { return lists[match.captured()]; });
}
} // namespace

const QList<RepairPass>& composeRepairs()
{
    static const QList<RepairPass> passes = {
        // package org.acme.shelf → package org.acme.shelf.screens
        {u"Fixed package"_s, ScreenHead::fixPackage},
        // fun HomeScreen() → fun HomeScreen(onNavigate: (String) -> Unit = {})
        {u"Added the parameters that the navigation passes"_s, ScreenHead::addParameters},
        // fun EmptyState() → private fun EmptyState()
        {u"Made a screen's helpers private"_s, ScreenHelpers::makePrivate},
        // enum class Filter → enum class HomeScreenFilter
        {u"Renamed a screen's types after the screen"_s, ScreenHelpers::nameAfterScreen},
        // AppService.getAllExpenses().collect { all -> expenses = all } → expenses = AppService.getAllExpenses()
        RepairPass{u"Fixed collected list"_s, fixCollectOnList}.onlyIf(hasKnownService),
        // val name by remember { … }; name = it → var name by remember { … }; name = it
        {u"Fixed assigned val"_s, fixValReassignment},
        // Text(item.description) → Text(item.description ?: "")
        {u"Fixed optional text"_s, KotlinValues::fixNullableReceivers},
        // filter { it.description?.contains(input) } → filter { it.description?.contains(input) == true }
        {u"Fixed optional condition"_s, KotlinValues::fixNullableBooleans},
        // TextField(value = input, onValueChange = {}, onClick = {}) → TextField(value = input, onValueChange = {})
        {u"Fixed click on a text field"_s, ComposeControls::fixTextFieldIssues},
        // Checkbox(checked = true, label = { Text(input) }) → Row { Checkbox(checked = true) Spacer(…) Text(input) }
        {u"Fixed a control's label"_s, ComposeControls::fixControlLabels},
        // formatDate(item.date) → item.date
        RepairPass{u"Fixed formatDate"_s, removeFormatDate}.onlyIf(hasKnownService),
        replaceInventedMethod(u"getAllDates"_s, u"Date"_s, u"listOf(LocalDate.now().toString())"_s),
        replaceInventedMethod(u"getCategories"_s, {}, uR"(listOf("Category"))"_s),
        // Card(elevation = 4.dp) → Card(elevation = CardDefaults.cardElevation(defaultElevation = 4.dp))
        {u"Fixed elevation and padding"_s, ComposeControls::fixLayoutArguments},
        // MaterialTheme.typography.h6 → MaterialTheme.typography.titleLarge
        {u"Fixed typography"_s, fixTypography},
        // mutableStateOf<Array<Expense>>(emptyArray()) → mutableStateOf<List<Expense>>(emptyList())
        {u"Replaced arrays by lists"_s, fixArrays},
        // Modifier.align(Alignment.Center) → Modifier.align(Alignment.CenterHorizontally)
        {u"Fixed a column's alignment"_s, ComposeControls::fixColumnAlignment},
        // item.date.plusWeeks(1) → LocalDate.parse(item.date).plusWeeks(1).toString()
        {u"Fixed date arithmetic"_s, KotlinValues::fixDateArithmetic},
        // Instant.ofEpochMilli(millis).atZone(ZoneId.systemDefault()) →
        // Instant.ofEpochMilli(millis).atZone(ZoneOffset.UTC)
        fixPickedDay(uR"((ofEpochMilli\([\w.!]+\)\s*\.atZone\()ZoneId\.systemDefault\(\))"_s, u"$1ZoneOffset.UTC"_s),
        // day.atStartOfDay(ZoneId.systemDefault()).toInstant() → day.atStartOfDay(ZoneOffset.UTC).toInstant()
        fixPickedDay(uR"((\.atStartOfDay\()ZoneId\.systemDefault\(\)(?=\)\s*\.toInstant\(\)\s*\.toEpochMilli))"_s,
                     u"$1ZoneOffset.UTC"_s),
        // LocalDate.MIN → import java.time.LocalDate; LocalDate.MIN
        // Has to come last, because the other passes add names.
        {u"Fixed imports"_s, fixMissingImports},
    };
    return passes;
}
