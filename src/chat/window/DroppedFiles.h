#pragma once

#include <QDropEvent>
#include <QMimeData>
#include <QUrl>

/// The paths of the files that are dragged, in their order.
inline QStringList droppedFiles(const QDropEvent* event)
{
    QStringList paths;
    for (const QUrl& address : event->mimeData()->urls()) {
        if (address.isLocalFile())
            paths.append(address.toLocalFile());
    }
    return paths;
}
