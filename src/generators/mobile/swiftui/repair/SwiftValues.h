#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Makes code match the fields of the app's models, because some of them are optional.
namespace SwiftValues {
/// Adds defaults for a model's optional text fields.
QString fixOptionalStringIsEmpty(const ScannedCode& source, const RepairContext& context);
/// If optional text is missing, a Text shows an empty string.
QString fixShownText(const ScannedCode& source, const RepairContext& context);
/// If an optional flag is missing, it counts as false in conditions.
QString fixOptionalBoolInContext(const ScannedCode& source, const RepairContext& context);
/// Unwraps an optional date when days are compared, but leaves a required one as it is.
QString fixDateAccess(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftValues
