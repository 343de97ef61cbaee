#pragma once

#include "codegen/files/plan/PlannedFile.h"

#include <optional>
#include <QStringList>

/// Cures for errors of the analyzer that have only one.
namespace FlutterErrorFixes {
/// The text of the file at this path without those of its errors that a rule knows; nothing when none does.
std::optional<QString> applyDeterministicFix(const QString& text, QStringList errors, const QString& path,
                                             const QList<PlannedFile>& plan);

/// What a model is told about these errors; empty for most.
QString getErrorFixGuidance(const QStringList& errors);
} // namespace FlutterErrorFixes
