#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes that make code fit the fields of the app's models: dates are text, and some texts are null.
namespace KotlinValues {
/// Safe calls and defaults for the texts that a model leaves optional.
QString fixNullableReceivers(const ScannedCode& source, const RepairContext& context);
/// A search in such a text becomes a condition: `?.contains(query) == true`.
QString fixNullableBooleans(const ScannedCode& source, const RepairContext& context);
/// A date is parsed before days are added to it, and written as text again.
QString fixDateArithmetic(const ScannedCode& source, const RepairContext& context);
} // namespace KotlinValues
