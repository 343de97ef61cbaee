#pragma once

#include <QStringList>

/// The names of entities, fields or screens, in their order.
template <typename Named> QStringList namesOf(const QList<Named>& list)
{
    QStringList names;
    for (const Named& named : list)
        names << named.name;
    return names;
}
