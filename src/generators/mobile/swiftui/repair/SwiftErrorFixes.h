#pragma once

#include "generators/mobile/repair/RepairPass.h"

namespace SwiftErrorFixes {
/// The text with the compiler's errors mended that a rule knows; nothing when no rule changes it.
std::optional<QString> applyDeterministicFix(const QString& text, const QStringList& errors,
                                             const RepairContext& context);
} // namespace SwiftErrorFixes
