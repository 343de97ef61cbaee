#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Repairs for Dart from models: duplicate declarations, outdated parameters, missing null checks, and lost brackets.
const QList<RepairPass>& flutterRepairs();

/// False if the reply isn't Dart, or is a stub or a widget that shows nothing.
bool isValidDartResponse(const ScannedCode& reply);
