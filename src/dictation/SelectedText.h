#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <functional>

/// The selected text in the active application. Empty if nothing is selected, or if the clipboard couldn't be restored
/// afterward. After a stop, this only waits another moment for an application that hasn't copied yet. `onSlow` is
/// called if the application has had the keystroke for a moment, but probably has nothing to copy. From then on, the
/// application doesn't have to stay active.
Task<QString> captureSelectedText(Application frontmost, std::function<void()> onSlow = {}, std::stop_token stop = {});

/// Whether the application may have selected text that Quorin couldn't read: since then, `captureSelectedText` has
/// given up because the application didn't answer.
bool mayHaveUnreadSelection(const Application& application, std::chrono::steady_clock::time_point since);
