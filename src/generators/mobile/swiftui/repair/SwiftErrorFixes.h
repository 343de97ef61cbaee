#pragma once

#include "generators/mobile/repair/RepairPass.h"

namespace SwiftErrorFixes {
/// Fixes the compiler errors that a rule applies to. Returns nothing if no rule changes the text.
std::optional<QString> applyDeterministicFix(const QString& text, const QStringList& errors,
                                             const RepairContext& context);
} // namespace SwiftErrorFixes
