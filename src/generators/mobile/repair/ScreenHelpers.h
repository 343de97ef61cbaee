#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Screens are written one by one, and several may declare an `EmptyState` beside themselves. On Android and the iPhone
/// all files share their names, so that such an app wouldn't compile.
namespace ScreenHelpers {
/// fun formatDate() → private fun formatDate()
QString makePrivate(const ScannedCode& source, const RepairContext& context);
/// enum class Filter → enum class HomeScreenFilter, with all uses. Kotlin refuses even private types of one name, and
/// Swift a private type in what its view shows to others.
QString nameAfterScreen(const ScannedCode& source, const RepairContext& context);
} // namespace ScreenHelpers
