#pragma once

#include <QString>

/// Merges new settings into a file that people edit, such as `.env`. Whatever they have changed stays, and what they
/// have commented out stays off. Lines from `usual`, which any request may have written, are dropped unless they're in
/// `generated`. Keys that are missing are added at the end.
QString withEditedSettings(const QString& existing, const QString& generated, const QString& usual);
/// Appends the lines that the existing text lacks, except comments.
QString withMissingLines(const QString& existing, const QString& generated);
