#pragma once

#include "base/Task.h"

class CustomCommandManager;
class QWidget;

/// Let the user choose a package file, and show the result. The store and the window must outlive these functions.
namespace PackageDialogs {

Task<> importCommands(CustomCommandManager* store, QWidget* window);
Task<> exportCommands(const CustomCommandManager* store, QWidget* window);

} // namespace PackageDialogs
