#pragma once

#include "base/Task.h"

/// Scripts that KWin runs for Quorin.
namespace KWinScript {
const inline QString service = QStringLiteral("org.kde.KWin");

/// Loads a script that KWin keeps running. It replaces an earlier one with the same name. Throws an Error if KWin
/// refuses.
Task<> load(QString name, QByteArray script);
Task<> runOnce(QByteArray script);
/// Doesn't wait for KWin.
void unload(const QString& name);

/// Loads the effects that report clicks. Returns false if KWin doesn't run effects, for example without a graphics
/// card.
Task<bool> loadEffects();
} // namespace KWinScript
