#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Imports the well-known names of Compose that a file uses, and neither declares nor imports from anywhere.
QString fixMissingImports(const ScannedCode& source, const RepairContext&);
