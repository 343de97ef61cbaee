#pragma once

#include "base/Task.h"
#include "platform/Application.h"

/// Whether the current model may see this text from a window. A cloud model may only see it if privacy mode is off, and
/// never if it contains a secret.
bool maySendWindowText(const QString& text);

/// Returns the text from the target's window, for use if nothing is selected. If the window is still being read, waits
/// for that. Empty if there's no text, or the current model may not see it.
Task<QString> windowText(Application target, std::stop_token stop = {});
