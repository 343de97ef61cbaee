#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// For the Swift that models write: calls that don't fit the app's models and service, old interfaces, doubled
/// declarations, lost brackets, missing imports.
const QList<RepairPass>& swiftUIRepairs();

/// False for a reply that is no Swift, a stub, or a view that shows nothing.
bool isValidSwiftResponse(const ScannedCode& reply);
