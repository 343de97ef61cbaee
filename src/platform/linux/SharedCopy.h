#pragma once

#include "base/Task.h"

#include <optional>
#include <QHash>
#include <QStringList>

/// What programs have copied ("CLIPBOARD") or selected ("PRIMARY"), in every kind of session. A program that hangs
/// doesn't block anything.
namespace SharedCopy {
using Formats = QHash<QString, QByteArray>; ///< with their data. Text is always "text/plain", in UTF-8
/// Chooses which of the offered formats are read.
using Choice = QStringList (*)(const QStringList& offered);

/// The best format for text, if one is offered.
QStringList text(const QStringList& offered);

/// Empty if nothing was copied or selected. `nullopt` if the program doesn't answer.
Task<std::optional<Formats>> read(const char* selection, Choice choose = text);
/// Like `read`, but only knows what the X server does.
Task<std::optional<Formats>> readFromX11(const char* selection, Choice choose);

/// Whether the program that copied this asks others not to store it.
bool isSecret(const Formats& copy);

/// Whether the X server reports all copies. On other desktops, `DataControl` does.
bool isReportedByX11();
} // namespace SharedCopy
