#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for a model that has lost count of its brackets. Brackets in comments and strings don't count.
namespace BracketRepairs {
/// Removes as many closing braces from the end as there are too many.
QString removeExtraClosingBraces(const ScannedCode& source, const RepairContext&);
/// Closes a call or list that is left open where its statement or block ends, and at the end of the text all that is
/// still open.
QString closeBrackets(const ScannedCode& source, const RepairContext&);
} // namespace BracketRepairs
