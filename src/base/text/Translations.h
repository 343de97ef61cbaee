#pragma once

#include <QString>

/// Installs the English strings for `qtTrId`. Install any other language afterward, so that missing strings appear in
/// English.
void installTranslations();

/// Returns the English text, whatever language is installed.
QString englishText(const char* id);
