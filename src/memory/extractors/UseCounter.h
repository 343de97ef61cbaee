#pragma once

#include "config/Settings.h"

/// Counts one more use in a table in the settings file, and returns the count. If the table contains anything but
/// counts, discards it and starts over.
inline qint64 countUse(const QString& table, const QString& key)
{
    SettingsFile& file = Settings::shared().file();
    QJsonObject counts = file.value<QJsonObject>(table);
    if (std::any_of(counts.constBegin(), counts.constEnd(),
                    [](const QJsonValue& count) { return count.toInt(-1) < 0; }))
        counts = {};
    const qint64 count = counts.value(key).toInteger() + 1;
    counts.insert(key, count);
    file.setValue(table, counts);
    return count;
}
