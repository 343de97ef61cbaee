#pragma once

#include "generators/web/WebFamily.h"

/// Table rows that several web frameworks share.
namespace SharedTables {
/// Returns the pattern once for each name, with the name in place of %1. Names are separated by spaces.
QStringList paths(const QString& pattern, const QString& names);

/// The five components for accounts.
QStringList authComponents(const QString& pattern);
/// What the model is told about types, the HTTP client, and API modules.
QList<WebRoute> apiGuidance();

/// The row for a number that serves as a name, so it's shown without separators: the year 1984.
WebFieldTable::Row namingNumber(const QList<WebFieldTable::Cell>& cells);
/// The row for money, which has cents. Its `words` distinguish money from other numbers.
WebFieldTable::Row money(const QList<WebFieldTable::Cell>& cells = {});
/// `cell`, `detail`, `formValue`: expressions that use a record `item`.
WebFieldTable display();
/// `input`, `placeholder`: attributes of an input. `changed`: the field's value if `target` is that input.
WebFieldTable inputs();
/// `control`: what the model is told about a field's input.
WebFieldTable controls();
/// `schema`: the rule in a schema module that depends on field names.
WebFieldTable schemaModule(WebFieldTable::Cell listRule);
/// For a form with inputs that are bound to values. `rule` checks a value, `filled` takes it from a record `item`, and
/// `sent` turns `inputs` into the record's value. Frameworks differ in what an empty number input contains.
WebFieldTable boundInputs(const char* optionalNumberRule);
/// All columns of the tables above, for references and lists of references, which those tables leave out. Their inputs
/// contain a list of IDs, and `chosen` turns such `ids` into the record's value. `cell` and `detail` use the `names`
/// that were loaded with the record.
WebFieldTable references();

/// What a reply for a ".ts" file has to contain.
std::pair<QString, QRegularExpression> typeScriptWords();
/// Matches both ways in which the TypeScript compiler gives a position.
WebErrorLine typeErrors();
/// Matches an import whose module or name doesn't exist.
WebErrorLine missingModules();
/// The step that runs `npm run build`. Recognizes the errors of all Vite projects, plus `furtherErrors`.
WebCheckStep viteBuild(const QList<WebErrorLine>& furtherErrors, std::optional<std::chrono::seconds> limit = {});
} // namespace SharedTables
