#pragma once

#include "companion/pairing/CompanionPairingSession.h"

#include <QImage>

namespace CompanionPairingQR {
/// The code with its quiet zone, as large as fits into `size` pixels with a whole number of them for every module.
/// Don't scale it: cameras read a stretched code much worse. Null when the text is too long for a code.
QImage image(const CompanionPairingSession& session, int size);

/// The text of the first QR code in a picture; empty when none can be read.
QString textIn(const QImage& picture);
} // namespace CompanionPairingQR
