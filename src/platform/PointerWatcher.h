#pragma once

#include "platform/Service.h"

#include <QCursor>
#include <QObject>

/// Sees the buttons of the mouse, whichever application they are for.
class PointerWatcher : public QObject, public Service<PointerWatcher>
{
    Q_OBJECT

public:
    static std::unique_ptr<PointerWatcher> forThisDesktop();

    /// Where the pointer is, also over other programs' windows.
    virtual QPoint place() const { return QCursor::pos(); }

Q_SIGNALS:
    /// `time` is the `timestamp` that Qt gives the same press, which it may have delivered already.
    void pressed(quint64 time = 0);
};
