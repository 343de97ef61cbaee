#pragma once

#include "base/Error.h"

#include <QJsonObject>

class JsonError : public Error
{
public:
    using Error::Error;
};

/// JSON text to and from Qt's values. Integers of 64 bits stay exact: read them with `toInteger()`, not `toDouble()`.
namespace Json {
/// Parses any JSON value, a bare string or number too; throws a JsonError for invalid JSON.
QJsonValue parse(const QByteArray& text);

/// Parses a text that must hold an object.
QJsonObject parseObject(const QByteArray& text);

/// Tells 5 from 5.1, both of which `isDouble()`.
bool isInteger(const QJsonValue& value);

QByteArray compact(const QJsonValue& value);
QByteArray pretty(const QJsonValue& value);
} // namespace Json
