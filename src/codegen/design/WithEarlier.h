#pragma once

#include <algorithm>
#include <QList>

/// Merges a new list of entities, fields, or screens into the earlier one: first the earlier elements in their order,
/// updated from the new list, then the new ones. A new list that lacks nothing keeps its own order.
template <typename Named>
QList<Named> withEarlier(const QList<Named>& earlier, const QList<Named>& list, auto isDropped)
{
    QList<Named> all;
    bool isComplete = true;
    for (const Named& before : earlier) {
        const auto now = std::ranges::find(list, before.name, &Named::name);
        if (now != list.end())
            all << *now;
        else if (!isDropped(before)) {
            all << before;
            isComplete = false;
        }
    }
    if (isComplete)
        return list;
    for (const Named& now : list) {
        if (std::ranges::find(earlier, now.name, &Named::name) == earlier.end())
            all << now;
    }
    return all;
}
