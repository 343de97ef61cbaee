#pragma once

#include "platform/Application.h"

/// Decides which windows are never read.
namespace ScreenContextPrivacy {
/// True for password managers, password prompts, and the applications on the user's or the organization's list. The
/// lists may contain identifiers, window classes, or names.
bool isAppBlocked(const Application& application);

/// Adds an entry to the user's list, unless it's already there.
void blockApp(const QString& entry);
} // namespace ScreenContextPrivacy
