#pragma once

#include "platform/Pasteboard.h"

/// A model's answer for the clipboard: as it was written, and formatted for programs that support more than plain text.
Pasteboard::Contents markdownForClipboard(const QString& markdown);
/// Does the same, but only for text with a table. Anything else is copied as plain text, whatever characters it
/// contains.
Pasteboard::Contents copyWithTables(const QString& text, bool isForMail);
