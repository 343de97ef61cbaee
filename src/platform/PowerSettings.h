#pragma once

/// The desktop's own settings for when the computer goes to sleep.
namespace PowerSettings {
/// Whether the desktop has such settings, and they're installed.
bool isAvailable();
/// Returns false if they couldn't be opened.
bool open();
} // namespace PowerSettings
