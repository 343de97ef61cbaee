#pragma once

#include <QString>

/// Adapts the text to the place of the selection. A model's answer has no white space around it, so it gets that of the
/// selection, or it would run into the neighboring text. Code also gets the selection's indentation, because models
/// leave it out, either in the first line or in all lines.
QString inPlaceOf(const QString& selection, const QString& text, bool isCode);
