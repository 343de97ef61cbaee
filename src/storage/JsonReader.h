#pragma once

#include "base/Json.h"

#include <array>
#include <QDateTime>
#include <QJsonArray>
#include <QMap>
#include <QUuid>

/// Reads an object strictly. If a field is missing or has the wrong type, throws a JsonError with its name.
class JsonReader
{
public:
    explicit JsonReader(QJsonObject object) : m_object(std::move(object)) {}

    /// Null counts as missing.
    bool has(QStringView key) const { return !m_object[key].isUndefined() && !m_object[key].isNull(); }
    /// Reads an optional field: `read.ifPresent(&JsonReader::text, u"title")`.
    template <typename T> std::optional<T> ifPresent(T (JsonReader::*read)(QStringView) const, QStringView key) const
    {
        return has(key) ? std::optional((this->*read)(key)) : std::nullopt;
    }

    QString text(QStringView key) const { return member(key, QJsonValue::String).toString(); }
    bool flag(QStringView key) const { return member(key, QJsonValue::Bool).toBool(); }
    double number(QStringView key) const { return member(key, QJsonValue::Double).toDouble(); }
    template <typename T> T integer(QStringView key) const
    {
        const qint64 number = m_object[key].toInteger();
        if (!Json::isInteger(m_object[key]) || !std::in_range<T>(number))
            refuse(key);
        return T(number);
    }
    QUuid id(QStringView key) const;
    QDateTime date(QStringView key) const;    ///< in the format of `ReferenceDate`
    QDateTime isoDate(QStringView key) const; ///< in the format of `isoText`

    QJsonArray list(QStringView key) const { return member(key, QJsonValue::Array).toArray(); }
    QStringList texts(QStringView key) const;
    QMap<QString, QString> textsByName(QStringView key) const;
    JsonReader object(QStringView key) const { return JsonReader(member(key, QJsonValue::Object).toObject()); }
    QList<JsonReader> objects(QStringView key) const;

    /// Reads text and returns the value that `find` returns for it. Throws if there is none.
    template <typename Find> auto enumValue(QStringView key, Find find) const
    {
        const auto value = find(text(key));
        if (!value)
            refuse(key);
        return *value;
    }
    template <typename Enum, size_t count>
    Enum enumValue(QStringView key, const std::array<QStringView, count>& names) const
    {
        const auto name = std::ranges::find(names, QStringView(text(key)));
        if (name == names.end())
            refuse(key);
        return Enum(name - names.begin());
    }

    [[noreturn]] static void refuse(QStringView key);

    /// Formats a date like "2026-01-31T09:30:00Z".
    static QString isoText(const QDateTime& date) { return date.toUTC().toString(Qt::ISODate); }
    /// The reverse of `textsByName`.
    static QJsonObject objectOf(const QMap<QString, QString>& texts);

private:
    QJsonValue member(QStringView key, QJsonValue::Type type) const;

    QJsonObject m_object;
};
