#pragma once

#include <QString>

/// A file of settings, such as `.env`, for a further order into its folder. What people have written there stays, and
/// what they have switched off stays off. A line of the `usual` ones, which any order may have written, gives way to
/// those of the `ordered` text; keys that are missing follow at the end.
QString withEditedSettings(const QString& standing, const QString& ordered, const QString& usual);
/// A text with those lines of another below it that it lacks, comments aside.
QString withMissingLines(const QString& standing, const QString& ordered);
