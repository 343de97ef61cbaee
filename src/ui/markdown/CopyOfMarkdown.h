#pragma once

#include "platform/Pasteboard.h"

/// A model's answer for the pasteboard: as it was written, and for programs that show more than plain text as a
/// formatted one.
Pasteboard::Contents copyOfMarkdown(const QString& markdown);
/// The same only of a text that holds a table; others are plain, whatever signs they hold.
Pasteboard::Contents copyWithTables(const QString& text, bool isForMail);
