#pragma once

#include <optional>
#include <QHash>
#include <QStringList>

/// Reads a selection from the program that owns it, in those of the offered formats that `choose` returns. Qt's
/// clipboard only works on the main thread, where a slow program or a huge text would block everything. So this uses
/// its own connection, and should be called on a worker thread, because it blocks. Empty if there's no owner. `nullopt`
/// if the owner stops responding.
std::optional<QHash<QString, QByteArray>> readSelection(const char* selection,
                                                        QStringList (*choose)(const QStringList& offered));
