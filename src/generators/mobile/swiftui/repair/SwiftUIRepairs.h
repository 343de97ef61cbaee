#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Repairs for Swift from models: calls that don't match the app's models and service, outdated APIs, duplicate
/// declarations, lost brackets, and missing imports.
const QList<RepairPass>& swiftUIRepairs();

/// False if the reply isn't Swift, or is a stub or a view that shows nothing.
bool isValidSwiftResponse(const ScannedCode& reply);
