#pragma once

#include <QString>

/// "cpp" and "c++" are both "C++"; empty for what nobody knows.
QString nameOfCodeLanguage(const QString& writtenBehindFence);
