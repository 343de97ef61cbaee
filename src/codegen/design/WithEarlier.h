#pragma once

#include <algorithm>
#include <QList>

/// What people have already (entities, fields or screens) in its order, as the new list has it, then what is new. A
/// list that lacks none of it is as it was.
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
