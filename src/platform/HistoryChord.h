#pragma once

#include "platform/Service.h"

#include <QObject>

/// The shortcut Super + Shift + V, which works in all applications. The active application doesn't receive it.
class HistoryChord : public QObject, public Service<HistoryChord>
{
    Q_OBJECT

public:
    static std::unique_ptr<HistoryChord> forThisDesktop();

    /// Reserves the shortcut, unless it's already reserved. Returns false if the desktop or another program uses it, or
    /// if the keyboard doesn't have these keys.
    virtual bool claim() = 0;

Q_SIGNALS:
    /// Sent once each time the shortcut is pressed, however long the keys are held, and only while it's reserved.
    void pressed();
};
