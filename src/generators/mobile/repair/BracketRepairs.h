#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for models that lose count of their brackets. Brackets in comments and strings don't count.
namespace BracketRepairs {
/// If there are too many closing braces, removes the surplus from the end.
QString removeExtraClosingBraces(const ScannedCode& source, const RepairContext&);
/// Closes a call or list where its statement or block ends, and closes whatever is still open at the end of the text.
QString closeBrackets(const ScannedCode& source, const RepairContext&);
} // namespace BracketRepairs
