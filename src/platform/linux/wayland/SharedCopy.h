#pragma once

#include "base/Task.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// What programs of a Wayland session have copied ("CLIPBOARD") or marked ("PRIMARY"), whichever kind they are. One
/// that hangs holds nothing up.
namespace SharedCopy {
using Formats = QHash<QString, QByteArray>; ///< with what they hold
/// Which of the offered formats are read.
using Choice = QStringList (*)(const QStringList& offered);

/// Empty when there is nothing. No table when the program doesn't answer.
Task<std::optional<Formats>> read(const char* selection, Choice choose);

/// Whether the X server tells of all: not where the desktop hides from X11 programs what others copy.
bool isToldByX11();
/// Calls `changed` with each new copy or mark for as long as Quorin runs, where the X server doesn't tell.
Task<> watch(const char* selection, std::function<void()> changed);
} // namespace SharedCopy
