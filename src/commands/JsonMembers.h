#pragma once

#include <QDateTime>
#include <QJsonObject>
#include <QUuid>

/// Reads an object strictly: a member that is missing or of another type throws a JsonError that names it.
class JsonMembers
{
public:
    explicit JsonMembers(QJsonObject object) : m_object(std::move(object)) {}

    /// Null counts as absent.
    bool has(QStringView key) const;

    QString text(QStringView key) const;
    QStringList texts(QStringView key) const;
    bool flag(QStringView key) const;
    qint64 integer(QStringView key) const;
    QUuid uuid(QStringView key) const;
    /// Only in the form of `dateText`.
    QDateTime date(QStringView key) const;

    /// "2026-01-31T09:30:00Z"
    static QString dateText(const QDateTime& date) { return date.toUTC().toString(Qt::ISODate); }
    [[noreturn]] static void refuse(QStringView key);

private:
    QJsonValue member(QStringView key, QJsonValue::Type type) const;

    QJsonObject m_object;
};
