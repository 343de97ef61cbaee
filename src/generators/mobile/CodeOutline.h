#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// What other files can use from a source: its declarations without imports, comments, and function bodies.
QString codeOutline(const ScannedCode& source);
