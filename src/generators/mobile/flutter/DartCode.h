#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What the repair passes and the fixes for the analyzer's errors share.
namespace DartCode {
/// The last characters of code before this position, without white space and comments at their end.
QString before(const ScannedCode& source, qsizetype position);
/// Where the argument of this name begins in the call that opens at this bracket; -1 when there is none.
qsizetype namedArgument(const ScannedCode& source, qsizetype bracket, const QString& name);

/// Gives the `primary:` of button styles the name that it has had since Flutter 3.
QString renamePrimary(const ScannedCode& source);
} // namespace DartCode
