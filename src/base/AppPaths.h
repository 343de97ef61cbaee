#pragma once

#include <QString>

namespace AppPaths {
/// The folder of Quorin's databases and files, readable by the user alone; created when missing.
QString supportDirectory();
/// Which the user is told to edit.
QString settingsFile();
} // namespace AppPaths
