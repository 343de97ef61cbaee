#pragma once

#include "codegen/names/Identifier.h"

#include <algorithm>

/// The names of entities, fields, or screens, in order.
template <typename Named> QStringList namesOf(const QList<Named>& list)
{
    QStringList names;
    for (const Named& named : list)
        names << named.name;
    return names;
}

/// The element with this name, otherwise the first whose name differs only in letter case or "_". Null if there's none.
template <typename Named> const Named* namesake(const QList<Named>& list, const QString& name)
{
    auto found = std::ranges::find(list, name, &Named::name);
    if (found == list.end())
        found = std::ranges::find_if(list, [&](const Named& named) { return Identifier::isSame(named.name, name); });
    return found == list.end() ? nullptr : &*found;
}
