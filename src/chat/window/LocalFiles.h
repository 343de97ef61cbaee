#pragma once

#include <QMimeData>
#include <QUrl>

/// Returns the paths of files that were dragged or copied, in order.
inline QStringList localFiles(const QMimeData* data)
{
    QStringList paths;
    for (const QUrl& address : data->urls()) {
        if (address.isLocalFile())
            paths.append(address.toLocalFile());
    }
    return paths;
}
