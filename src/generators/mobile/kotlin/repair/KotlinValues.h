#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Makes code match the fields of the app's models, where dates are text, and some text may be null.
namespace KotlinValues {
/// Adds safe calls and defaults for a model's optional text fields.
QString fixNullableReceivers(const ScannedCode& source, const RepairContext& context);
/// Turns a search in optional text into a condition: `?.contains(query) == true`.
QString fixNullableBooleans(const ScannedCode& source, const RepairContext& context);
/// Parses a date before days are added to it, and turns the result back into text.
QString fixDateArithmetic(const ScannedCode& source, const RepairContext& context);
} // namespace KotlinValues
