#include "commands/JsonMembers.h"

#include "base/Json.h"
#include "base/text/UuidText.h"

#include <QJsonArray>

bool JsonMembers::has(QStringView key) const
{
    return m_object.contains(key) && !m_object[key].isNull();
}

QString JsonMembers::text(QStringView key) const
{
    return member(key, QJsonValue::String).toString();
}

QStringList JsonMembers::texts(QStringView key) const
{
    QStringList texts;
    for (const QJsonValue& entry : member(key, QJsonValue::Array).toArray()) {
        if (!entry.isString())
            refuse(key);
        texts.append(entry.toString());
    }
    return texts;
}

bool JsonMembers::flag(QStringView key) const
{
    return member(key, QJsonValue::Bool).toBool();
}

qint64 JsonMembers::integer(QStringView key) const
{
    if (!Json::isInteger(m_object[key]))
        refuse(key);
    return m_object[key].toInteger();
}

QUuid JsonMembers::uuid(QStringView key) const
{
    const std::optional<QUuid> uuid = exactUuid(text(key));
    if (!uuid)
        refuse(key);
    return *uuid;
}

QDateTime JsonMembers::date(QStringView key) const
{
    const QDateTime date = QDateTime::fromString(text(key), Qt::ISODate);
    if (!date.isValid() || dateText(date) != text(key))
        refuse(key);
    return date;
}

void JsonMembers::refuse(QStringView key)
{
    throw JsonError(qtTrId("customCommands.badMember").arg(key));
}

QJsonValue JsonMembers::member(QStringView key, QJsonValue::Type type) const
{
    const QJsonValue value = m_object[key];
    if (value.type() != type)
        refuse(key);
    return value;
}
