#pragma once

#include <QStringView>

/// How much of the text's end only repeats the passage before it; 0 unless that has come three times or more, and long
/// enough to be no table, no drawing, and no code with equal lines. Small models can go on like that until their limit.
/// An answer may repeat a passage as often as the user's own text does, of which `ownTimes` says how often that is.
qsizetype repetitionAtEnd(QStringView text, qsizetype ownTimes = 1);

/// How often the same lines or sentences come one after the other, where they do so most often: 1 when none do.
qsizetype mostTimesInARow(QStringView text);
