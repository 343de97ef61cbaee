#pragma once

#include "platform/CopiedText.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// Gets the text from the program that owns the clipboard. Qt's clipboard only works on the main thread, where a slow
/// program or a huge text would block everything. So this uses its own connection, and should be called on a worker
/// thread, because it blocks. The text is empty if the owner quits or stops responding before everything has arrived.
CopiedText readClipboardText();

/// Reads any selection, in those of the offered formats that `choose` returns. Empty if there's no owner. `nullopt` if
/// the owner stops responding.
std::optional<QHash<QString, QByteArray>> readSelection(const char* selection,
                                                        QStringList (*choose)(const QStringList& offered));
