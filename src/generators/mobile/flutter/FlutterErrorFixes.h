#pragma once

#include "codegen/files/plan/PlannedFile.h"

#include <optional>
#include <QStringList>

/// Fixes for errors from the analyzer that have only one solution.
namespace FlutterErrorFixes {
/// Fixes those of a file's errors that a rule applies to. Returns nothing if none does.
std::optional<QString> applyDeterministicFix(const QString& text, QStringList errors, const QString& path,
                                             const QList<PlannedFile>& plan);

/// What to tell a model about these errors. Empty for most of them.
QString getErrorFixGuidance(const QStringList& errors);
} // namespace FlutterErrorFixes
