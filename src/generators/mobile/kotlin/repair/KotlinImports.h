#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Imports the well-known names from Compose that a file uses without declaring or importing them.
QString fixMissingImports(const ScannedCode& source, const RepairContext&);
