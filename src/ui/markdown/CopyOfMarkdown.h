#pragma once

#include "platform/Pasteboard.h"

/// A model's answer for the pasteboard: as it was written, and for programs that show more than plain text as a
/// formatted one.
Pasteboard::Contents copyOfMarkdown(const QString& markdown);
