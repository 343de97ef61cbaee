#pragma once

#include <QStringList>

/// Names from a model or a job, as they can stand in code and in paths.
namespace Identifier {
/// Letters, digits and "_" alone: anything else parts words ("due date" is dueDate), and digits at the start move to
/// the end. Empty when the text has no letter.
QString from(const QString& text);
/// A name for a type: as `from` makes it, with a capital first letter.
QString typeFrom(const QString& text);
/// The name in ASCII, for languages that take no other letters: "Расход" is Rashod, and "Größe" Groe.
QString inAscii(const QString& name);
/// For languages that take every letter, but not the signs that many scripts write behind one: "दवा" is dava.
QString withoutMarks(const QString& name);
/// With a small first letter, as variables have it: orderItem for OrderItem.
QString variableFrom(const QString& type);

/// In lower case: "unitPrice", "unit_price" and "UnitPrice" all have the words unit and price.
QStringList words(const QString& name);
/// Whether they are one name to a reader, whatever the letter case, and with or without "_".
bool isSame(const QString& name, const QString& other);
} // namespace Identifier
