#pragma once

#include <QString>

/// Whether the text leaves out a part of the user's, and only says so ("# ... rest of the code remains the same"), or
/// holds nothing but a comment where they had code. One with the words of their order is what they want.
bool hasGap(const QString& text, const QString& original, const QString& order, bool isCode);
