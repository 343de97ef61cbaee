#pragma once

/// The desktop's own settings for when the computer goes to sleep.
namespace PowerSettings {
/// Whether the desktop has such settings, and they're installed.
bool isAvailable();
/// Opens the settings. Returns false if that fails.
bool open();
} // namespace PowerSettings
