#pragma once

#include "platform/Pasteboard.h"

/// A model's answer for the clipboard: as it was written, and formatted for programs that support more than plain text.
Pasteboard::Contents copyOfMarkdown(const QString& markdown);
/// Does the same, but only for texts with a table. All others are copied as plain text, whatever characters they
/// contain.
Pasteboard::Contents copyWithTables(const QString& text, bool isForMail);
