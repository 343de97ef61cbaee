#pragma once

#include <QString>

/// Whether the text leaves out part of the user's text and only says so ("# ... rest of the code remains the same"), or
/// is nothing but a comment, even though they had code. A comment that begins with a word from the user's request
/// doesn't count, because it's what they asked for.
bool hasGap(const QString& text, const QString& original, const QString& context, bool isCode);
