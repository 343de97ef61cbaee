#pragma once

#include "platform/Application.h"

#include <QStringList>

/// Applications that the user has named in a setting, with commas between them.
namespace ApplicationList {
/// Trimmed, and without the empty ones.
QStringList entries(const QString& list);

/// Whether an entry is the application's identifier, native identifier or name, in any letter case.
bool contains(const QString& list, const Application& application);
} // namespace ApplicationList
