#pragma once

#include <QSet>
#include <QString>

/// How the names of entities and fields are written in databases, JSON and code.
namespace Spelling {
/// As `toDbName` of a generated service spells it: `orderID` is `order_id`.
QString snakeCase(QString name);

/// The frontends' rule for a backend with snake_case keys: `orderID` is `order_i_d`.
QString snakeCaseKey(QString name);

/// Whether a Pydantic model can have an attribute of this name.
bool isPythonAttribute(const QString& name);

/// Whether a Java class can have a field of this name, with a getter that frameworks trace back to it.
bool isJavaMember(const QString& name);

/// The wish, cut to what every database takes, and with the first free number if it is taken. It is taken afterwards.
QString claim(QSet<QString>& taken, QString wish);
} // namespace Spelling
