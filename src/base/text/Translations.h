#pragma once

#include <QString>

/// Installs the English texts behind `qtTrId`. Any other language is installed after them, so that a missing text reads
/// English.
void installTranslations();

/// What `qtTrId` gives while no other language is installed.
QString englishText(const char* id);
