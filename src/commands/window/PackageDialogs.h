#pragma once

#include "base/Task.h"

class CustomCommandManager;
class QWidget;

/// Ask for a package's file, and tell what came of it. The store and the window must outlive them.
namespace PackageDialogs {

Task<> importCommands(CustomCommandManager* store, QWidget* window);
Task<> exportCommands(const CustomCommandManager* store, QWidget* window);

} // namespace PackageDialogs
