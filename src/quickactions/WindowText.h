#pragma once

#include "base/Task.h"
#include "platform/Application.h"

/// Whether the current model may see this text of a window: a cloud model only without privacy mode, and never a key.
bool maySendWindowText(const QString& text);

/// What was read in the target's window, to stand in for a missing selection; waits for a capture that is running.
/// Empty when nothing was read there, or when the current model may not see it.
Task<QString> windowText(Application target, std::stop_token stop = {});
