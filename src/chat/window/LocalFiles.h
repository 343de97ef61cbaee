#pragma once

#include <QMimeData>
#include <QUrl>

/// The paths of the files that are dragged or were copied, in their order.
inline QStringList localFiles(const QMimeData* data)
{
    QStringList paths;
    for (const QUrl& address : data->urls()) {
        if (address.isLocalFile())
            paths.append(address.toLocalFile());
    }
    return paths;
}
