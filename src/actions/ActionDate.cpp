#include "actions/ActionDate.h"

#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

std::optional<QDateTime> parseDate(const QString& text)
{
    static const QRegularExpression form(
        uR"(\A\d{4}-\d\d-\d\d([T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)?\z)"_s);
    const QString time = text.trimmed();
    const QDateTime date = form.match(time).hasMatch() ? QDateTime::fromString(time, Qt::ISODateWithMs) : QDateTime();
    return date.isValid() ? std::optional(date) : std::nullopt;
}

bool isDay(const QString& text)
{
    return text.trimmed().size() == 10 && parseDate(text);
}

QString shownDate(const QDateTime& date)
{
    const QDateTime local = date.toLocalTime();
    return shownDay(local.date()) + u", "_s + QLocale().toString(local.time(), QLocale::ShortFormat);
}

QString shownDay(QDate day)
{
    return QLocale().toString(day, QLocale::LongFormat);
}
