#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes that make code fit the fields of the app's models: some are optional.
namespace SwiftValues {
/// Defaults for the texts that a model leaves optional.
QString fixOptionalStringIsEmpty(const ScannedCode& source, const RepairContext& context);
/// A Text shows nothing for an optional text that is missing.
QString fixShownText(const ScannedCode& source, const RepairContext& context);
/// An optional flag that serves as a condition is false when it is missing.
QString fixOptionalBoolInContext(const ScannedCode& source, const RepairContext& context);
/// A comparison of days unwraps an optional date, and takes a required one as it is.
QString fixDateAccess(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftValues
