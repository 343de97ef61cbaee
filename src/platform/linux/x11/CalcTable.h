#pragma once

#include "platform/Pasteboard.h"

/// Adds a format in which LibreOffice Calc pastes tables like its own cells: it doesn't ask how to import them, but it
/// does ask before it replaces other cells. `contents` has the tables as HTML.
Pasteboard::Contents withTablesForCalc(Pasteboard::Contents contents);
