#pragma once

#include <QString>

namespace AppPaths {
/// The folder for Quorin's databases and files. Only the user can read it. It's created if necessary.
QString supportDirectory();
/// The settings file, which users are told to edit.
QString settingsFile();
} // namespace AppPaths
