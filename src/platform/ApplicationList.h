#pragma once

#include "platform/Application.h"

#include <QStringList>

/// A setting with a list of applications, separated by commas.
namespace ApplicationList {
/// The trimmed entries, without empty ones.
QStringList entries(const QString& list);

/// Whether an entry is the application's identifier, native identifier, or name. Ignores case.
bool contains(const QString& list, const Application& application);
} // namespace ApplicationList
