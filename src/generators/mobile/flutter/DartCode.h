#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// Shared by the repair passes and the fixes for the analyzer's errors.
namespace DartCode {
/// The last characters of code before this position, skipping whitespace and comments.
QString before(const ScannedCode& source, qsizetype position);
/// Where the argument with this name begins in the call that opens at this bracket. -1 if there's none.
qsizetype namedArgument(const ScannedCode& source, qsizetype bracket, const QString& name);

/// Gives the `primary:` of button styles the name that it has had since Flutter 3.
QString renamePrimary(const ScannedCode& source);
} // namespace DartCode
