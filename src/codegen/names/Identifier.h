#pragma once

#include <QStringList>

/// Turns names from a model or a job file into names for code and paths.
namespace Identifier {
/// Keeps only letters, digits, and "_". Anything else separates words ("due date" becomes dueDate), and leading digits
/// move to the end. Empty if the text has no letters.
QString from(const QString& text);
/// Like `from`, but with a capital first letter.
QString typeFrom(const QString& text);
/// The name in ASCII, for languages that allow no other letters: "Расход" becomes Rashod, and "Größe" becomes Groe.
QString toAscii(const QString& name);
/// Removes combining marks, for languages that allow all letters, but not these marks: "दवा" becomes dava.
QString withoutMarks(const QString& name);
/// The name with a lowercase first letter, as variables are written: orderItem for OrderItem.
QString variableFrom(const QString& type);
/// The key in the JSON of servers that use snake_case: `order_i_d` for orderID. Generated websites have the same rule.
QString snakeCaseKey(QString name);

/// The words of a name in lowercase: unit and price for "unitPrice", "unit_price", and "UnitPrice".
QStringList words(const QString& name);
/// A name as it appears in a sentence: "borrowedOn", "borrowed_on", and "borrowedon" all become "borrowed on".
QString inWords(const QString& name);
/// A name as people see it above its values: "Borrowed on".
QString asLabel(const QString& name);
/// Whether readers would take these for the same name, regardless of letter case and "_".
bool isSame(const QString& name, const QString& other);
} // namespace Identifier
