#pragma once

#include <QString>

/// Merges new settings into a file that people edit, such as `.env`. Settings that they changed or commented out stay
/// that way. Lines from `possibleLines`, which any request may have written, are dropped unless they're in `generated`.
/// Keys that are missing are added at the end.
QString withEditedSettings(const QString& existing, const QString& generated, const QString& possibleLines);
/// Appends the lines that the existing text lacks, except comments.
QString withMissingLines(const QString& existing, const QString& generated);
