#pragma once

#include <QStringView>

/// How much of the text's end only repeats the passage before it; 0 unless that has come three times or more, and long
/// enough to be neither a table nor a drawing. Small models can go on like that until their limit.
qsizetype repetitionAtEnd(QStringView text);
