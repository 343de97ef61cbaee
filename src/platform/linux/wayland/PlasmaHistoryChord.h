#pragma once

#include "platform/HistoryChord.h"

/// A grab of the X server's would leave the V to the Wayland program in front. Plasma's own shortcut doesn't, and its
/// user can change it.
class PlasmaHistoryChord : public HistoryChord
{
    Q_OBJECT

public:
    bool claim() override;

private Q_SLOTS:
    void press(const QString& program, const QString& shortcut);

private:
    bool m_isClaimed = false;
};
