#pragma once

#include <QByteArray>
#include <QList>
#include <utility>

/// Header fields in the order in which they're sent or were received.
struct HttpHeaders : QList<std::pair<QByteArray, QByteArray>>
{
    using QList::QList;

    /// Returns the first value with this name, or an empty string. Ignores case.
    QByteArray value(QByteArrayView name) const
    {
        for (const auto& [key, value] : *this) {
            if (name.compare(key, Qt::CaseInsensitive) == 0)
                return value;
        }
        return {};
    }
};
