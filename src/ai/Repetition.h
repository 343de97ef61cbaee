#pragma once

#include <QStringView>

/// Returns how much of the text's end only repeats the passage before it. It's 0 unless the passage occurs at least
/// three times, and the repetition is too long to be a table, a drawing, or code with equal lines. Small models can
/// keep repeating themselves until they reach their limit. `expectedTimes` is how often the user's own text repeats a
/// passage, because an answer may repeat it just as often.
qsizetype repetitionAtEnd(QStringView text, qsizetype expectedTimes = 1);

/// Returns the largest number of times that the same lines or sentences occur in a row: 1 if nothing is repeated.
qsizetype maxConsecutiveRepeats(QStringView text);
