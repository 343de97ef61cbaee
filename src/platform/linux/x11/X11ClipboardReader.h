#pragma once

#include "platform/CopiedText.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// Fetches the text from the program that holds the clipboard, over a connection of its own. Blocks, so it belongs on
/// a worker: Qt's clipboard can be asked only on the main thread, which a slow owner or a huge text would hold up.
/// Empty when the owner quits or falls silent before it has handed over everything.
CopiedText readClipboardText();

/// The same of any selection, in the formats that are chosen from those offered. Empty when nobody holds it; nothing
/// when the owner falls silent.
std::optional<QHash<QString, QByteArray>> readSelection(const char* selection,
                                                        QStringList (*choose)(const QStringList& offered));
