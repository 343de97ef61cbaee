#pragma once

/// Installs the English texts behind `qtTrId`. Any other language is installed after them, so that a missing text reads
/// English.
void installTranslations();
