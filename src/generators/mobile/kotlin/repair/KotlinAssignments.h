#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Turns a local `val` into a `var` if something is assigned to it.
QString fixValReassignment(const ScannedCode& source, const RepairContext&);
