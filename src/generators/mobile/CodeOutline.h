#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What other files can use of a source: its declarations without imports, comments and the bodies of functions.
QString codeOutline(const ScannedCode& source);
