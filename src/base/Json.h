#pragma once

#include "base/Error.h"

#include <QJsonObject>

class JsonError : public Error
{
public:
    using Error::Error;
};

/// Converts JSON text to Qt's values and back. 64-bit integers stay exact, so read them with `toInteger()`, not
/// `toDouble()`.
namespace Json {
/// Parses any JSON value, including a single string or number. Throws a JsonError if the JSON is invalid.
QJsonValue parse(const QByteArray& text);

/// Like `parse`, but the text must be an object.
QJsonObject parseObject(const QByteArray& text);

/// Distinguishes 5 from 5.1. For both, `isDouble()` is true.
bool isInteger(const QJsonValue& value);

QByteArray compact(const QJsonValue& value);
QByteArray pretty(const QJsonValue& value);
} // namespace Json
