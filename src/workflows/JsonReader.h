/*
 * Converts JSON values to typed ones without stopping at bad input: a value of the wrong kind
 * yields a default and clears one shared flag. Callers can therefore read a whole structure first
 * and check the flag once at the end.
 */
#pragma once

#include "actions/ActionTerms.h"
#include "base/ReferenceDate.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

/// Reads JSON values, and remembers whether each was of the kind that was asked for.
struct JsonReader
{
    // Never goes back to true, so use a new reader for each structure that is judged separately.
    bool isValid = true;

    QJsonValue as(QJsonValue::Type type, const QJsonValue& value)
    {
        isValid &= value.type() == type;
        return value;
    }
    QString text(const QJsonValue& value) { return as(QJsonValue::String, value).toString(); }
    bool flag(const QJsonValue& value) { return as(QJsonValue::Bool, value).toBool(); }
    int integer(const QJsonValue& value) { return as(QJsonValue::Double, value).toInt(); }
    QJsonArray list(const QJsonValue& value) { return as(QJsonValue::Array, value).toArray(); }
    QDateTime date(const QJsonValue& value) { return ReferenceDate::date(as(QJsonValue::Double, value).toDouble()); }

    QUuid id(const QJsonValue& value)
    {
        // Needs no separate type check: a value that isn't a string becomes an empty text, which
        // parses to a null ID.
        const QUuid id = QUuid::fromString(value.toString());
        isValid &= !id.isNull();
        return id;
    }
    template <ActionEnum Enum> Enum term(const QJsonValue& value)
    {
        const std::optional<Enum> term = fromRawValue<Enum>(value.toString());
        isValid &= term.has_value();
        return term.value_or(Enum());
    }
    QMap<QString, QString> map(const QJsonValue& value)
    {
        QMap<QString, QString> map;
        // Checks the object and each of its values, so {"a": 1} gives "a" an empty text and clears
        // `isValid`.
        for (const QString& key : as(QJsonValue::Object, value).toObject().keys())
            map.insert(key, text(value[key]));
        return map;
    }
};
