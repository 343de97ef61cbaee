#pragma once

#include "platform/CopiedText.h"

/// Fetches the text from the program that holds the clipboard, over a connection of its own. Blocks, so it belongs on
/// a worker: Qt's clipboard can be asked only on the main thread, which a slow owner or a huge text would hold up.
/// Empty when the owner quits or falls silent before it has handed over everything.
CopiedText readClipboardText();
