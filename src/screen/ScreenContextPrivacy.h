#pragma once

#include "platform/Application.h"

/// Whose windows are never read.
namespace ScreenContextPrivacy {
/// Password managers, password prompts, and what the user's list names by identifier, window class or name.
bool isAppBlocked(const Application& application);

/// Adds an entry to the user's list, unless it is there.
void blockApp(const QString& entry);
} // namespace ScreenContextPrivacy
