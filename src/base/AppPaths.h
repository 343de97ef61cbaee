#pragma once

#include <QString>

namespace AppPaths {
/// The folder of Quorin's databases and files, readable by the user alone; created when missing.
QString supportDirectory();
} // namespace AppPaths
