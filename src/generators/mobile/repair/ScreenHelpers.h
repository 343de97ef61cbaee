#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Screens are written one by one, and several may declare something like `EmptyState` next to themselves. On Android
/// and the iPhone, names are shared between all files, so such an app wouldn't compile.
namespace ScreenHelpers {
/// fun formatDate() → private fun formatDate()
QString makePrivate(const ScannedCode& source, const RepairContext& context);
/// enum class Filter → enum class HomeScreenFilter, wherever it's used
/// Making the type private isn't enough: Kotlin rejects even private types with the same name, and Swift rejects a
/// private type in the public parts of a view.
QString nameAfterScreen(const ScannedCode& source, const RepairContext& context);
} // namespace ScreenHelpers
