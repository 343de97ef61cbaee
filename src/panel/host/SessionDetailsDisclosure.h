#pragma once

#include "companion/pairing/CompanionPairingSession.h"

#include <QWidget>

/// The contents of a pairing code, for devices that can't scan it. Collapsed at first.
class SessionDetailsDisclosure : public QWidget
{
    Q_OBJECT

public:
    explicit SessionDetailsDisclosure(const CompanionPairingSession& session);
};
