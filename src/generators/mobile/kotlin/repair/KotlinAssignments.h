#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// A local `val` that is assigned to becomes a `var`.
QString fixValReassignment(const ScannedCode& source, const RepairContext&);
