#pragma once

#include "base/Task.h"

/// Scripts that KWin runs for Quorin.
namespace KWinScript {
const inline QString service = QStringLiteral("org.kde.KWin");

/// Has KWin run it and keep it under this name, in place of an earlier one. Throws an Error when KWin refuses.
Task<> load(QString name, QByteArray script);
Task<> runOnce(QByteArray script);
/// Doesn't wait for KWin.
void unload(const QString& name);

/// The effects that tell of clicks. False when KWin has none, as without a graphics card.
Task<bool> loadEffects();
} // namespace KWinScript
