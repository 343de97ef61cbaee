#pragma once

#include "generators/web/WebFamily.h"

/// The rows that several families have in common.
namespace SharedTables {
/// The pattern once for each of the names, which are parted by spaces and take the place of %1.
QStringList paths(const QString& pattern, const QString& names);

/// The five components of the accounts.
QStringList authComponents(const QString& pattern);
/// For types, the HTTP client and API modules.
QList<WebRoute> apiGuidance();

/// For a number that names something and is written without separators: the year 1984.
WebFieldTable::Row namingNumber(const QList<WebFieldTable::Cell>& cells);
/// For money, which has cents. Its `words` tell money from other numbers.
WebFieldTable::Row money(const QList<WebFieldTable::Cell>& cells = {});
/// `cell`, `detail`, `formValue`: expressions over a record `item`.
WebFieldTable display();
/// `input`, `placeholder`: the attributes of an input. `changed`: the field's value when `target` is that input.
WebFieldTable inputs();
/// `control`: what the model is told of a field's input.
WebFieldTable controls();
/// `schema`: the rule in a schema module that looks at the names of the fields.
WebFieldTable schemaModule(WebFieldTable::Cell listRule);
/// For a form whose inputs are bound to values. `rule` checks one, `filled` takes it from a record `item`, and `sent`
/// makes the record's value of `inputs`. Frameworks differ in what a blank number input holds.
WebFieldTable boundInputs(const char* optionalNumberRule);
/// The columns of all these tables for references and lists of them, which the others leave out. Their inputs hold a
/// list of ids; `chosen` makes the record's value of such `ids`. A page knows the names of an entity Tool as
/// `namesOfTool`.
WebFieldTable references();

/// What a reply for a ".ts" file must contain.
std::pair<QString, QRegularExpression> typeScriptWords();
/// Both forms in which the TypeScript compiler names a position.
WebErrorLine typeErrors();
/// An import whose module or name does not exist.
WebErrorLine missingModules();
/// `npm run build`, with the errors of every Vite project and these.
WebCheckStep viteBuild(const QList<WebErrorLine>& furtherErrors, std::optional<std::chrono::seconds> limit = {});
} // namespace SharedTables
