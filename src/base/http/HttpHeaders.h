#pragma once

#include <QByteArray>
#include <QList>
#include <utility>

/// Header fields in the order in which they are sent or have arrived.
struct HttpHeaders : QList<std::pair<QByteArray, QByteArray>>
{
    using QList::QList;

    /// The first value under this name, in whatever letter case; empty when there is none.
    QByteArray value(QByteArrayView name) const
    {
        for (const auto& [key, value] : *this) {
            if (name.compare(key, Qt::CaseInsensitive) == 0)
                return value;
        }
        return {};
    }
};
