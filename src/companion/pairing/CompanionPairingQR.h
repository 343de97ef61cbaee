#pragma once

#include "companion/pairing/CompanionPairingSession.h"

#include <QImage>

namespace CompanionPairingQR {
/// Draws the code with its quiet zone, as large as fits into `size` pixels with whole pixels for each module. Don't
/// scale it: cameras read a stretched code much less reliably. Null if the text is too long for a code.
QImage image(const CompanionPairingSession& session, int size);

/// The text of the first QR code in a picture. Empty if none can be read.
QString textIn(const QImage& picture);
} // namespace CompanionPairingQR
