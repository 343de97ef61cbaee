#pragma once

#include <QString>

/// The text as it fits where the selection stands. Answers are trimmed, so it gets the white space at the selection's
/// ends, or it would run into what stands beside it. Code gets the selection's indentation, which models leave out in
/// the first line or in all.
QString inPlaceOf(const QString& selection, const QString& text, bool isCode);
