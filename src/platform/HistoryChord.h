#pragma once

#include "platform/Service.h"

#include <QObject>

/// Super + Shift + V, whichever application is in front. That application doesn't get the key.
class HistoryChord : public QObject, public Service<HistoryChord>
{
    Q_OBJECT

public:
    static std::unique_ptr<HistoryChord> forThisDesktop();

    /// Claims the chord unless that is done already. False when the desktop or another program holds it, or the
    /// keyboard has no such keys.
    virtual bool claim() = 0;

Q_SIGNALS:
    /// Once for each press, however long the keys are held, and only while the chord is claimed.
    void pressed();
};
