#pragma once

#include <QStringView>

/// Small models can keep repeating themselves until they reach their limit. If the last 4,000 characters repeat one
/// passage, returns how much of the text's end is superfluous, and 0 otherwise.
qsizetype repetitionAtEnd(QStringView text);
