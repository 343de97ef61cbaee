#pragma once

#include <QSet>
#include <QString>

/// How the names of entities and fields are written in databases, JSON, and code.
namespace Spelling {
/// Spells names like `toDbName` in a generated service: `orderID` becomes `order_id`.
QString snakeCase(QString name);

/// Whether a Pydantic model can have an attribute with this name.
bool isPythonAttribute(const QString& name);

/// Whether a Java class can have a field with this name, and a getter that frameworks can match to it.
bool isJavaMember(const QString& name);

/// Makes a name unique: cuts it to what every database allows, adds the first free number if needed, and
/// marks the result as taken.
QString claim(QSet<QString>& takenNames, QString preferred);
} // namespace Spelling
