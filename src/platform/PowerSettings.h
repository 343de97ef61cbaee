#pragma once

/// The desktop's own window in which the user says when the machine goes to sleep.
namespace PowerSettings {
/// Whether the running desktop has one that is known and installed.
bool isAvailable();
/// False when it couldn't be started.
bool open();
} // namespace PowerSettings
