#pragma once

/// Whether a program covers all screens with its own window, which bypasses the window manager and is on top of
/// everything. Screen lockers do that.
bool isScreenCovered();
