#pragma once

/// Whether windows can be shown. Call this before creating a QApplication, which aborts if there's no screen.
bool hasScreen();
