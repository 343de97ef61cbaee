#include "actions/ActionDate.h"

#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

std::optional<QDateTime> parseDate(const QString& text)
{
    // Qt alone would also take a day without a time for midnight.
    static const QRegularExpression form(uR"(\A\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d\d:?\d\d)?\z)"_s);
    const QDateTime date = form.match(text).hasMatch() ? QDateTime::fromString(text, Qt::ISODateWithMs) : QDateTime();
    return date.isValid() ? std::optional(date) : std::nullopt;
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
