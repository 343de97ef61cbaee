#pragma once

#include <QLocale>

/// A day as prompts name it: "2026-12-27 (Sunday)".
inline QString promptDate(QDate day)
{
    return day.toString(Qt::ISODate) + QStringLiteral(" (%1)").arg(QLocale::c().dayName(day.dayOfWeek()));
}
