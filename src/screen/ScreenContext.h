#pragma once

#include "platform/Application.h"

#include <QDateTime>

/// The text that was read in a window. It's never stored.
struct ScreenContext
{
    QString text;
    Application application; ///< its name is never empty
    QDateTime timestamp = QDateTime::currentDateTimeUtc();

    /// Whether the text is recent. After half a minute, the window may show something else.
    bool isFresh(const QDateTime& now = QDateTime::currentDateTimeUtc()) const
    {
        return timestamp.msecsTo(now) <= 30'000;
    }
};
