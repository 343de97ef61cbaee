#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// For the Dart that models write: doubled declarations, old parameters, missing null checks, lost brackets.
const QList<RepairPass>& flutterRepairs();

/// False for a reply that is no Dart, a stub, or a widget that shows nothing.
bool isValidDartResponse(const ScannedCode& reply);
