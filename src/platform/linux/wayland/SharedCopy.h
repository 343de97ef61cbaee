#pragma once

#include "base/Task.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// What X11 and Wayland programs have copied ("CLIPBOARD") or selected ("PRIMARY"). A program that hangs doesn't block
/// anything.
namespace SharedCopy {
using Formats = QHash<QString, QByteArray>; ///< with their data
/// Chooses which of the offered formats are read.
using Choice = QStringList (*)(const QStringList& offered);

/// Empty if nothing was copied or selected. `nullopt` if the program doesn't answer.
Task<std::optional<Formats>> read(const char* selection, Choice choose);

/// Whether the X server reports all copies. On other desktops, `DataControl` does.
bool isReportedByX11();
} // namespace SharedCopy
