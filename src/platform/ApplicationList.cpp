/*
 * Splits a comma-separated list and compares its entries with an application's three names.
 */
#include "platform/ApplicationList.h"

#include <algorithm>

QStringList ApplicationList::entries(const QString& list)
{
    QStringList entries;
    for (const QString& piece : list.split(u',')) {
        // An empty entry would match any application that lacks one of its names.
        if (const QString entry = piece.trimmed(); !entry.isEmpty())
            entries.append(entry);
    }
    return entries;
}

bool ApplicationList::contains(const QString& list, const Application& application)
{
    const QStringList names{application.bundleIdentifier, application.nativeIdentifier, application.name};
    // Entries must equal a whole name: "studio" doesn't match "Visual Studio Code".
    return std::ranges::any_of(entries(list),
                               [&](const QString& entry) { return names.contains(entry, Qt::CaseInsensitive); });
}
