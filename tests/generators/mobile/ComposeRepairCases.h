/*
 * Holds Kotlin snippets for Jetpack Compose with typical mistakes, and the text that the repairs
 * should make of them. A snippet is only the body of a function: screen puts it into a complete
 * file with the imports, the parameter `item` of the type Expense and the text `input`, which the
 * snippets use. The fields of Expense come from entities, so the snippets, the signature in screen
 * and the entity have to fit together. As the results are also compiled, an expected text must be
 * valid Kotlin and not just look right.
 */
#pragma once

#include "RepairCases.h"

/// Statements in a screen before and after the repairs. One suite compares the texts, and another compiles them.
namespace ComposeRepairCases {
// The snippets depend on these types. The description isn't required, so it can be null in Kotlin,
// and several cases turn `item.description.` into a call that allows null. The date is handled as
// text in the snippets, so calculating with it needs a conversion first.
inline const char* const entities = R"([{"name": "Expense", "fields": [
    {"name": "title", "type": "string"}, {"name": "category", "type": "string"}, {"name": "amount", "type": "number"},
    {"name": "description", "type": "string", "required": false}, {"name": "date", "type": "date"}]}])";

// The number becomes part of the function's name. Snippets that are compiled together need
// different numbers, because a Kotlin package can't have two functions with the same name and
// parameters.
inline std::string screen(const std::string& body, int number = 0)
{
    // The raw string ends with "fun Case", and its closing parenthesis belongs to the C++ literal.
    // The parenthesis that opens the Kotlin parameters comes after the number.
    return R"(package org.acme.shelf.screens
import androidx.compose.foundation.layout.*
import androidx.compose.foundation.lazy.*
import androidx.compose.material.icons.*
import androidx.compose.material.icons.filled.*
import androidx.compose.material3.*
import androidx.compose.runtime.*
import androidx.compose.ui.*
import androidx.compose.ui.unit.*
import java.time.*
import org.acme.shelf.*
import org.acme.shelf.models.*
fun Case)" +
           std::to_string(number) + "(item: Expense, input: String) {\n" + body + "\n}";
}

// Ends with a line break, so that a statement can follow directly. It is a std::string because +
// can't join two literals, and it has to be defined before the cases that use it.
inline const std::string list = "var expenseList by remember { mutableStateOf<List<Expense>>(emptyList()) }\n";

// A case with one text is valid code that resembles a mistake, such as Alignment.Center in a Box,
// which would be wrong directly in a Column. Repairs must keep the meaning:
// `!item.description.contains(input, true)` becomes `?.contains(input, true) != true`, so a
// missing description counts as not containing the input. Dates that are texts are parsed, changed
// and turned into text again, and `drop(10)` keeps what follows the day: "2024-12-12T10:30:00"
// plus one week and two days gives "2024-12-21T10:30:00". Before isBefore, the result stays a
// LocalDate.
inline const RepairCase all[] = {
    {list + "AppService.getAllExpenses().collect { all ->\n expenseList = all\n}",
     list + "expenseList = AppService.getAllExpenses()"},
    {list + "AppService.getAllExpenses().collect { expenseList = it; println() }",
     list + "AppService.getAllExpenses().let { expenseList = it; println() }"},
    {"class Form {\n var amount by mutableStateOf(\"\")\n var description by mutableStateOf(\"\")\n"
     " var date by mutableStateOf(LocalDate.now())\n}\nval form = Form()\nif (form.description.isEmpty()) "
     "Text(form.description)\n"
     "form.date = form.date.plusDays(1)\nExpense(amount = form.amount.toDoubleOrNull() ?: 0.0)"},
    {"val name by remember { mutableStateOf(\"\") }\nTextField(value = name, onValueChange = { name = it })",
     "var name by remember { mutableStateOf(\"\") }\nTextField(value = name, onValueChange = { name = it })"},
    {"var kept = input\nrun { val kept = input.also { kept = it } }"},
    {"val title = input\nval all = mutableListOf(1)\nall += 2\nExpense(\n title = title\n)"},
    {"if (item.title.contains(input) || !item.description.contains(input, true)) Text(item.description)",
     "if (item.title.contains(input) || item.description?.contains(input, true) != true) Text(item.description ?: "
     "\"\")"},
    {"if (item.description.isNotEmpty() && item.description.lowercase().contains(input)) Text(item.title)",
     "if (!item.description.isNullOrEmpty() && item.description.orEmpty().lowercase().contains(input)) "
     "Text(item.title)"},
    {"if (!item.description.isNullOrBlank() && item.description.contains(input)) Text(item.description)"},
    {"listOf(item).filter { it.description?.contains(input) }",
     "listOf(item).filter { it.description?.contains(input) == true }"},
    {"TextField(value = input, onValueChange = {}, onClick = {\n println()\n})\nButton(\nonClick = {}\n) {}",
     "TextField(value = input, onValueChange = {})\nButton(\nonClick = {}\n) {}"},
    {"Checkbox(checked = true, label = { Text(input) }, onCheckedChange = {})",
     "Row(verticalAlignment = Alignment.CenterVertically) {\n    Checkbox(checked = true, onCheckedChange = {})\n"
     "    Spacer(modifier = Modifier.width(8.dp))\n    Text(input)\n}"},
    {"Switch(\n    checked = true, onCheckedChange = {}\n) {\n    Text(\"On\")\n}",
     "Row(verticalAlignment = Alignment.CenterVertically) {\n    Text(\"On\")\n    Spacer(modifier = "
     "Modifier.width(8.dp))\n"
     "    Switch(\n        checked = true, onCheckedChange = {}\n    )\n}"},
    {"Text(formatDate(item.date.take(4)) + item.date.formatDate())", "Text(item.date.take(4) + item.date)"},
    {"fun formatDate(date: String) = date\nText(formatDate(input))"},
    {"Card(elevation = 4.dp) { Text(input, style = MaterialTheme.typography.h6) }",
     "Card(elevation = CardDefaults.cardElevation(defaultElevation = 4.dp)) { Text(input, style = "
     "MaterialTheme.typography.titleLarge) }"},
    {"Row(padding = PaddingValues(4.dp)) {}\nColumn(modifier = Modifier.fillMaxSize(), padding = PaddingValues(8.dp)) "
     "{}",
     "Row(modifier = Modifier.padding(4.dp)) {}\nColumn(modifier = Modifier.fillMaxSize().padding(8.dp)) {}"},
    {"var all by remember { mutableStateOf<Array<Expense>>(emptyArray()) }\nall = AppService.getAllExpenses()\n"
     "all = all.filter { it.title == input }.toTypedArray()\nall = arrayOf(item)",
     "var all by remember { mutableStateOf<List<Expense>>(emptyList()) }\nall = AppService.getAllExpenses()\n"
     "all = all.filter { it.title == input }.toList()\nall = listOf(item)"},
    {"val board: Array<String> = Array(9) { input }\nboard[0] = item.title"},
    {"val words = input.split(' ').toTypedArray()\nlistOf(*words)"},
    {"Column { if (true) { Spacer(Modifier.align(Alignment.Center)) } }",
     "Column { if (true) { Spacer(Modifier.align(Alignment.CenterHorizontally)) } }"},
    {"Column { Box { Spacer(Modifier.align(Alignment.Center)) } }"},
    {"Text(AppService.getCurrentDate().minusDays(7) + item.date.plusWeeks(1).plusDays(2))",
     "Text(LocalDate.parse(AppService.getCurrentDate()).minusDays(7).toString() + "
     "AppService.toDateTime(item.date).toLocalDate().plusWeeks(1).plusDays(2).toString() + item.date.drop(10))"},
    {"val day = AppService.getCurrentDate()\nval next = item.copy(date = day.plusDays(1).toString())\n"
     "item.date.plusDays(30).isBefore(LocalDate.now())",
     "val day = AppService.getCurrentDate()\n"
     "val next = item.copy(date = AppService.toDateTime(day).toLocalDate().plusDays(1).toString() + day.drop(10))\n"
     "AppService.toDateTime(item.date).toLocalDate().plusDays(30).isBefore(LocalDate.now())"},
    {"class Week(val date: LocalDate)\nfun next(week: Week) = week.date.plusDays(7)"},
    {"run { val day = AppService.getCurrentDate() }\nrun { val day = LocalDate.now(); day.minusDays(1) }"},
    {"val day = LocalDate.now()\nday.minusDays(7)\njava.util.Calendar.getInstance()"},
};
} // namespace ComposeRepairCases
