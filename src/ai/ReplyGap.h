#pragma once

#include <QString>

/// Whether the text leaves out part of the user's text and only says so ("# ... rest of the code remains the same"), or
/// consists only of a comment, although the user's text was code. A comment that begins with a word from the user's
/// request doesn't count, because the user asked for it.
bool hasGap(const QString& text, const QString& original, const QString& context, bool isCode);
