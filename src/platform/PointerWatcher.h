#pragma once

#include "platform/Service.h"

#include <QCursor>
#include <QObject>

/// Watches the mouse buttons in all applications.
class PointerWatcher : public QObject, public Service<PointerWatcher>
{
    Q_OBJECT

public:
    static std::unique_ptr<PointerWatcher> forThisDesktop();

    /// Where the pointer is, even if it's over another program's window.
    virtual QPoint position() const { return QCursor::pos(); }

Q_SIGNALS:
    /// `time` is the `timestamp` of Qt's own event for the same click, which may have been delivered already.
    void pressed(quint64 time = 0);
};
