#pragma once

#include "companion/pairing/CompanionPairingSession.h"

#include <QWidget>

/// What a pairing code holds, for a device that can't scan it. Folded away at first.
class SessionDetailsDisclosure : public QWidget
{
    Q_OBJECT

public:
    explicit SessionDetailsDisclosure(const CompanionPairingSession& session);
};
