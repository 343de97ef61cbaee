#pragma once

#include <QLocale>

/// A day as it's written in prompts: "2026-12-27 (Sunday)".
inline QString promptDate(QDate day)
{
    return day.toString(Qt::ISODate) + QStringLiteral(" (%1)").arg(QLocale::c().dayName(day.dayOfWeek()));
}
