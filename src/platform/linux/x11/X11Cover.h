#pragma once

/// Whether a program has put a window of its own over all screens, past the window manager and on top of everything
/// that it manages. Lockers do.
bool isScreenCovered();
